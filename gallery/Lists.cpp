/*
 * Builds the pages of things that scroll, from a plain view of forty rows to a table of ten
 * thousand and a picture that zooms. Lists and table get callbacks that make an item when asked,
 * and places in a list count from 1, hence the "- 1" at the arrays. A control that sits in a
 * window from insertWindow() is also handed to the page's gameObject_insert(). Pages that must
 * remember something between touches are classes; the others are put together in one function.
 */
#include "Image.h"
#include "Pages.h"
#include "QVMapScroll.h"
#include "QVScrollList.h"
#include "QVTableView.h"
#include "ScrollView.h"
#include "Sheets.h"

namespace {

constexpr Colour kRowColour = rgb(132, 78, 184);

}  // namespace

// --- a long text ----------------------------------------------------------------------------------------------------

Ref<LivingGroup> scrollViewPage() {
  constexpr int kRows = 40;
  constexpr double kRowHeight = 30;
  auto page = make<LivingGroup>();
  auto view = page->insert(make<ScrollView>({.left = screenLeft,
                                             .top = pageTop(),
                                             .width = screenWidth,
                                             .height = pageBottom() - pageTop(),
                                             .scrollHeight = kRows * kRowHeight,
                                             .hideBackground = true,
                                             .horizontalScrollDisabled = true}));
  for (int row = 1; row <= kRows; ++row) {
    // Positions count from the view's own edges, hence screenWidth / 2 and not centerX. Each text
    // sits in the middle of its row: the first at 15, the fortieth at 1185 of 1200.
    view->insert(
        QVStyle->newText("settingsOptions",
                         {.label = "Row " + std::to_string(row), .x = screenWidth / 2, .y = (row - 0.5) * kRowHeight}));
  }
  return page;
}

// --- a row of cards, one in the middle ------------------------------------------------------------------------------

namespace {

constexpr const char* kCreatures[] = {"red", "orange", "green", "blue", "purple"};
constexpr double kCardWidth = 130, kCardHeight = 170, kCardsY = 225;
constexpr double kGrown = 1.6, kGrowTime = 150;  // of the creature on the card in the middle
constexpr double kLeaveTime = 250;

class Card : public LivingGroup {
 public:
  explicit Card(const std::string& label) {
    insert(QVStyle->newBox("defaultBox", {.x = 0, .y = 0, .width = kCardWidth, .height = kCardHeight}));
    // The code of the last character picks the creature: '7' is 55, and 55 % 5 = 0 gives red. The
    // choice depends on the label alone, so a card built anew looks the same. The label must not
    // be empty, as back() needs a character.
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
    // Any phase but kGot brings the picture back to its size; box and label keep theirs
    // throughout.
    const double scale = event.phase == ListFocusPhase::kGot ? kGrown : 1;
    transitionTo(*picture, {.xScale = scale, .yScale = scale, .time = kGrowTime}, "grow");
  }
  Ref<Image> picture;
};

// labels holds the text of each card, while list holds the cards that are built. The list asks for
// a card by its number, so labels must keep the same order as the list whenever one may be built.
class CardListPage : public LivingGroup {
 public:
  CardListPage() {
    // Filled first, because the list takes its size from labels and its callback reads them.
    for (int number = 1; number <= 75; ++number) labels.push_back(std::to_string(number));
    list = insert(make<ScrollList>({.orientation = Axis::kX,
                                    .numItems = labels.size(),
                                    .itemCallback = [this](ListPlace at) { return make<Card>(labels[at.index - 1]); },
                                    .centerY = kCardsY,
                                    .initialFocus = 12,
                                    .xOffset = 12}));
    insertButtons(*this, 1,
                  {{"Insert", [this] { insertCard(); }},
                   {"Remove", [this] { removeCard(); }},
                   {"First", [this] { show(1); }},
                   {"Last", [this] { show(labels.size()); }}});
  }

 private:
  /// The number of a card, as long as the list has it.
  std::size_t numberOf(const DisplayObject& card) const { return list->placeOf(card)->index; }
  void insertCard() {
    const Ref<DisplayObject> focused = list->getFocusedItem();
    // The new card takes the number of the focused one and pushes that back: with 12 in the middle
    // it becomes card 12, and the old one 13. Without a focus it goes to the front, which also
    // suits an empty list.
    const std::size_t number = focused ? numberOf(*focused) : 1;
    const std::string label = "NEW " + std::to_string(++added);
    // labels changes before the list does, so that a card built while the list makes room is
    // already looked up under its new number.
    labels.insert(labels.begin() + static_cast<std::ptrdiff_t>(number) - 1, label);
    list->addItemToList(number, make<Card>(label), true);
    tellBuilt();
  }
  /// The list counts the card until it is gone, and so do the labels.
  void removeCard() {
    const Ref<DisplayObject> focused = list->getFocusedItem();
    if (!focused) return tell("No card is in the middle");
    list->removeItemFromList(numberOf(*focused), true, [this](DisplayObject& card, const Callback<>& onComplete) {
      // Asks for the number at the end, since cards inserted or removed during the transition may
      // have shifted it. The label goes before onComplete(), because numberOf() needs the list to
      // have the card still.
      const auto forget = [this, onComplete](DisplayObject& gone) {
        labels.erase(labels.begin() + static_cast<std::ptrdiff_t>(numberOf(gone)) - 1);
        onComplete();
        tellBuilt();
      };
      transitionTo(card, {.yScale = 0, .alpha = 0, .time = kLeaveTime, .onComplete = forget});
    });
  }
  void show(std::size_t number) {
    // Without cards there is nothing to go to: Last would ask for number 0.
    if (!labels.empty()) list->focusOnItem(number, 600);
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
  constexpr double kHeight = 240, kFaint = 0.35;
  const double middle = (pageTop() + pageBottom()) / 2;
  auto page = make<LivingGroup>();
  // Laid down before the window, so that it marks the chosen year from behind.
  page->insert(make<Rect>(centerX, middle, 160, 44, 14))->fill = kPlainColour;
  // Place 1 is the year 1900, place 130 is 2029, and the initial focus of 91 is 1990. A text
  // starts faint and is bright as long as it has the focus.
  const auto newYear = [](ListPlace place) {
    const std::string year = std::to_string(1899 + place.index);
    auto text = QVStyle->newText("settingsOptions", {.label = year});
    text->alpha = kFaint;
    // A plain pointer, since the listener belongs to the text: a Ref would make the text hold on
    // to itself.
    text->addListener("focus", [text = text.get(), year](const ListFocusEvent& event) {
      const bool isChosen = event.phase == ListFocusPhase::kGot;
      text->alpha = isChosen ? 1 : kFaint;
      if (isChosen) tell("Born in " + year);
    });
    return text;
  };
  const auto wheel =
      insertWindow(*page, middle - kHeight / 2, middle + kHeight / 2)
          ->insert(make<ScrollList>(
              {.numItems = 130, .itemCallback = newYear, .centerY = middle, .initialFocus = 91, .yOffset = 24}));
  page->gameObject_insert(*wheel);
  return page;
}

// --- sections that glide --------------------------------------------------------------------------------------------

namespace {

constexpr double kRowHeight = 40, kHeaderHeight = 28;
constexpr const char* kSections[] = {"Creatures", "Friends", "Strangers", "Guests"};

// The group's origin is the middle of the strip. The font takes half the height: 20 in a row, 14
// in a header.
Ref<DisplayObject> newStrip(const std::string& label, double height, Colour colour) {
  auto strip = make<Group>();
  strip->insert(make<Rect>(0, 0, screenWidth, height))->fill = colour;
  strip->insert(make<Text>({.text = label, .fontSize = height / 2}));
  return strip;
}

Ref<DisplayObject> newRow(const std::string& name) {
  auto row = newStrip(name, kRowHeight, kRowColour);
  row->addListener("touch", [name](const TouchEvent& event) {
    if (event.phase == TouchPhase::kEnded) tell(name);
  });
  return row;
}

}  // namespace

Ref<LivingGroup> sectionListPage() {
  auto page = make<LivingGroup>();
  const double top = pageTop(), bottom = pageBottom(1);
  const auto newHeader = [](std::size_t section) {
    return newStrip(kSections[section - 1], kHeaderHeight, kPlainColour);
  };
  const auto newItem = [](ListPlace place) {
    // The brackets make a string of the right side first, as two plain character pointers can't be
    // added. Section 2, index 1 reads "Friends 1".
    return newRow(kSections[place.section - 1] + (" " + std::to_string(place.index)));
  };
  // numItems counts the sections here, not the rows. Those come from sectionSizeCallback, which
  // gives 3, 6, 9 and 12, so the page starts with 30 rows.
  const auto list =
      insertWindow(*page, top, bottom)
          ->insert(make<ScrollList>({.numItems = std::size(kSections),
                                     .itemCallback = newItem,
                                     .disableFocus = true,
                                     .yOffset = 2,
                                     .topBorder = top,
                                     .bottomBorder = bottom,
                                     .disableLazy = true,
                                     .sectionHeaderCallback = newHeader,
                                     .sectionSizeCallback = [](std::size_t section) { return 3 * section; },
                                     .headerPreviousOffSet = 2,
                                     .headerNextOffSet = 2}));
  page->gameObject_insert(*list);
  // Plain pointers do, as the buttons and the list live in the same page. Insert and Remove name
  // the same place, so Remove first takes off the row that was inserted last.
  insertButtons(*page, 1,
                {{"Insert",
                  [list = list.get()] {
                    list->addItemToList({2, 1}, newRow("A new creature"), true);
                  }},
                 {"Remove",
                  [list = list.get()] {
                    list->removeItemFromList({2, 1}, true);
                  }},
                 {"Top", [list = list.get()] { list->alignWithMinBorder(); }},
                 {"End", [list = list.get()] { list->alignWithMaxBorder(); }}});
  return page;
}

// --- a table of ten thousand rows -----------------------------------------------------------------------------------

namespace {

constexpr int kRows = 10000, kFavourites = 4;
constexpr char kFavouritesHeader[] = "Favourites";
constexpr double kRowSize = 44, kContentHeight = 480;
constexpr Colour kPressedColour = rgb(226, 130, 60), kHeaderColour = rgb(74, 36, 120);
constexpr double kNameX = 20, kNumberX = 290;

constexpr const char* kBeginnings[] = {"Bo", "Da", "Fli", "Gru", "Ja", "Ko", "Lu", "Mo", "Ni", "Pu", "Ri", "Su", "Zi"};
constexpr const char* kMiddles[] = {"bo", "da", "gi", "ko", "lu", "mi", "ru", "ti", "vu", "zu"};
constexpr const char* kEnds[] = {"b", "dle", "ff", "k", "l", "mp", "n", "p", "rk", "x"};

// The three lists turn at different speeds: the beginning changes with each row, the end every 13
// rows and the middle every 130. For i = 143 that gives "Bo" + "da" + "dle". Names repeat after 13
// * 10 * 10 = 1300 rows, so the number is what tells two creatures apart.
std::vector<Value> newCreatures() {
  std::vector<Value> creatures;
  for (std::size_t i = 0; i < kRows; ++i) {
    const std::string name = std::string(kBeginnings[i % std::size(kBeginnings)]) +
                             kMiddles[i / 130 % std::size(kMiddles)] + kEnds[i / 13 % std::size(kEnds)];
    // The first four rows, Bo to Gru, go to the favourites and not under their letter. The other
    // letters are the initials of kBeginnings, so a beginning with a new initial needs an entry in
    // the table's order as well.
    const std::string letter = i < kFavourites ? kFavouritesHeader : name.substr(0, 1);
    creatures.emplace_back(Record{{"name", name}, {"number", i + 1}, {"letter", letter}});
  }
  return creatures;
}

Ref<DisplayObject> newRowContent(const Value& creature) {
  auto content = make<Group>();
  const auto name = QVStyle->newText("settingsOptions", {.label = creature["name"].get(""), .y = kRowSize / 2});
  // The text is placed by its middle, so half its width is added to bring the left edge to 20: a
  // name 60 wide gets x = 50. That is why x is set after the text is made.
  name->x = kNameX + name->width() / 2;
  content->insert(name);
  content->insert(make<Text>({.text = creature["number"].toText(), .x = kNumberX, .y = kRowSize / 2, .fontSize = 12}));
  return content;
}

}  // namespace

Ref<LivingGroup> tableViewPage() {
  auto page = make<LivingGroup>();
  const double top = pageTop(), bottom = pageBottom(1);
  const auto band = [](const Colour& colour) {
    return ImageParams{.name = "box_coin_mid", .imageSheet = kTilesSheet, .color = colour};
  };
  // The value of cat must match a key that newCreatures() writes into its records. bottom is given
  // as a distance from the lower edge of a content 480 high, not as a position like top.
  const auto table = insertWindow(*page, top, bottom)
                         ->insert(make<QVTableView>({.data = newCreatures(),
                                                     .top = top,
                                                     .bottom = kContentHeight - bottom,
                                                     .rowSize = kRowSize,
                                                     .default_ = band(kRowColour),
                                                     .over = band(kPressedColour),
                                                     .bgWidth = screenWidth,
                                                     .offsetX = screenLeft,
                                                     .cat = "letter",
                                                     .order = {kFavouritesHeader, "B", "D", "F", "G", "J", "K", "L",
                                                               "M", "N", "P", "R", "S", "Z"},
                                                     .categoryBackground = band(kHeaderColour),
                                                     .callback = newRowContent,
                                                     .onRelease = [](TableRowEvent& row) {
                                                       tell(std::to_string(row.id) + ": " + row.data["name"].get(""));
                                                     }}));
  page->gameObject_insert(*table);
  insertButtons(*page, 1,
                {{"Top", [table = table.get()] { table->scrollTo(); }},
                 {"Middle", [table = table.get()] { table->scrollTo(-kRows / 2 * kRowSize, 1000); }},
                 {"End", [table = table.get()] { table->scrollTo(-1e9); }},
                 {"Select", [table = table.get()] { table->enableSelected(); }}});
  return page;
}

// --- a map ----------------------------------------------------------------------------------------------------------

namespace {

constexpr char kPicture[] = "Default-Landscape@2x~ipad.png";
constexpr double kWidth = 1024, kHeight = 768;
constexpr double kBarSize = 10;

/// Who is on the picture, and where.
constexpr struct {
  // x and y are in the picture's own units, 1024 by 768, counted from its upper left corner.
  const char* name;
  double x, y;
} kOnPicture[] = {{"Ghost", 172, 610}, {"Drop", 335, 690}, {"Devil", 512, 700}, {"Sun", 692, 685}, {"Leaf", 855, 610}};

class MapPage : public LivingGroup {
 public:
  MapPage() {
    const double top = pageTop(), bottom = pageBottom(2);
    // Picture and buttons share this group, so moving or scaling it takes the buttons along.
    const auto map = insertWindow(*this, top, bottom)->insert(make<Group>());
    const auto picture = map->insert(Image::fromFile(kPicture, kWidth, kHeight));
    // Half the size puts the picture's corner on the group's origin, which is what the places in
    // kOnPicture count from.
    picture->x = kWidth / 2;
    picture->y = kHeight / 2;
    for (const auto& [name, x, y] : kOnPicture) {
      // Kept in the order of kOnPicture, as focusOnNext() uses one index for both.
      creatures.push_back(map->insert(newGalleryButton({name, [name = name] { tell(name); }}, x, y)));
    }
    map->x = screenLeft;
    map->y = top;
    scroller = addMapScrolling(map, {.borders = {screenLeft, top, screenRight, bottom},
                                     .max = 2.5,
                                     .customBarParams = {.width = kBarSize,
                                                         .customSliderRGB = Colour(1, 0.8),
                                                         .xOffset = -2 * kBarSize,
                                                         .yOffset = -2 * kBarSize,
                                                         .fade = true},
                                     .useOverlay = true});
    gameObject_insert(*scroller);

    // The factors undo each other, 1.25 * 0.8 = 1, so Further takes back one step of Closer as
    // long as no limit cuts in. The two rows of buttons are why the window ends at pageBottom(2).
    insertButtons(*this, 2,
                  {{"Closer", [this] { scroller->zoom(1.25); }},
                   {"Further", [this] { scroller->zoom(0.8); }},
                   {"Next one", [this] { focusOnNext(); }}});
    insertButtons(*this, 1,
                  {{"Bars", [this] { toggleBars(); }}, {"Drag bars", [this] { toggleBarControl(); }}, {"Pinch", [this] {
                                                                                                         toggleZoom();
                                                                                                       }}});
  }

 private:
  void focusOnNext() {
    // The name is copied now, because next may have moved on by the time the result comes.
    scroller->focusOnItem(*creatures[next], [name = kOnPicture[next].name](QVMapScroll::FocusResult result) {
      tell(std::string(name) + (result.cancelled ? " was passed" : " is there"));
    });
    next = (next + 1) % creatures.size();
  }
  void toggleBars() {
    areBarsShown = !areBarsShown;
    areBarsShown ? scroller->showBars() : scroller->hideBars();
  }
  void toggleBarControl() {
    canDragBars = !canDragBars;
    canDragBars ? scroller->enableBarControl() : scroller->disableBarControl();
    tell(canDragBars ? "The bars can be dragged" : "The bars are for looking at");
  }
  void toggleZoom() {
    canZoom = !canZoom;
    scroller->canZoom(canZoom);
    tell(canZoom ? "Two fingers zoom" : "Two fingers do nothing");
  }

  Ref<QVMapScroll> scroller;
  std::vector<Ref<DisplayObject>> creatures;
  std::size_t next = 0;
  // The page's own record of the scroller's state. It is not read back from there, so the start
  // values must match what the scroller begins with, or the first press would change nothing.
  bool areBarsShown = true, canDragBars = false, canZoom = true;
};

}  // namespace

Ref<LivingGroup> mapPage() { return make<MapPage>(); }
