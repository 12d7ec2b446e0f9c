#include "ButtonToggle.h"
#include "LibraryModules.h"
#include "QVRadioButtons.h"
#include "QVTabView.h"
#include "QVTimedButton.h"
#include "Shapes.h"
#include "TestApplication.h"

namespace {

const ButtonStyle kLook{.width = 40, .height = 40, .shape = ButtonShape::kRectangle, .fillColor = {Colour()}};
const ImageParams kFill{.name = "qvenginelibrary/QVAssets/QVClose_button.png", .width = 10, .height = 10};

Ref<DisplayObject> newPicture() { return make<Rect>(0, 0, 40, 40); }

using Act = std::function<void()>;

/// A control whose first button lies around its origin, and which acts when that is pressed or released.
struct Control {
  const char* moment;
  std::function<Ref<Group>(Act)> build;
};

const Control kControls[] = {
    {"two images, pressed",
     [](Act act) { return make<ButtonTwoImages>({.defaultSrc = newPicture(), .onPress = act}); }},
    {"two images, released",
     [](Act act) { return make<ButtonTwoImages>({.defaultSrc = newPicture(), .onRelease = act}); }},
    {"toggle",
     [](Act act) {
       return make<ButtonToggle>({.buttons = {newPicture(), newPicture()}, .onReleaseArray = {act, act}});
     }},
    {"timed button",
     [](Act act) {
       return make<QVTimedButton>({.enabledButtonParams = {.style = kLook, .onRelease = act},
                                   .disabledButtonParams = {.style = kLook, .onRelease = act},
                                   .fillImage = kFill});
     }},
    {"radio buttons, changed",
     [](Act act) {
       return make<QVRadioButtons>(
           {.buttonsParams = {{{.style = kLook}, {.style = kLook}}, {{.style = kLook}, {.style = kLook}}},
            .initialIndex = 2,
            .onDeselectButton = act});
     }},
    {"radio buttons, released",
     [](Act act) {
       const ButtonStateParams look{.style = kLook, .onRelease = act};
       return make<QVRadioButtons>({.buttonsParams = {{look, look}}});
     }},
    {"tab view, asked",
     [](Act act) {
       return make<QVTabView>({.buttons = {{.defaultStyle = kLook, .selectedStyle = kLook}},
                               .buttonViewParams = {.x = -20, .y = -20},
                               .initialContentIndex = 9,
                               .contentCallback = [act](std::size_t number) {
                                 if (number == 1) act();
                                 return number == 1 ? newPicture() : nullptr;
                               }});
     }},
    {"tab view, changed",
     [](Act act) {
       return make<QVTabView>({.buttons = {{.defaultStyle = kLook, .selectedStyle = kLook}},
                               .buttonViewParams = {.x = -20, .y = -20},
                               .initialContentIndex = 9,
                               .contentCallback = [](std::size_t) { return newPicture(); },
                               .onRemove = act});
     }},
};

}  // namespace

class EndingControls : public TestApplication {
 protected:
  EndingControls() { addLibraryModules(); }

  static void touch(std::initializer_list<TouchPhase> phases) {
    for (const TouchPhase phase : phases) app().touches.feed(phase, {160, 240});
  }
  static void show(const Ref<Group>& control) {
    app().stage.insert(control);
    control->x = 160;
    control->y = 240;
  }
};

TEST_F(EndingControls, MayBeRemovedByWhatTheyCall) {
  for (const auto& [moment, build] : kControls) {
    SCOPED_TRACE(moment);
    int calls = 0;
    Ref<Group> control;
    control = build([&] {
      ++calls;
      std::exchange(control, {})->destroy();  // and nobody else holds it
    });
    show(control);
    touch({TouchPhase::kBegan, TouchPhase::kEnded, TouchPhase::kBegan, TouchPhase::kEnded});
    advance(50);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(app().stage.numChildren(), 1U);  // that of the scenes
    EXPECT_EQ(takePrinted(), "");
  }
}

TEST_F(EndingControls, WorkAgainAfterTheyWereTakenAwayHalfWay) {
  for (const auto& [moment, build] : kControls) {
    SCOPED_TRACE(moment);
    int calls = 0;
    const Ref<Group> control = build([&] { ++calls; });
    auto* living = dynamic_cast<GameObject*>(control.get());
    show(control);
    if (living) living->gameObject_start();
    touch({TouchPhase::kBegan});
    control->detach();
    if (living) living->gameObject_stop();
    touch({TouchPhase::kMoved, TouchPhase::kEnded});
    calls = 0;

    show(control);
    if (living) living->gameObject_start();
    touch({TouchPhase::kEnded});
    EXPECT_EQ(calls, 0);
    touch({TouchPhase::kBegan, TouchPhase::kEnded});
    EXPECT_EQ(calls, 1);
    control->destroy();
    EXPECT_EQ(takePrinted(), "");
  }
}
