#include "QVTable.h"

#include <algorithm>

#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "QVLazyTable.h"
#include "QVString.h"
#include "QVTableProxy.h"
#include "TestApplication.h"

class Tables : public TestApplication {
 protected:
  Tables() { addLibraryModules(); }

  static std::vector<double> numbers(const Record& list) {
    std::vector<double> found;
    for (const Value& value : list.items()) found.push_back(value.get(-1.0));
    return found;
  }
  using Numbers = std::vector<double>;
};

TEST_F(Tables, DefaultsCompleteARecordAndAreShared) {
  const Record style{{"size", 3}};
  const Record defaults{{"style", style}, {"isOn", true}, {"inner", Record{{"x", 2}, {"y", 3}}}};
  const Record inner{{"x", 1}};
  const Record given{{"isOn", false}, {"inner", inner}, {"own", 7}};

  EXPECT_EQ(insertDefaultKeys(given, defaults), given);
  EXPECT_EQ(given["isOn"], Value(false));
  EXPECT_EQ(given["own"], Value(7));
  EXPECT_EQ(given["style"], Value(style));
  EXPECT_TRUE(equals(inner, Record{{"x", 1}, {"y", 3}}));
  insertDefaultKeys(given, defaults, true);
  EXPECT_EQ(inner["x"], Value(2));
  EXPECT_EQ(given["isOn"], Value(true));
  EXPECT_EQ(insertDefaultKeys(Value(), defaults)["style"], Value(style));
}

TEST_F(Tables, CopiesAndMerges) {
  const Record source{{"deep", Record{{"x", 1}}}, {1, "first"}};
  EXPECT_EQ(shallowcopy(source)["deep"], source["deep"]);
  Record copied = copy(source);
  EXPECT_TRUE(equals(copied, source));
  copied["deep"].as<Record>()->set("x", 5);
  EXPECT_EQ(source["deep"]["x"], Value(1));
  merge(copied, Record{{"deep", Record{{"y", 2}}}, {1, Record{}}});
  EXPECT_EQ(copied["deep"]["x"], Value(5));
  EXPECT_EQ(copied["deep"]["y"], Value(2));
  EXPECT_TRUE(copied[1].isRecord());
}

TEST_F(Tables, AreComparedByContent) {
  const Record small{{"a", 1}}, large{{"a", 1}, {"b", Record{{"c", false}}}};
  EXPECT_TRUE(compare(large, small));
  EXPECT_FALSE(compare(small, large));
  EXPECT_FALSE(equals(small, large));
  EXPECT_TRUE(equals(large, copy(large)));
}

TEST_F(Tables, ListsAreSearchedJoinedAndSorted) {
  const Record list = Record::list({3, 1, 2, 3});
  EXPECT_EQ(search(list, 3), Key(1));
  EXPECT_EQ(search(list, 9), std::nullopt);
  EXPECT_EQ(instances(list, 3), 2U);
  quicksort(list);
  EXPECT_EQ(numbers(list), (Numbers{1, 2, 3, 3}));
  quicksort(list, 2, {}, [](const Value& a, const Value& b) { return comesBefore(b, a); });
  EXPECT_EQ(numbers(list), (Numbers{1, 3, 3, 2}));
  EXPECT_THROW(quicksort(Record::list({1, "a"})), Error);
  const Record halved = Record::list({5, 1, 4, 2, 3});
  EXPECT_EQ(partition(halved, 1, 5, 5), 3U);
  EXPECT_EQ(numbers(halved), (Numbers{1, 2, 3, 5, 4}));
  swap(list, 1, 4);
  EXPECT_EQ(numbers(list), (Numbers{2, 3, 3, 1}));
  EXPECT_EQ(numbers(concatArrayCopy(list, list)), (Numbers{2, 3, 3, 1, 2, 3, 3, 1}));
  concatArray(list, list);
  EXPECT_EQ(list.length(), 8U);
  const Record joined = Record::list({1, 2});
  unionArray(joined, Record::list({2, 3, 3}));
  EXPECT_EQ(numbers(joined), (Numbers{1, 2, 3}));
}

TEST_F(Tables, AnyListIsSorted) {
  Numbers expected;
  for (int i = 0; i < 200; ++i) expected.push_back(i / 3);
  Record list;
  for (const double number : expected) list.append(number);
  for (int i = 0; i < 20; ++i) {
    shuffle(list);
    quicksort(list);
    EXPECT_EQ(numbers(list), expected);
  }
}

TEST_F(Tables, ShufflingKeepsAllEntriesAndReachesEveryPlace) {
  std::vector<int> firsts(4, 0);
  for (int i = 0; i < 4000; ++i) {
    std::vector<int> list{0, 1, 2, 3};
    shuffle(list);
    ++firsts[static_cast<std::size_t>(list[0])];
    std::ranges::sort(list);
    ASSERT_EQ(list, (std::vector<int>{0, 1, 2, 3}));
  }
  for (const int count : firsts) EXPECT_NEAR(count, 1000, 150);
  const Record one = Record::list({5});
  shuffle(one);
  EXPECT_EQ(sortElem(one), Value(5));
}

TEST_F(Tables, TextsAreSplit) {
  using Pieces = std::vector<std::string>;
  const std::pair<const char*, Pieces> kCases[] = {{"a,b", {"a", "b"}},  {",a", {"a"}},  {"a,,b", {"a", "", "b"}},
                                                   {"a,b,", {"a", "b"}}, {"ab", {"ab"}}, {"", {}}};
  for (const auto& [text, pieces] : kCases) EXPECT_EQ(split(text, ","), pieces) << text;
  EXPECT_EQ(split("a, b", ", "), (Pieces{"a", "b"}));
}

TEST_F(Tables, AWalkReachesEveryEntryThoughItTakesThemAway) {
  for (const bool isTaking : {false, true}) {
    Record record{{1, "a"}, {2, "b"}, {3, "c"}, {0, "zero"}, {-1, "minus"}, {1.5, "half"}, {7, "seven"}, {"x", "text"}};
    std::string seen;
    for (auto entry = generalNext(record); entry; entry = generalNext(record, entry->first)) {
      seen += entry->second.toText() + " ";
      if (isTaking) record.set(entry->first, {});
    }
    EXPECT_EQ(seen, "a half b c seven minus zero text ");
  }
}

TEST_F(Tables, ReadOnlyViewsReachDownAndCannotBeWritten) {
  const Record source{{"t", Record{{"u", 1}}}, {1, "x"}, {2, "y"}};
  const Ref<TableProxy> view = TableProxy::newReadOnly(source);
  EXPECT_EQ((*view)["t"].peek<TableProxy>()->operator[]("u"), Value(1));
  EXPECT_EQ(generalLen(view), 2U);
  EXPECT_EQ(generalIpairs(view).size(), 2U);
  EXPECT_EQ(generalNext(view, 2)->first, Key("t"));
  EXPECT_EQ(generalNext(source, 2)->first, Key("t"));
  EXPECT_EQ(generalNext(view, "t"), std::nullopt);
  EXPECT_TRUE(equals(generalTableCopy(view), source));

  view->set("t", 5);
  EXPECT_EQ(takePrinted(), "");
  configQV->debug = true;
  view->set("t", 5);
  EXPECT_EQ(takePrinted(), "WARNING : QVTableProxy : trying to modify a read-only table at key\tt\t.\n");
  EXPECT_TRUE(source["t"].isRecord());
}

TEST_F(Tables, ThunksAreCalledOnceAndOnlyWhenRead) {
  const auto table = make<LazyTable>();
  int calls = 0;
  table->set(3, Thunk{[&]() -> Value { return Thunk{[&]() -> Value { return ++calls; }}; }});
  table->set(1, "a");
  EXPECT_EQ(table->len(), 3U);
  EXPECT_EQ(calls, 0);
  EXPECT_EQ((*table)[3], Value(1));
  EXPECT_EQ((*table)[3], Value(1));
  EXPECT_EQ(table->ipairs().size(), 1U);

  table->set(5, Thunk{[] { return Value(); }});
  table->set("name", "b");
  EXPECT_EQ(table->len(), 5U);
  EXPECT_TRUE((*table)[5].isAbsent());
  EXPECT_EQ(table->len(), 3U);
  table->set(1, {});
  EXPECT_EQ(table->len(), 3U);
  table->set(3, {});
  EXPECT_EQ(table->len(), 0U);
  EXPECT_EQ(table->keys(), std::vector<Key>{"name"});
}
