#include <array>

#include "ButtonToggle.h"
#include "Pages.h"
#include "QVTimedButton.h"
#include "QVUI.h"
#include "Sheets.h"

namespace {

constexpr char kControls[] = "gallery/Controls-sheet.png";

ButtonStateParams boost(const std::string& released, const std::string& pressed) {
  return {.style = ButtonStyle{.imageSheet = kControls, .defaultImage = released, .overImage = pressed}};
}

}  // namespace

// --- timed buttons --------------------------------------------------------------------------------------------------

namespace {

constexpr double kBoostsY = 130, kBoostStep = 96, kCaptionY = 46;

// How the fill comes in.
const struct {
  const char *id, *caption;
  QVTimedButton::SweepDirection direction;
  double time;
} kBoosts[] = {{"btUpwards", "3 seconds", {0, -1}, 3000},
               {"btRightwards", "sideways", {1, 0}, 3000},
               {"btSlowly", "10 seconds", {0, -1}, 10000}};

}  // namespace

Ref<LivingGroup> timedButtonPage() {
  auto page = make<LivingGroup>();
  std::vector<QVTimedButton*> boosts;
  double x = centerX - kBoostStep;
  for (const auto& [id, caption, direction, time] : kBoosts) {
    QVTimedButton::Params params{.enabledButtonParams = boost("boost_notpressed", "boost_pressed"),
                                 .disabledButtonParams = boost("boost_off", "boost_off"),
                                 .fillImage = {.name = "boost_fill", .imageSheet = kControls, .color = Colour(1, 0.7)},
                                 .fillMask = "gallery/mask_boost.png",
                                 .fillInitialOffsetY = 0,
                                 .fillFinalOffsetY = 0,
                                 .orientation = direction,
                                 .delayTime = time};
    params.enabledButtonParams.id = params.disabledButtonParams.id = id;
    params.enabledButtonParams.onRelease = [](ButtonEvent& event) {
      dynamic_cast<QVTimedButton&>(*event.button.stateButton->parent()).delay();
    };
    params.disabledButtonParams.onRelease = [] { tell("Not yet"); };
    auto button = page->insert(make<QVTimedButton>(params));
    button->x = x;
    button->y = kBoostsY;
    page->insert(QVStyle->newText("GameGoalText2", {.label = caption, .x = x, .y = kBoostsY + kCaptionY}));
    x += kBoostStep;
    boosts.push_back(button.get());
  }

  const std::array<std::pair<const char*, void (QVTimedButton::*)()>, 4> kControlsOfAll = {
      {{"Pause", &QVTimedButton::pause},
       {"Resume", &QVTimedButton::resume},
       {"Stop", &QVTimedButton::stop},
       {"Restore", &QVTimedButton::restore}}};
  double y = 270;
  for (const auto& [label, operation] : kControlsOfAll) {
    page->insert(galleryButton(label, centerX, y, [boosts, operation] {
      for (QVTimedButton* button : boosts) (button->*operation)();
    }));
    y += 42;
  }
  return page;
}

// --- buttons without styles -----------------------------------------------------------------------------------------

namespace {

Ref<DisplayObject> frame(const char* sheet, const std::string& name) {
  return QVStyle->newImage({.name = name, .imageSheet = sheet});
}

}  // namespace

Ref<LivingGroup> plainButtonsPage() {
  auto page = make<LivingGroup>();
  page->insert(QVUI->newLabel({.text = "A label in the middle",
                               .left = screenLeft,
                               .top = 56,
                               .width = screenWidth,
                               .font = "gamefont",
                               .shadow = true}));

  const auto word = [](const char* text, double x, const char* picture) {
    return ButtonTwoImages::Params{.text = text,
                                   .x = x,
                                   .y = 120,
                                   .defaultSrc = frame(kControls, std::string(picture) + "_notpressed"),
                                   .overSrc = frame(kControls, std::string(picture) + "_pressed"),
                                   .font = "gamefont",
                                   .size = 18,
                                   .offsetY = -2,
                                   .emboss = true};
  };
  auto params = word("SELECT", centerX - 60, "tab");
  params.onRelease = [](TouchEvent& touch) {
    auto& button = dynamic_cast<ButtonTwoImages&>(*touch.target);
    button.setSelected(!button.isSelected());
    tell(button.isSelected() ? "Selected" : "Not selected");
  };
  page->insert(QVUI->newButton(std::move(params)));
  params = word("WHERE", centerX + 60, "tab_open");
  params.onEvent = [](const ButtonTwoImages::Event& event) {
    const char* what = event.phase == ButtonTwoImages::Phase::kPress ? "Pressed at " : "Released at ";
    tell(what + std::to_string(static_cast<int>(event.x)) + ", " + std::to_string(static_cast<int>(event.y)));
  };
  page->insert(QVUI->newButton(std::move(params)));

  std::vector<PictureSource> calm, pressed;
  std::vector<Callback<TouchEvent&>> onRelease;
  for (const std::string colour : {"red", "green", "blue"}) {
    calm.push_back(frame(kBlocksSheet, colour + "_00"));
    pressed.push_back(frame(kBlocksSheet, colour + "_02"));
    onRelease.push_back([colour] { tell("After the " + colour + " one"); });
  }
  auto toggle = page->insert(
      make<ButtonToggle>({.buttons = std::move(calm), .buttonsOver = std::move(pressed), .onReleaseArray = onRelease}));
  toggle->x = centerX;
  toggle->y = 200;

  auto text =
      page->insert(QVUI->newParagraph("A paragraph is cut into lines by the number of its characters. \n "
                                      "It needs no style either.",
                                      30, {.font = "gamefont", .size = 16, .lineHeight = 1.4}));
  text->x = screenLeft + 40;
  text->y = 250;
  return page;
}
