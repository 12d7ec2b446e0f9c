#include "Colors.h"
#include "Pages.h"
#include "QVStyle.h"
#include "QVTableView.h"
#include "Sheets.h"

namespace {

constexpr int kRows = 10000, kFavourites = 4;
constexpr char kFavouritesHeader[] = "Favourites";
constexpr double kRowSize = 44, kListBottom = 390, kButtonsY = 415;
const Colour kRowColour = rgb(132, 78, 184), kPressedColour = rgb(226, 130, 60), kHeaderColour = rgb(74, 36, 120);
constexpr double kNameX = 20, kNumberX = 290;

constexpr const char* kBeginnings[] = {"Bo", "Da", "Fli", "Gru", "Ja", "Ko", "Lu", "Mo", "Ni", "Pu", "Ri", "Su", "Zi"};
constexpr const char* kMiddles[] = {"bo", "da", "gi", "ko", "lu", "mi", "ru", "ti", "vu", "zu"};
constexpr const char* kEnds[] = {"b", "dle", "ff", "k", "l", "mp", "n", "p", "rk", "x"};

std::vector<Value> newCreatures() {
  std::vector<Value> creatures;
  for (std::size_t i = 0; i < kRows; ++i) {
    const std::string name = std::string(kBeginnings[i % std::size(kBeginnings)]) +
                             kMiddles[i / 130 % std::size(kMiddles)] + kEnds[i / 13 % std::size(kEnds)];
    const std::string letter = i < kFavourites ? kFavouritesHeader : name.substr(0, 1);
    creatures.emplace_back(Record{{"name", name}, {"number", i + 1}, {"letter", letter}});
  }
  return creatures;
}

Ref<DisplayObject> newRowContent(const Value& creature) {
  auto content = make<Group>();
  const auto name = QVStyle->newText("settingsOptions", {.label = creature["name"].get(""), .y = kRowSize / 2});
  name->x = kNameX + name->width() / 2;
  content->insert(name);
  content->insert(make<Text>({.text = creature["number"].toText(), .x = kNumberX, .y = kRowSize / 2, .fontSize = 12}));
  return content;
}

}  // namespace

Ref<LivingGroup> tableViewPage() {
  auto page = make<LivingGroup>();
  // The window in which it is seen; what is in there lies where it would without one.
  const auto window = page->insert(make<Container>(screenWidth, kListBottom - kPageTop));
  window->x = centerX;
  window->y = (kPageTop + kListBottom) / 2;
  const auto inWindow = window->insert(make<Group>());
  inWindow->x = -window->x;
  inWindow->y = -window->y;

  const auto table = inWindow->insert(make<QVTableView>(
      {.data = newCreatures(),
       .top = kPageTop,
       .bottom = 480 - kListBottom,
       .rowSize = kRowSize,
       .default_ = {.name = "box_coin_mid", .imageSheet = kTilesSheet, .color = kRowColour},
       .over = {.name = "box_coin_mid", .imageSheet = kTilesSheet, .color = kPressedColour},
       .bgWidth = screenWidth,
       .offsetX = screenLeft,
       .cat = "letter",
       .order = {kFavouritesHeader, "B", "D", "F", "G", "J", "K", "L", "M", "N", "P", "R", "S", "Z"},
       .categoryBackground = {.name = "box_coin_mid", .imageSheet = kTilesSheet, .color = kHeaderColour},
       .callback = newRowContent,
       .onRelease = [](TableRowEvent& row) { tell(std::to_string(row.id) + ": " + row.data["name"].get("")); }}));
  page->gameObject_insert(*table);

  const auto addButton = [&](const char* label, double x, void (*act)(QVTableView&)) {
    page->insert(galleryButton(label, x, kButtonsY, [table = table.get(), act] { act(*table); }));
  };
  addButton("Top", 40, [](QVTableView& list) { list.scrollTo(); });
  addButton("Middle", 115, [](QVTableView& list) { list.scrollTo(-kRows / 2 * kRowSize, 1000); });
  addButton("End", 190, [](QVTableView& list) { list.scrollTo(-1e9); });
  addButton("Select", 268, [](QVTableView& list) { list.enableSelected(); });
  return page;
}
