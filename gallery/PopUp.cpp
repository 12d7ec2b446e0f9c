#include "Application.h"
#include "Pages.h"
#include "QVPopUp.h"
#include "QVStyle.h"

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
    insert(galleryButton("Next", centerX - 60, centerY + 35,
                         [next = params.number + 1] { QVPopUp->openPopUp(kPopUpName, Params{.number = next}); }));
    insert(galleryButton("Close", centerX + 60, centerY + 35, [] { QVPopUp->closePopUp([] { tell("Closed"); }); }));
  }
};

}  // namespace

Ref<LivingGroup> popUpPage() {
  if (!app().modules.isKnown(kPopUpName)) app().modules.add(kPopUpName, loadPopUp<QuestionPopUp>);
  auto page = make<LivingGroup>();
  page->insert(galleryButton("Open", centerX, 180, [] { QVPopUp->openPopUp(kPopUpName); }));
  page->insert(galleryButton("Open what is missing", centerX, 240, [] {
    QVPopUp->openPopUp(kMissingName);
    tell("Nothing opened, see the console");
  }));
  return page;
}
