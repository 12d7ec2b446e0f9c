#include "Application.h"
#include "Pages.h"
#include "QVContentParentalGate.h"
#include "QVContentRating.h"
#include "QVContentScreening.h"
#include "QVContentStack.h"
#include "QVContentYearPicker.h"
#include "QVPopUp.h"
#include "QVTextBox.h"
#include "QVTextFieldHighlighted.h"

// --- contents -------------------------------------------------------------------------------------------------------

namespace {

constexpr double kFirstY = 155, kStepY = 60, kButtonWidth = 200;

class ContentsPage : public LivingGroup {
 public:
  ContentsPage() {
    insertButton<QVContentParentalGate>("Parental gate", {.onRightAnswerEvent = [] { tell("Right"); },
                                                          .onWrongAnswerEvent = [] { tell("Wrong"); },
                                                          .onCloseEvent = [] { tell("Closed"); }});
    insertButton<QVContentYearPicker>("Year picker",
                                      {.onConfirm = [](int year) { tell("Born in " + std::to_string(year)); }});
    insertButton<QVContentScreening>("Star vote", {});
    insertButton<QVContentRating>("Rating", {});
  }

 private:
  void onStart() override { stack->gameObject_start(); }
  void onStop() override { stack->destroy(); }

  template <class T>
  void insertButton(const std::string& label, const typename T::Params& params) {
    insert(
        newGalleryButton({label, [this, params] { stack->pushContentAndStart<T>(params); }}, centerX, y, kButtonWidth));
    y += kStepY;
  }

  const Ref<QVContentStack> stack = make<QVContentStack>();  // above the page
  double y = kFirstY;
};

}  // namespace

Ref<LivingGroup> contentsPage() { return make<ContentsPage>(); }

// --- pop-ups --------------------------------------------------------------------------------------------------------

namespace {

constexpr char kPopUpName[] = "gallery.PopUp", kMissingName[] = "gallery.Missing";

/// A question with two ways out, one of which leads to the next question.
class QuestionPopUp : public LivingGroup {
 public:
  struct Params {
    int number = 1;
  };
  explicit QuestionPopUp(const Params& params) {
    const auto box = insert(QVStyle->newBox("defaultBox", {.width = 260, .height = 170}));
    box->insert(QVStyle->newText("settingsOptions", {.label = "Pop-up " + std::to_string(params.number), .y = -35}));
    const auto openNext = [next = params.number + 1] { QVPopUp->openPopUp(kPopUpName, Params{.number = next}); };
    insert(newGalleryButton({"Next", openNext}, centerX - 60, centerY + 35));
    insert(
        newGalleryButton({"Close", [] { QVPopUp->closePopUp([] { tell("Closed"); }); }}, centerX + 60, centerY + 35));
  }
};

/// Pop-ups lie above the page, and go with it.
class PopUpPage : public LivingGroup {
 protected:
  void onStop() override { QVPopUp->closePopUp(); }
};

}  // namespace

Ref<LivingGroup> popUpPage() {
  if (!app().modules.isKnown(kPopUpName)) app().modules.add(kPopUpName, loadPopUp<QuestionPopUp>);
  auto page = make<PopUpPage>();
  insertButtons(*page, 1, {{"Open", [] { QVPopUp->openPopUp(kPopUpName); }}, {"Open what is missing", [] {
                                                                                QVPopUp->openPopUp(kMissingName);
                                                                                tell("Nothing opened, see the console");
                                                                              }}});
  return page;
}

// --- text fields ----------------------------------------------------------------------------------------------------

namespace {

constexpr double kWidth = 250, kTextWidth = kWidth - 24, kSize = 18;
constexpr double kFieldHeight = 32, kHolderHeight = 56, kBoxHeight = 112, kCorner = 10;
constexpr double kFirstRowY = 88, kRowHeight = 58, kHolderY = 270, kBoxY = 376;
constexpr double kNameAbove = 11;
constexpr Colour kPaper = rgb(250, 244, 255), kInk = rgb(70, 30, 100);

struct TextFieldsPage final : LivingGroup {
  TextFieldsPage() {
    addField("Name, at most 12 bytes", {.text = "Zoë", .maxLength = 12});
    addField("Password", {.text = "señor", .isPasswordField = true});
    addField("Amount, on the right", {.text = "250", .align = Alignment::kRight, .inputType = KeyboardKind::kNumber});

    addName("Comes to the top while it is edited", kHolderY - kHolderHeight / 2);
    QVTextFieldParams params = dressed({.text = "Highlighted"}, kHolderY);
    params.backgroundImageParams = {.name = "title_holder", .imageSheet = "assets/General/Popup-sheet.png"};
    insert(make<QVTextFieldHighlighted>(HighlightTextFieldParams{.contentStack = stack}, params));

    addPaper("Text box", kBoxY, kBoxHeight);
    box = make<QVTextBox>(*this, {.text = "Three creatures of a kind make a chain. Tap here to write something else.",
                                  .x = centerX,
                                  .y = kBoxY - kBoxHeight / 2 + kSize,
                                  .width = kTextWidth,
                                  .size = kSize,
                                  .color = kInk,
                                  .maxLength = 90,
                                  .onSubmitCallback = [](QVTextBox&, const std::string& text) {
                                    tell(std::to_string(text.size()) + " bytes");
                                  }});
    insert(stack);
  }

  void addField(const std::string& name, QVTextFieldParams params) {
    addPaper(name, rowY, kFieldHeight);
    insert(make<QVTextField>(dressed(std::move(params), rowY)));
    rowY += kRowHeight;
  }
  static QVTextFieldParams dressed(QVTextFieldParams params, double y) {
    params.x = centerX;
    params.y = y;
    params.width = kTextWidth;
    params.size = kSize;
    params.color = kInk;
    params.onSubmitCallback = [isSecret = params.isPasswordField](QVTextField&, const std::string& text) {
      tell(isSecret ? masked(text) : text);
    };
    return params;
  }
  void addPaper(const std::string& name, double middle, double height) {
    addName(name, middle - height / 2);
    insert(make<Rect>(centerX, middle, kWidth, height, kCorner))->fill = kPaper;
  }
  void addName(const std::string& name, double top) { insert(newCaption(name, centerX, top - kNameAbove)); }

  double rowY = kFirstRowY;
  const Ref<QVContentStack> stack = make<QVContentStack>();
  Ref<QVTextBox> box;
};

}  // namespace

Ref<LivingGroup> textFieldsPage() { return make<TextFieldsPage>(); }
