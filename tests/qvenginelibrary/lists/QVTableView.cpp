#include "QVTableView.h"

#include "LibraryModules.h"
#include "TestApplication.h"

namespace {

constexpr double kFrame = 1000.0 / 60;
constexpr double kRow = 60, kTop = 20, kView = 412;  // of a table with the usual margins
constexpr double kEnd = kView - 100 * kRow;

std::vector<Value> numbers(int count) {
  std::vector<Value> rows;
  for (int i = 1; i <= count; ++i) rows.emplace_back(std::to_string(i));
  return rows;
}

}  // namespace

class TableViews : public TestApplication {
 protected:
  TableViews() { addLibraryModules(); }

  Ref<QVTableView> show(QVTableView::Params params) {
    params.backgroundColor = Colour(0.5);  // so that a finger finds all of a row
    const ImageParams picture{.name = "qvenginelibrary/QVAssets/QVClose_button.png"};
    params.default_ = params.over = picture;
    if (!params.onRelease) {
      params.onRelease = [this](TableRowEvent& row) { tapped += row.data.get("") + "; "; };
    }
    auto table = app().stage.insert(make<QVTableView>(std::move(params)));
    table->gameObject_start();
    return table;
  }

  /// The texts of all rows that there are, those with their second picture in brackets.
  static std::string rowsOf(const QVTableView& table) {
    std::string rows;
    for (std::size_t i = 1; i <= table.listItems->numChildren(); ++i) {
      const auto& row = dynamic_cast<Group&>(*table.listItems->child(i));
      const std::string text = row.child(row.numChildren())->label();
      rows += (i > 1 ? " " : "") + (row.child(3)->isVisible ? "[" + text + "]" : text);
    }
    return rows;
  }

  /// One frame in which the finger does something.
  void touch(TouchPhase phase, double y) {
    application->step(kFrame, [&] { app().touches.feed(phase, {160, y}); });
  }
  void tap(double y) {
    touch(TouchPhase::kBegan, y);
    touch(TouchPhase::kEnded, y);
  }
  void drag(double from, double to, int frames) {
    touch(TouchPhase::kBegan, from);
    for (int i = 1; i <= frames; ++i) touch(TouchPhase::kMoved, from + (to - from) * i / frames);
  }

  std::string tapped;
};

TEST_F(TableViews, HaveOnlyTheRowsThatFillThem) {
  const struct {
    int count;
    const char *atStart, *atEnd;
  } kCases[] = {
      {0, "", ""}, {1, "1", "1"}, {3, "1 2 3", "1 2 3"}, {100, "1 2 3 4 5 6 7 8 9", "92 93 94 95 96 97 98 99 100"}};
  for (const auto& [count, atStart, atEnd] : kCases) {
    const auto table = show({.data = numbers(count)});
    EXPECT_EQ(rowsOf(*table), atStart);
    table->scrollTo(-1e9, 0);
    EXPECT_EQ(rowsOf(*table), atEnd);
    EXPECT_EQ(table->listItems->y, std::min(kView - count * kRow, 0.0));
  }

  const auto table = show({.data = numbers(100)});
  for (double place = 0; place > kEnd; place -= 7) {  // there and back, what is in the view is shown in its place
    for (const double at : {place, kEnd - place}) {
      table->scrollTo(at, 0);
      const auto first = static_cast<int>(-at / kRow) + 1,
                 last = std::min(static_cast<int>((kView - at) / kRow) + 1, 100);
      const std::string rows = " " + rowsOf(*table) + " ";
      EXPECT_TRUE(rows.find(" " + std::to_string(first) + " ") != std::string::npos) << rows << at;
      EXPECT_TRUE(rows.find(" " + std::to_string(last) + " ") != std::string::npos) << rows << at;
    }
  }
  const DisplayObject& row = *table->listItems->child(1);
  EXPECT_EQ(row.y, (std::stoi(rowsOf(*table)) - 1) * kRow);
}

TEST_F(TableViews, FollowAFingerAndComeBack) {
  const auto table = show({.data = numbers(100)});
  drag(300, 100, 4);
  EXPECT_EQ(table->listItems->y, -200);
  touch(TouchPhase::kMoved, 330);  // 30 beyond the start
  touch(TouchPhase::kMoved, 350);
  EXPECT_EQ(table->listItems->y, 40);  // half as fast from there on
  advance(50);
  touch(TouchPhase::kEnded, 350);
  advance(200);
  EXPECT_NEAR(table->listItems->y, 10, 3);
  advance(250);
  EXPECT_EQ(table->listItems->y, 0);

  const auto few = show({.data = numbers(2), .bottom = 480 - kTop - 2 * kRow});  // just fill it
  drag(100, 20, 4);
  EXPECT_EQ(few->listItems->y, -40);
  advance(50);
  touch(TouchPhase::kEnded, 20);
  advance(450);
  EXPECT_EQ(few->listItems->y, 0);
}

TEST_F(TableViews, GlideWhenTheyAreThrown) {
  const auto table = show({.data = numbers(100)}), other = show({.data = numbers(100), .top = 400});
  drag(300, 240, 3);  // 20 units a frame
  touch(TouchPhase::kEnded, 240);
  EXPECT_EQ(table->listItems->y, -60);
  advance(kFrame);
  EXPECT_EQ(table->listItems->y, -77);
  advance(2000);
  const double rest = table->listItems->y;
  EXPECT_LT(rest, -200);
  advance(500);
  EXPECT_EQ(table->listItems->y, rest);
  EXPECT_EQ(other->listItems->y, 0);

  drag(300, 60, 3);
  touch(TouchPhase::kEnded, 60);
  tap(200);  // holds it
  const double held = table->listItems->y;
  advance(500);
  EXPECT_EQ(table->listItems->y, held);
}

TEST_F(TableViews, HearOfTaps) {
  const auto table = show({.data = numbers(100)});
  tap(kTop + 30);
  tap(kTop + 90);
  EXPECT_EQ(std::exchange(tapped, {}), "1; 2; ");
  const double kMoves[] = {9, 10, 60};
  for (const double move : kMoves) {
    table->scrollTo(0, 0);
    drag(kTop + 130, kTop + 130 + move, 1);
    touch(TouchPhase::kEnded, kTop + 130 + move);
    EXPECT_EQ(std::exchange(tapped, {}), move < 10 ? "3; " : "") << move;
  }
}

TEST_F(TableViews, HighlightTheRowUnderTheFinger) {
  const auto table = show({.data = numbers(100)});
  touch(TouchPhase::kBegan, kTop + 90);
  EXPECT_EQ(rowsOf(*table), "1 2 3 4 5 6 7 8 9");
  advance(110);
  EXPECT_EQ(rowsOf(*table), "1 [2] 3 4 5 6 7 8 9");
  touch(TouchPhase::kMoved, kTop + 91);
  EXPECT_EQ(rowsOf(*table), "1 2 3 4 5 6 7 8 9");
  touch(TouchPhase::kEnded, kTop + 91);

  table->enableSelected();
  tap(kTop + 90);
  tap(kTop + 30);
  EXPECT_EQ(rowsOf(*table), "[1] 2 3 4 5 6 7 8 9");
  table->scrollTo(kEnd, 0);  // the row keeps it, not the object that showed it
  EXPECT_EQ(rowsOf(*table), "92 93 94 95 96 97 98 99 100");
  table->scrollTo(0, 0);
  EXPECT_EQ(rowsOf(*table), "[1] 2 3 4 5 6 7 8 9");
}

TEST_F(TableViews, GoWhereTheyAreSent) {
  const auto table = show({.data = numbers(100)});
  table->scrollTo(-1000, 300);
  advance(150);
  EXPECT_NEAR(table->listItems->y, -750, 60);
  advance(170);
  EXPECT_EQ(table->listItems->y, -1000);
  EXPECT_EQ(rowsOf(*table).substr(0, 2), "17");
  table->scrollTo();
  table->gameObject_pause();
  advance(420);
  EXPECT_EQ(table->listItems->y, 0);
}

TEST_F(TableViews, KeepTheHeaderOfACategoryInTheView) {
  const auto animal = [](const char* name, const char* kind) { return Record{{"name", name}, {"kind", kind}}; };
  std::vector<Value> animals;
  for (int i = 0; i < 10; ++i) {
    for (const char* kind : {"bird", "fish", "cat"}) animals.emplace_back(animal(std::to_string(i).c_str(), kind));
  }
  const auto table = show(
      {.data = animals,
       .cat = "kind",
       .order = {"cat", "dog"},
       .callback = [](const Value& row) { return make<Text>({.text = row["kind"].get("") + row["name"].get("")}); },
       .onRelease = [this](TableRowEvent& row) { tapped += std::to_string(row.id) + "; "; }});
  const auto headers = [&] {
    std::string found;
    const auto& group = dynamic_cast<Group&>(*table->child(2));
    for (std::size_t i = 1; i <= group.numChildren(); ++i) {
      const auto& header = dynamic_cast<Group&>(*group.child(i));
      found += header.child(2)->label() + " " + std::to_string(static_cast<int>(header.y)) + "; ";
    }
    return found;
  };
  EXPECT_EQ(rowsOf(*table), "cat0 cat1 cat2 cat3 cat4 cat5 cat6 cat7 cat8");
  EXPECT_EQ(headers(), "cat 0; ");
  EXPECT_EQ(table->listItems->child(1)->y, 24);
  table->scrollTo(-300, 0);
  EXPECT_EQ(headers(), "cat 0; bird 324; ");
  table->scrollTo(-610, 0);  // the next header pushes the first one out
  EXPECT_EQ(headers(), "cat -10; bird 14; ");
  EXPECT_EQ(rowsOf(*table).substr(0, 11), "cat9 bird0 ");
  tap(kTop + 20);  // on the header, over a row
  EXPECT_EQ(tapped, "");
  tap(kTop + 50);
  EXPECT_EQ(tapped, "11; ");
  table->scrollTo(-1e9, 0);
  EXPECT_EQ(headers(), "fish 0; ");
  EXPECT_EQ(table->listItems->y, kView - 3 * (24 + 10 * kRow));
}

TEST_F(TableViews, SurviveWhateverTheirOwnersDo) {
  Ref<QVTableView> table;
  const auto end = [&](TableRowEvent&) { std::exchange(table, nullptr)->destroy(); };
  table = show({.data = numbers(100), .onRelease = end});
  tap(100);
  EXPECT_FALSE(table);
  table = show({.data = numbers(100), .onRelease = [&](TableRowEvent&) { table->cleanUp(); }});
  tap(100);
  advance(500);
  EXPECT_EQ(table->numChildren(), 0u);
  table->destroy();

  table = show({.data = numbers(100)});
  drag(100, 300, 4);
  table->gameObject_stop();  // under a finger, far beyond its start
  EXPECT_EQ(table->listItems->y, 0);
  tap(100);
  EXPECT_EQ(tapped, "");
  table->gameObject_start();
  tap(100);
  EXPECT_EQ(tapped, "2; ");

  drag(100, 300, 4);
  touch(TouchPhase::kEnded, 300);
  advance(100);
  const auto kept = table->detach();  // on its way back
  advance(500);
  app().stage.insert(kept);
  advance(500);
  EXPECT_EQ(table->listItems->y, 0);
  table->destroy();
  EXPECT_FALSE(app().events.hasListeners("frame"));
}
