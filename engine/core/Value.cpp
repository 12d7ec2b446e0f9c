/*
 * Holds the shared contents of records and turns loose values into texts and numbers. A record
 * keeps the values under 1 to n in a vector and the rest in an ordered map; lookups try the vector
 * first, and set and append move values between the two as gaps open and close. Between calls the
 * map holds neither the key that follows the list nor an absent value. Lookups that find nothing
 * return a reference to one constant absent value, so callers need no null check.
 */
#include "Value.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <locale>
#include <map>
#include <sstream>

struct Record::Data final : Counted {
  std::vector<Value> items;     // under the keys 1 to n
  std::map<Key, Value> others;  // under all other keys
};

namespace {

const Value kAbsent;

/// The place in the list that a key stands for, if it can be one.
std::optional<std::size_t> placeOf(const Key& key) {
  if (!key.isNumber()) return std::nullopt;
  const double number = key.number();
  // NaN passes both range checks but differs from its own floor, so it goes to the map. Key 3
  // gives place 2; 0, 2.5 and -1 give none.
  if (number < 1 || number > 1e9 || number != std::floor(number)) return std::nullopt;
  return static_cast<std::size_t>(number) - 1;
}

std::string identityText(const char* kind, const void* identity) {
  char text[32];
  std::snprintf(text, sizeof text, "%s: %p", kind, identity);
  return text;
}

}  // namespace

std::string numberText(double number) {
  if (std::isnan(number)) return "nan";
  if (std::isinf(number)) return number < 0 ? "-inf" : "inf";
  char text[32];
  // The shortest form alone would write 100000 as 1e+05. Whole numbers below 1e15 go through an
  // integer to keep their plain digits.
  if (number == std::floor(number) && std::abs(number) < 1e15) {
    return {text, std::to_chars(text, text + sizeof text, static_cast<std::int64_t>(number)).ptr};
  }
  return {text, std::to_chars(text, text + sizeof text, number).ptr};
}

std::optional<double> parseNumber(std::string_view text) {
  std::int64_t whole = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
  // Whole numbers beyond 64 bits do not return here and go on to the stream below.
  if (error == std::errc() && end == text.data() + text.size()) return static_cast<double>(whole);

  // The same for fractions is still missing in the library of some phones.
  if (text.starts_with('+') || text.find_first_not_of("0123456789.eE+-") != text.npos) return std::nullopt;
  std::istringstream stream{std::string(text)};
  stream.imbue(std::locale::classic());
  double number = 0;
  stream >> number;
  // Reading must reach the end of the text, so 1.5e3 gives 1500 while 1-2 gives nothing.
  return !stream.fail() && stream.eof() && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<double> numberOf(const Value& value) {
  const auto text = value.as<std::string>();
  return text ? parseNumber(*text) : value.as<double>();
}

bool detail::fitsWhole(double number, double lowest, double highest) {
  // NaN fails the comparisons. The largest 64-bit integer rounds up to 2^63 as a double, which
  // would pass the second check and then overflow the cast, hence the third.
  if (!(number >= lowest && number <= highest && number < 0x1p63)) return false;
  return number == static_cast<double>(static_cast<std::int64_t>(number));  // faster than floor
}

std::string Key::toText() const { return isNumber() ? numberText(number()) : text(); }

Record::Record() : content(make<Data>()) {}

Record::Data& Record::data() const { return static_cast<Data&>(*content); }

Record::Record(std::initializer_list<std::pair<Key, Value>> entries) : Record() {
  for (const auto& [key, value] : entries) set(key, value);
}

Record Record::list(std::vector<Value> items) {
  Record record;
  // Absent values in the given vector keep their places, so a list can have holes.
  record.data().items = std::move(items);
  return record;
}

const Value& Record::operator[](const Key& key) const {
  if (const auto place = placeOf(key); place && *place < data().items.size()) return data().items[*place];
  const auto found = data().others.find(key);
  return found == data().others.end() ? kAbsent : found->second;
}

// Taking key 2 out of a list of four moves 3 and 4 into the map and leaves a length of 1. Setting
// key 2 again goes through append, which fetches both back.
void Record::set(const Key& key, Value value) {
  std::vector<Value>& items = data().items;
  const auto place = placeOf(key);
  if (!place || *place > items.size()) {
    if (value.isAbsent()) {
      data().others.erase(key);
    } else {
      data().others.insert_or_assign(key, std::move(value));
    }
    return;
  }
  if (*place < items.size() && !value.isAbsent()) {
    items[*place] = std::move(value);
  } else if (*place == items.size()) {
    // An absent value needs no erasing here, since the map does not hold the key that follows the
    // list.
    if (!value.isAbsent()) append(std::move(value));
  } else {
    // What follows the gap is no longer part of the list.
    for (std::size_t i = *place + 1; i < items.size(); ++i) {
      if (!items[i].isAbsent()) data().others.insert_or_assign(Key(i + 1), items[i]);
    }
    items.resize(*place);
  }
}

void Record::append(Value value) {
  std::vector<Value>& items = data().items;
  items.push_back(std::move(value));
  // Numbers that waited behind a gap now join the list.
  while (!data().others.empty()) {
    // The key is worked out anew in each round, because the list has just grown by one.
    const auto next = data().others.find(Key(items.size() + 1));
    if (next == data().others.end()) return;
    items.push_back(std::move(next->second));
    data().others.erase(next);
  }
}

void Record::clear() {
  data().items.clear();
  data().others.clear();
}

std::size_t Record::length() const { return data().items.size(); }
std::size_t Record::size() const { return data().items.size() + data().others.size(); }
const std::vector<Value>& Record::items() const& { return data().items; }
std::vector<Value> Record::items() && { return data().items; }

std::vector<std::pair<Key, Value>> Record::entries() const {
  std::vector<std::pair<Key, Value>> all;
  all.reserve(size());
  for (std::size_t i = 0; i < data().items.size(); ++i) all.emplace_back(Key(i + 1), data().items[i]);
  all.insert(all.end(), data().others.begin(), data().others.end());
  return all;
}

Value Callable::call(Arguments arguments) const {
  const Ref<Target> alive = target;  // the call may take the last other hold on it away
  return alive->call(arguments);
}

// Not in the header: nearly every file holds values, and would compile all this anew.
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;
bool Value::operator==(const Value& other) const { return content == other.content; }

bool Value::holds() const {
  // Zero and the empty text count as held; of the values that are present only false does not.
  const bool* flag = std::get_if<bool>(&content);
  return flag ? *flag : !isAbsent();
}

const char* Value::kind() const {
  // The order must follow the alternatives of Content, as the index picks the name.
  static constexpr const char* kKinds[] = {"nil", "boolean", "number", "string", "table", "function", "userdata"};
  return kKinds[content.index()];
}

const Value& Value::operator[](const Key& key) const {
  // Lookups can be chained through missing levels, since an absent value answers with absent
  // again.
  const Record* record = std::get_if<Record>(&content);
  return record ? (*record)[key] : kAbsent;
}

std::string Value::toText() const {
  if (const bool* flag = std::get_if<bool>(&content)) return *flag ? "true" : "false";
  if (const double* number = std::get_if<double>(&content)) return numberText(*number);
  if (const std::string* text = std::get_if<std::string>(&content)) return *text;
  if (const Record* record = std::get_if<Record>(&content)) return identityText(kind(), record->identity());
  if (const Callable* callable = std::get_if<Callable>(&content)) return identityText(kind(), callable->identity());
  if (const auto* object = std::get_if<Ref<Counted>>(&content)) return identityText(kind(), object->get());
  return kind();
}
