/*
 * Tests the way from JSON text to a Value and back. Objects and lists both become a Record, lists
 * with keys from 1, and a null is simply an absent entry. The tests therefore look closely at gaps
 * in lists, and also at the limits of numbers, malformed text, nesting depth and the single text
 * form that the encoder gives a value.
 */
#include "Json.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

std::string repeated(const std::string& text, int times) {
  std::string result;
  for (int i = 0; i < times; ++i) result += text;
  return result;
}

TEST(Json, ReadsWhatADocumentHolds) {
  const Value document = *decodeJson(R"( {"name": "Zo\u00eb \ud83d\ude00", "open": false, "none": null,
                                          "list": [1, 2.5, -3e2, [], {}], "level": {"stars": 3}} )");
  EXPECT_EQ(document["name"].get(""), "Zoë 😀");
  EXPECT_TRUE(document["open"].isBool());
  EXPECT_TRUE(document["none"].isAbsent());
  // Five names were given, but the null leaves no entry.
  EXPECT_EQ(document.as<Record>()->size(), 4);
  EXPECT_EQ(document["list"].as<Record>()->length(), 5);
  EXPECT_EQ(document["list"][3].get(0), -300);
  EXPECT_EQ(document["level"]["stars"].get(0), 3);

  EXPECT_EQ(decodeJson("0.1")->get(0.0), 0.1);
  EXPECT_EQ(decodeJson("\"text\"")->get(""), "text");
  EXPECT_TRUE(decodeJson("null")->isAbsent());
}

TEST(Json, NumbersReadAsWhatTheyAre) {
  // These lie where a reader easily slips: the smallest positive double, whole numbers about the
  // limits of 64 bits, which round to the nearest double (2^63 - 1 becomes 2^63), and a tiny
  // fraction whose exponent brings it back to exactly 1.
  const std::pair<std::string, double> cases[] = {{"0e99", 0},
                                                  {"-0.5", -0.5},
                                                  {"5e-324", 5e-324},
                                                  {"9007199254740994", 9007199254740994},
                                                  {"9223372036854775807", 0x1p63},
                                                  {"18446744073709551616", 0x1p64},
                                                  {"12345678901234567890", 12345678901234567890.0},
                                                  {"0." + repeated("0", 300) + "1e301", 1}};
  for (const auto& [text, number] : cases) {
    EXPECT_EQ(decodeJson(text)->get(0.0), number) << text;
    EXPECT_EQ(decodeJson("[" + text + "]")->as<Record>()->items().at(0), Value(number)) << text;
  }
}

TEST(Json, ANullKeepsItsPlaceInAList) {
  // The value after a null keeps its own key, and the encoder fills the gap with null again. Even
  // one value in four places stays a list here.
  for (const char* text : {"[1,null,3]", "[null,null,null,4]"}) {
    const Value list = *decodeJson(text);
    EXPECT_EQ(encodeJson(list), text);
    EXPECT_TRUE(list[2].isAbsent());
  }
  // Nulls at the end leave no trace, so the length is that of the last real value.
  EXPECT_EQ(decodeJson("[1,null,null]")->as<Record>()->length(), 1);
  Record list = *decodeJson("[1,null,3,null,5]")->as<Record>();
  // Setting nullptr removes the entry, which leaves keys 3 and 5. Setting key 1 again gives the
  // list its old form.
  list.set(1, nullptr);
  EXPECT_EQ(list.size(), 2);
  list.set(1, 1);
  EXPECT_EQ(encodeJson(list), "[1,null,3,null,5]");
}

TEST(Json, ABadTextGivesNothing) {
  // Among these are bytes that aren't UTF-8 (a cut sequence, an encoded surrogate), halves of
  // surrogate pairs in names and values, numbers beyond the largest double, a raw line break in a
  // string, and text that goes on after a complete value, even behind a NUL.
  const std::string bad[] = {"",
                             " ",
                             "{",
                             "[1,]",
                             "{\"a\" 1}",
                             "{a: 1}",
                             "1 2",
                             "NaN",
                             "tru",
                             "\"\xFF\"",
                             "\"\xC3\"",
                             "\"\xED\xA0\x80\"",
                             "\"\\ud800\"",
                             "{\"a\\udc01\": 1}",
                             "[\"\\udc01\"]",
                             "1e999",
                             "[81331288229885096188E295]",
                             "\"a\nb\"",
                             std::string("{}\0{", 4),
                             "{}x",
                             "'a'"};
  for (const std::string& text : bad) EXPECT_FALSE(decodeJson(text)) << text;
}

TEST(Json, DepthIsBounded) {
  EXPECT_TRUE(decodeJson(repeated("[", kDeepestJson) + repeated("]", kDeepestJson)));
  EXPECT_FALSE(decodeJson(repeated("[", kDeepestJson + 1) + repeated("]", kDeepestJson + 1)));
  // Far deeper than allowed: the decoder must give up at the limit instead of using up the stack.
  EXPECT_FALSE(decodeJson(repeated("[", 1'000'000)));
  EXPECT_FALSE(decodeJson(repeated("{\"a\":", 1'000'000)));

  // An object counts as a level too, so the innermost one is a level too many.
  const std::string deepest = repeated("[", kDeepestJson) + "{}" + repeated("]", kDeepestJson);
  EXPECT_FALSE(decodeJson(deepest));
  Record own;
  // The record now holds itself, so encoding has no end and must stop with an Error. The clear()
  // below opens the ring again.
  own.set("self", own);
  EXPECT_THROW(encodeJson(own), Error);
  own.clear();
}

TEST(Json, AValueHasOneForm) {
  struct Unwritten {
    int number;
  };
  // Names are sorted as bytes: "B" before "a", "10" before "9". Keys 1 and 4 still make a list
  // with nulls between, but 1 and 5 make an object, as does a key such as 0, 2.5 or a name. A
  // function or a foreign type is left out of an object but becomes null in a list, where later
  // values must keep their places. Numbers that aren't finite become null, and bad UTF-8 becomes
  // U+FFFD.
  const struct {
    Value value;
    const char* text;
  } cases[] = {
      {Record{{"b", 1}, {"a", 2.0}, {"B", -0.5}}, R"({"B":-0.5,"a":2,"b":1})"},
      {Record{}, "{}"},
      {Record{{1, "one"}, {2, false}}, R"(["one",false])"},
      {Record{{1, "one"}, {"name", "list"}}, R"({"1":"one","name":"list"})"},
      {Record{{10, 1}, {9, 1}}, R"({"10":1,"9":1})"},
      {Record{{1, 1}, {4, 4}}, "[1,null,null,4]"},
      {Record{{1, 1}, {5, 5}}, R"({"1":1,"5":5})"},
      {Record{{0, 0}, {1, 1}}, R"({"0":0,"1":1})"},
      {Record{{1, 1}, {2.5, 2}}, R"({"1":1,"2.5":2})"},
      {9007199254740993.0, "9007199254740992"},
      {1234567890123456.0, "1234567890123456"},
      {1e300, "1e+300"},
      {0.1, "0.1"},
      {-0.0, "0"},
      {Record{{"a", std::nan("")}, {"b", INFINITY}}, R"({"a":null,"b":null})"},
      {Record{{"a", [] {}}, {"b", Unwritten{1}}, {"c", 1}}, R"({"c":1})"},
      {Record::list({1, Value([] {}), 3}), "[1,null,3]"},
      {"\"\\/\n\x01é", R"("\"\\/\n\u0001é")"},
      {"a\xFF\xC3 b\xA5\x80\xED\xA0\x80", "\"a\uFFFD\uFFFD b\uFFFD\uFFFD\""},
      {Value(), "null"},
  };
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(encodeJson(value), text);
    // Only checked for being readable, since some values, such as NaN, don't come back as they
    // were.
    const std::optional<Value> again = decodeJson(encodeJson(value));
    ASSERT_TRUE(again) << text;
  }
  // Already in the encoder's own form, with sorted names and capital hex digits, so it must come
  // back unchanged.
  const std::string document = R"({"10":[1,2.5,{"a":{}}],"9":true,"z":"\u001F"})";
  EXPECT_EQ(encodeJson(*decodeJson(document)), document);
}

}  // namespace
