#include <array>

#include "Pages.h"
#include "QVAudioConfig.h"
#include "QVRadioButtons.h"
#include "QVTabView.h"
#include "Sheets.h"

namespace {

constexpr char kControls[] = "gallery/Controls-sheet.png";
constexpr const char* kCreatures[] = {"red", "orange", "green", "blue", "purple"};

}  // namespace

// --- radio buttons --------------------------------------------------------------------------------------------------

namespace {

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
    name->x = kOptionsLeft + 34;
    name->y = kOptionsTop + static_cast<double>(i) * kOptionStep;
  }
  auto options = page->insert(make<QVRadioButtons>({.buttonsParams = boxes,
                                                    .buttonOffset = {0, kOptionStep},
                                                    .onSelectButton = [](StateButton&, std::size_t number) {
                                                      tell(std::string(kOptions[number - 1]) + " it is");
                                                    }}));
  options->x = kOptionsLeft;
  options->y = kOptionsTop;
  page->insert(
      galleryButton("Select none", centerX, 400, [options = options.get()] { options->deselectAllButtons(); }));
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
    insert(galleryButton("Row", centerX - 102, 400, [this] { show(QVTabView::Direction::kHorizontal); }));
    insert(galleryButton("Column", centerX - 18, 400, [this] { show(QVTabView::Direction::kVertical); }));
    insert(galleryButton("Take away", centerX + 86, 400, [this] { view->removeTabViewContent(); }));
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
