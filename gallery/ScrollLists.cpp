#include "Colors.h"
#include "Pages.h"
#include "QVScrollList.h"
#include "QVStyle.h"
#include "Sheets.h"

namespace {

constexpr double kButtonsY = 412;
constexpr const char* kCreatures[] = {"red", "orange", "green", "blue", "purple"};

/// A window across the page. What is in there lies where it would without one.
Ref<ScrollList> showBetween(LivingGroup& page, double top, double bottom, Ref<ScrollList> list) {
  const auto window = page.insert(make<Container>(screenWidth, bottom - top));
  window->x = centerX;
  window->y = (top + bottom) / 2;
  window->insert(list);
  list->translate(-window->x, -window->y);
  page.gameObject_insert(*list);
  return list;
}

}  // namespace

// --- a row of cards, one in the middle ------------------------------------------------------------------------------

namespace {

constexpr double kCardWidth = 130, kCardHeight = 170, kCardsY = 215;
constexpr double kGrown = 1.6, kGrowTime = 150;  // of the creature on the card in the middle

class Card : public LivingGroup {
 public:
  explicit Card(const std::string& label) {
    insert(QVStyle->newBox("defaultBox", {.x = 0, .y = 0, .width = kCardWidth, .height = kCardHeight}));
    const std::string creature = kCreatures[label.back() % std::size(kCreatures)];
    picture = insert(QVStyle->newImage({.name = creature + "_00", .imageSheet = kBlocksSheet, .y = -22}));
    insert(QVStyle->newText("settingsOptions", {.label = label, .y = 48}));
    addListener("focus", *this, &Card::grow);
    addListener("touch", [label](const TouchEvent& event) {
      if (event.phase == TouchPhase::kEnded) tell("Card " + label);
    });
  }

 private:
  void grow(const ListFocusEvent& event) {
    const double scale = event.phase == ListFocusPhase::kGot ? kGrown : 1;
    transitionTo(*picture, {.xScale = scale, .yScale = scale, .time = kGrowTime}, "grow");
  }
  Ref<Image> picture;
};

class CardListPage : public LivingGroup {
 public:
  CardListPage() {
    for (int number = 1; number <= 75; ++number) labels.push_back(std::to_string(number));
    list = insert(make<ScrollList>({.orientation = Axis::kX,
                                    .numItems = labels.size(),
                                    .itemCallback = [this](ListPlace at) { return make<Card>(labels[at.index - 1]); },
                                    .centerY = kCardsY,
                                    .initialFocus = 12,
                                    .xOffset = 12}));
    insert(galleryButton("Insert", 46, kButtonsY, [this] { insertCard(); }));
    insert(galleryButton("Remove", 132, kButtonsY, [this] { removeCard(); }));
    insert(galleryButton("First", 212, kButtonsY, [this] { show(1); }));
    insert(galleryButton("Last", 280, kButtonsY, [this] { show(labels.size()); }));
  }

 private:
  std::size_t focused() const {
    const Ref<DisplayObject> card = list->getFocusedItem();
    return card ? list->placeOf(*card)->index : 1;
  }
  void insertCard() {
    const std::size_t index = focused();
    const std::string label = "NEW " + std::to_string(++added);
    labels.insert(labels.begin() + static_cast<std::ptrdiff_t>(index) - 1, label);
    list->addItemToList(index, make<Card>(label), true);
    tellBuilt();
  }
  void removeCard() {
    if (labels.size() == 1) return tell("The last one stays");
    const std::size_t index = focused();
    labels.erase(labels.begin() + static_cast<std::ptrdiff_t>(index) - 1);
    list->removeItemFromList(index, true);
    tellBuilt();
  }
  void show(std::size_t number) {
    list->focusOnItem(number, 600);
    tellBuilt();
  }
  void tellBuilt() const {
    tell(std::to_string(list->getItems().size()) + " of " + std::to_string(labels.size()) + " cards are built");
  }

  std::vector<std::string> labels;
  Ref<ScrollList> list;
  int added = 0;
};

}  // namespace

Ref<LivingGroup> cardListPage() { return make<CardListPage>(); }

// --- a wheel to choose from -----------------------------------------------------------------------------------------

Ref<LivingGroup> wheelListPage() {
  constexpr double kWheelTop = 110, kWheelBottom = 350, kFaint = 0.35;
  auto page = make<LivingGroup>();
  const auto lens = page->insert(make<Rect>(centerX, (kWheelTop + kWheelBottom) / 2, 160, 44, 14));
  lens->fill = rgb(124, 60, 170);
  const auto newYear = [](ListPlace place) {
    const std::string year = std::to_string(1899 + place.index);
    auto text = QVStyle->newText("settingsOptions", {.label = year});
    text->alpha = kFaint;
    text->addListener("focus", [text = text.get(), year](const ListFocusEvent& event) {
      const bool isChosen = event.phase == ListFocusPhase::kGot;
      text->alpha = isChosen ? 1 : kFaint;
      if (isChosen) tell("Born in " + year);
    });
    return text;
  };
  showBetween(*page, kWheelTop, kWheelBottom,
              make<ScrollList>({.numItems = 130,
                                .itemCallback = newYear,
                                .centerY = (kWheelTop + kWheelBottom) / 2,
                                .initialFocus = 91,
                                .yOffset = 24}));
  return page;
}

// --- sections that glide --------------------------------------------------------------------------------------------

namespace {

constexpr double kRowHeight = 40, kHeaderHeight = 28, kListBottom = 388;
constexpr const char* kSections[] = {"Creatures", "Friends", "Strangers", "Guests"};

Ref<DisplayObject> newStrip(const std::string& label, double height, Colour colour) {
  auto strip = make<Group>();
  strip->insert(make<Rect>(0, 0, screenWidth, height))->fill = colour;
  strip->insert(make<Text>({.text = label, .fontSize = height / 2}));
  return strip;
}

Ref<DisplayObject> newRow(const std::string& name) {
  auto row = newStrip(name, kRowHeight, rgb(92, 46, 128));
  row->addListener("touch", [name](const TouchEvent& event) {
    if (event.phase == TouchPhase::kEnded) tell(name);
  });
  return row;
}

}  // namespace

Ref<LivingGroup> sectionListPage() {
  auto page = make<LivingGroup>();
  const auto list = showBetween(
      *page, kPageTop, kListBottom,
      make<ScrollList>(
          {.numItems = std::size(kSections),
           .itemCallback =
               [](ListPlace place) {
                 return newRow(kSections[place.section - 1] + (" " + std::to_string(place.index)));
               },
           .disableFocus = true,
           .yOffset = 2,
           .topBorder = kPageTop,
           .bottomBorder = kListBottom,
           .disableLazy = true,
           .sectionHeaderCallback =
               [](std::size_t section) { return newStrip(kSections[section - 1], kHeaderHeight, rgb(176, 104, 220)); },
           .sectionSizeCallback = [](std::size_t section) { return 3 * section; },
           .headerPreviousOffSet = 2,
           .headerNextOffSet = 2}));
  const auto addButton = [&](const char* label, double x, void (*act)(ScrollList&)) {
    page->insert(galleryButton(label, x, kButtonsY, [list = list.get(), act] { act(*list); }));
  };
  addButton("Insert", 46, [](ScrollList& rows) { rows.addItemToList({2, 1}, newRow("A new creature"), true); });
  addButton("Remove", 132, [](ScrollList& rows) { rows.removeItemFromList({2, 1}, true); });
  addButton("Top", 208, [](ScrollList& rows) { rows.alignWithMinBorder(); });
  addButton("End", 272, [](ScrollList& rows) { rows.alignWithMaxBorder(); });
  return page;
}
