#include "Pages.h"
#include "QVContentParentalGate.h"
#include "QVContentRating.h"
#include "QVContentScreening.h"
#include "QVContentStack.h"
#include "QVContentYearPicker.h"

namespace {

constexpr double kFirstY = 120, kStepY = 60;

class DialoguesPage : public LivingGroup {
 public:
  DialoguesPage() {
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
    insert(galleryButton(label, centerX, y, [this, params] { stack->pushContentAndStart<T>(params); }));
    y += kStepY;
  }

  const Ref<QVContentStack> stack = make<QVContentStack>();  // above the page
  double y = kFirstY;
};

}  // namespace

Ref<LivingGroup> dialoguesPage() { return make<DialoguesPage>(); }
