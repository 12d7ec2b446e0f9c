#include "Colors.h"
#include "Pages.h"
#include "QVStyle.h"
#include "QVTextBox.h"
#include "QVTextFieldHighlighted.h"

namespace {

constexpr double kWidth = 250, kTextWidth = kWidth - 24, kSize = 18;
constexpr double kFieldHeight = 32, kHolderHeight = 56, kBoxHeight = 112, kCorner = 10;
constexpr double kFirstY = 88, kRowHeight = 58, kHolderY = 270, kBoxY = 376;
constexpr double kNameAbove = 11;
const Colour kPaper = rgb(250, 244, 255), kInk = rgb(70, 30, 100);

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
  void addName(const std::string& name, double top) {
    insert(QVStyle->newText("GameGoalText", {.label = name, .x = centerX, .y = top - kNameAbove}));
  }

  double rowY = kFirstY;
  const Ref<QVContentStack> stack = make<QVContentStack>();
  Ref<QVTextBox> box;
};

}  // namespace

Ref<LivingGroup> textFieldsPage() { return make<TextFieldsPage>(); }
