// Loose values and records: what files, payloads and stored data travel as.
#include "Value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

struct Place {
  int column = 0, row = 0;
};

}  // namespace

TEST(Value, IsReadAsWhatItIsOrNotAtAll) {
  EXPECT_EQ(Value(3).as<int>(), 3);
  EXPECT_EQ(Value(3).as<double>(), 3.0);
  EXPECT_EQ(Value(2.5).as<int>(), std::nullopt);
  EXPECT_EQ(Value(300).as<unsigned char>(), std::nullopt);
  EXPECT_EQ(Value(-1).as<unsigned>(), std::nullopt);
  EXPECT_EQ(Value(std::numeric_limits<double>::infinity()).as<std::int64_t>(), std::nullopt);
  EXPECT_EQ(Value(std::nan("")).as<int>(), std::nullopt);
  EXPECT_EQ(Value(0x1p63).as<std::int64_t>(), std::nullopt);
  EXPECT_EQ(Value("5").as<int>(), std::nullopt);
  EXPECT_EQ(Value(1).as<bool>(), std::nullopt);
  EXPECT_EQ(Value(true).as<int>(), std::nullopt);
  EXPECT_EQ(Value("a").get("b"), "a");
  EXPECT_EQ(Value().get("b"), "b");
  EXPECT_EQ(Value(std::optional<int>()), Value());
}

TEST(Value, CarriesStructsAndSharesThem) {
  const Value first = Place{.column = 2, .row = 3};
  const Value second = first;
  ASSERT_NE(first.peek<Place>(), nullptr);
  first.peek<Place>()->row = 4;
  EXPECT_EQ(second.as<Place>()->row, 4);
  EXPECT_EQ(first, second);
  EXPECT_NE(first, Value(Place{.column = 2, .row = 4}));
  EXPECT_EQ(Value(5).peek<Place>(), nullptr);
}

TEST(Value, ShowsAsText) {
  const struct {
    Value value;
    const char* text;
  } kCases[] = {{{}, "nil"},
                {true, "true"},
                {5, "5"},
                {-0.5, "-0.5"},
                {1e20, "1e+20"},
                {"word", "word"},
                {123456789012, "123456789012"},
                {0.1, "0.1"}};
  for (const auto& [value, text] : kCases) EXPECT_EQ(value.toText(), text);
}

TEST(Value, IsANumberAlsoAsWholeText) {
  for (const auto& [text, number] : {std::pair("12", 12.0), {"-0.5e1", -5.0}, {".25", 0.25}, {"3.", 3.0}}) {
    EXPECT_EQ(numberOf(text), number) << text;
  }
  for (const char* text : {"", " 1", "1 ", "+1", "1,5", "0x10", "inf", "nan", "1e999", "1e", "-"}) {
    EXPECT_FALSE(numberOf(text)) << text;
  }
  EXPECT_FALSE(numberOf(std::string("1\0", 2)));
}

TEST(Record, IsOneForAllItsHolders) {
  const Record first{{"coins", 5}};
  Record second = first;
  second.set("coins", 6);
  EXPECT_EQ(first["coins"].get(0), 6);
  EXPECT_EQ(first, second);
  EXPECT_NE(first, (Record{{"coins", 6}}));
  EXPECT_TRUE(Value(first)["none"]["deeper"].isAbsent());
}

TEST(Record, KeepsItsListWhateverTheOrderOfWriting) {
  Record record;
  record.set(2, "b");
  record.set(3, "c");
  EXPECT_EQ(record.length(), 0u);
  record.set(1, "a");
  EXPECT_EQ(record.length(), 3u);
  record.set(2, nullptr);
  EXPECT_EQ(record.length(), 1u);
  EXPECT_EQ(record[3].get(""), "c");
  EXPECT_EQ(record.size(), 2u);
  record.append("B");
  EXPECT_EQ(record.length(), 3u);
  record.set("name", 1);
  record.set(0.5, 2);
  std::string keys;
  for (const auto& [key, value] : record.entries()) keys += key.toText() + " ";
  EXPECT_EQ(keys, "1 2 3 0.5 name ");
}

TEST(Record, TakesAnyNumberForAKey) {
  Record record{{0.5, "half"}, {"a", 1}};
  record.set(std::nan(""), "none");
  EXPECT_EQ(record[0.5], Value("half"));
  EXPECT_EQ(record[std::nan("")], Value("none"));
  EXPECT_EQ(record.size(), 3u);
  record.set(-0.0, "zero");
  EXPECT_EQ(record[0], Value("zero"));
}

TEST(Callable, SaysWhatItExpects) {
  const Callable sum = [](int a, std::optional<int> b) { return a + b.value_or(10); };
  EXPECT_EQ(sum(1, 2), Value(3));
  EXPECT_EQ(sum(1), Value(11));
  EXPECT_EQ(sum(1, 2, 3), Value(3));
  EXPECT_THROW(sum("one"), Error);
  const Callable count = [](Arguments all) { return all.size(); };
  EXPECT_EQ(count(1, nullptr, 3), Value(3));
  const Callable copy = sum;
  EXPECT_EQ(copy, sum);
  EXPECT_FALSE(count == sum);
}
