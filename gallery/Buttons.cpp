#include <array>

#include "ButtonSkeleton.h"
#include "ButtonToggle.h"
#include "Pages.h"
#include "QVAudioConfig.h"
#include "QVRadioButtons.h"
#include "QVTabView.h"
#include "QVTimedButton.h"
#include "QVUI.h"
#include "Sheets.h"

namespace {

constexpr char kControls[] = "gallery/Controls-sheet.png";

}  // namespace

// --- buttons without styles -----------------------------------------------------------------------------------------

namespace {

Ref<DisplayObject> frame(const char* sheet, const std::string& name) {
  return QVStyle->newImage({.name = name, .imageSheet = sheet});
}

}  // namespace

Ref<LivingGroup> plainButtonsPage() {
  auto page = make<LivingGroup>();
  page->insert(QVUI->newLabel({.text = "A label in the middle",
                               .bounds = {{.left = screenLeft, .top = 56, .width = screenWidth}},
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

// --- a button that is alive -----------------------------------------------------------------------------------------

Ref<LivingGroup> figureButtonPage() {
  const QVSkeleton::Params figure{
      .imageSheet = kBlocksSheet,
      .animations = {{.name = "released", .frames = {"blue_00", "blue_00", "blue_00", "blue_01"}, .time = 1600},
                     {.name = "pressing", .frames = {"blue_01", "blue_02"}, .time = 200},
                     {.name = "pressed", .frames = {"blue_02", "blue_01"}, .time = 300},
                     {.name = "releasing", .frames = {"blue_01", "blue_00"}, .time = 400}}};
  auto page = make<LivingGroup>();
  auto button = page->insert(make<ButtonSkeleton>(
      {.x = centerX,
       .y = 200,
       .skeleton = figure,
       .action = {.onPress = [] { tell("It wakes up"); }, .onReleaseInBounds = [] { tell("Pressed"); }}}));
  button->xScale = button->yScale = 2.5;
  return page;
}

// --- timed buttons --------------------------------------------------------------------------------------------------

namespace {

constexpr double kBoostsY = 190, kBoostStep = 96, kCaptionY = 46;

// How the fill comes in.
const struct {
  const char *id, *caption;
  QVTimedButton::SweepDirection direction;
  double time;
} kBoosts[] = {{"btUpwards", "3 seconds", {0, -1}, 3000},
               {"btRightwards", "sideways", {1, 0}, 3000},
               {"btSlowly", "10 seconds", {0, -1}, 10000}};

ButtonStateParams boost(const std::string& released, const std::string& pressed) {
  return {.style = ButtonStyle{.imageSheet = kControls, .defaultImage = released, .overImage = pressed}};
}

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
    page->insert(newCaption(caption, x, kBoostsY + kCaptionY));
    x += kBoostStep;
    boosts.push_back(button.get());
  }

  const auto all = [&](void (QVTimedButton::*act)()) {
    return [boosts, act] {
      for (QVTimedButton* button : boosts) (button->*act)();
    };
  };
  insertButtons(*page, 1,
                {{"Pause", all(&QVTimedButton::pause)},
                 {"Resume", all(&QVTimedButton::resume)},
                 {"Stop", all(&QVTimedButton::stop)},
                 {"Restore", all(&QVTimedButton::restore)}});
  return page;
}

// --- radio buttons --------------------------------------------------------------------------------------------------

namespace {

constexpr const char* kCreatures[] = {"red", "orange", "green", "blue", "purple"};
constexpr double kCreaturesY = 130, kCreatureStep = 56;
constexpr double kOptionsLeft = 90, kOptionsTop = 230, kOptionStep = 50;
constexpr const char* kOptions[] = {"Easy", "Normal", "Hard"};

/// A calm creature, and an excited one while it is selected.
QVRadioButtons::Looks looksOf(const std::string& colour) {
  const auto look = [&](const char* frame, const char* pressedFrame) {
    return ButtonStateParams{
        .style =
            ButtonStyle{.imageSheet = kBlocksSheet, .defaultImage = colour + frame, .overImage = colour + pressedFrame},
        .id = "bt" + colour};
  };
  return {.selected = look("_02", "_02"), .unselected = look("_00", "_01")};
}

}  // namespace

Ref<LivingGroup> radioButtonsPage() {
  auto page = make<LivingGroup>();
  std::vector<QVRadioButtons::Looks> creatures;
  for (const char* colour : kCreatures) creatures.push_back(looksOf(colour));
  auto team = page->insert(make<QVRadioButtons>({.buttonsParams = creatures,
                                                 .buttonOffset = {kCreatureStep, 0},
                                                 .initialIndex = 3,
                                                 .onSelectButton = [](StateButton& button, std::size_t number) {
                                                   button.toFront();
                                                   tell(std::string("The ") + kCreatures[number - 1] + " one leads");
                                                 }}));
  team->x = centerX - 2 * kCreatureStep;
  team->y = kCreaturesY;

  std::vector<QVRadioButtons::Looks> boxes;
  for (std::size_t i = 0; i < std::size(kOptions); ++i) {
    const std::string id = std::string("bt") + kOptions[i];
    boxes.push_back({.selected = {.style = "checkboxOn", .id = id}, .unselected = {.style = "checkboxOff", .id = id}});
    auto name = page->insert(QVStyle->newText("settingsOptions", {.label = kOptions[i], .anchorX = 0}));
    name->x = kOptionsLeft + 46;
    name->y = kOptionsTop + static_cast<double>(i) * kOptionStep;
  }
  auto options = page->insert(make<QVRadioButtons>({.buttonsParams = boxes,
                                                    .buttonOffset = {0, kOptionStep},
                                                    .onSelectButton = [](StateButton&, std::size_t number) {
                                                      tell(std::string(kOptions[number - 1]) + " it is");
                                                    }}));
  options->x = kOptionsLeft;
  options->y = kOptionsTop;
  insertButtons(*page, 1, {{"Select none", [options = options.get()] { options->deselectAllButtons(); }}});
  return page;
}

// --- tabs -----------------------------------------------------------------------------------------------------------

namespace {

constexpr double kTabsTop = 66, kTabWidth = 96, kTabHeight = 40, kTabGap = 4;
constexpr double kWidth = 296, kHeight = 300;  // of tabs and content together
constexpr std::array kShelves = {"COINS", "HEARTS", "BOOSTS"};
constexpr std::array kGoods = {std::array{"coin_pack1", "coin_pack2", "coin_pack3"},
                               std::array{"icon_lifelostsingle", "icon_lifelost", "icon_morelife"},
                               std::array{"boost_3blasters", "boost_easycombine", "boost_wiper"}};

ButtonStyle tabStyle(const std::string& picture) {
  return {.imageSheet = kControls,
          .defaultImage = picture + "_notpressed",
          .overImage = picture + "_pressed",
          .font = "gamefont",
          .fontSize = 16,
          .labelColor = {Colour(1)},
          .labelYOffset = -2};
}

/// A card with three goods along its longer side.
Ref<DisplayObject> newShelf(std::size_t number, double width, double height) {
  auto shelf = make<Group>();
  shelf->insert(QVStyle->newBox("defaultBox", {.x = 0, .y = 0, .width = width, .height = height}));
  const double xStep = width > height ? width / 3.4 : 0, yStep = width > height ? 0 : height / 3.4;
  double place = -1;
  for (const char* name : kGoods[number - 1]) {
    shelf->insert(QVStyle->newImage({.name = name, .imageSheet = kPopupSheet, .x = place * xStep, .y = place * yStep}));
    ++place;
  }
  return shelf;
}

class TabPage : public LivingGroup {
 public:
  TabPage() {
    show(QVTabView::Direction::kHorizontal);
    insertButtons(*this, 1,
                  {{"Row", [this] { show(QVTabView::Direction::kHorizontal); }},
                   {"Column", [this] { show(QVTabView::Direction::kVertical); }},
                   {"Take away", [this] { view->removeTabViewContent(); }}});
  }

 private:
  void show(QVTabView::Direction direction) {
    if (view) view->destroy();
    const bool isRow = direction == QVTabView::Direction::kHorizontal;
    const double left = centerX - kWidth / 2;
    const double shelfX = isRow ? 0 : kTabWidth + kTabGap, shelfY = isRow ? kTabHeight + kTabGap : 0;
    view = insert(make<QVTabView>(
        {.buttons = tabs(),
         .buttonViewParams = {.x = left, .y = kTabsTop, .orientation = direction},
         .contentViewParams = {.x = left + shelfX, .y = kTabsTop + shelfY},
         .buttonOffset = isRow ? Point{kTabGap, 0} : Point{0, kTabGap},
         .contentCallback = [=](std::size_t number) { return newShelf(number, kWidth - shelfX, kHeight - shelfY); },
         .onInsert = [](QVTabView&, DisplayObject&) { tell("Something else"); }}));
  }

  static std::vector<QVTabView::Tab> tabs() {
    std::vector<QVTabView::Tab> tabs;
    for (const char* name : kShelves) {
      const std::string id = std::string("bt") + name;
      tabs.push_back({.label = name,
                      .defaultStyle = tabStyle("tab"),
                      .selectedStyle = tabStyle("tab_open"),
                      .sound = kSFXButton,
                      .defaultParams = {.id = id},
                      .selectedParams = {.id = id, .onRelease = [] { tell("This tab is open"); }}});
    }
    return tabs;
  }

  Ref<QVTabView> view;
};

}  // namespace

Ref<LivingGroup> tabViewPage() { return make<TabPage>(); }
