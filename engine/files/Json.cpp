#include "Json.h"

#include <rapidjson/reader.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <vector>

#include "Utf8.h"

namespace {

/// What a JSON document can hold.
bool isWritten(const Value& value) { return value.isBool() || value.isNumber() || value.isText() || value.isRecord(); }

/// An escaped half of a letter, alone: the reader lets the second half pass as if it were UTF-8.
bool hasHalfLetter(std::string_view text) {
  for (std::size_t at = text.find('\xED'); at != text.npos; at = text.find('\xED', at + 1)) {
    if (static_cast<unsigned char>(text[at + 1]) >= 0xA0) return true;
  }
  return false;
}

/// Builds a value while the reader walks through the text. Answering false ends the reading.
class Builder {
 public:
  Value result;

  bool Null() { return put({}); }
  bool Bool(bool flag) { return put(flag); }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    return !hasHalfLetter({text, length}) && put(std::string(text, length));
  }
  bool RawNumber(const char* text, rapidjson::SizeType length, bool) {
    const std::optional<double> number = parseNumber({text, length});
    return number && put(*number);
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    open.back().key.assign(text, length);
    return !hasHalfLetter(open.back().key);
  }
  bool StartObject() { return begin(false); }
  bool EndObject(rapidjson::SizeType) { return end(); }
  bool StartArray() { return begin(true); }
  bool EndArray(rapidjson::SizeType) { return end(); }

  // Never called, as numbers come as their text.
  bool Int(int) { return false; }
  bool Uint(unsigned) { return false; }
  bool Int64(std::int64_t) { return false; }
  bool Uint64(std::uint64_t) { return false; }
  bool Double(double) { return false; }

 private:
  struct Level {
    bool isArray;
    std::vector<Value> items{};  // of an array
    Record record{};             // of an object
    std::string key{};
  };

  bool put(Value value) {
    if (open.empty()) {
      result = std::move(value);
    } else if (open.back().isArray) {
      open.back().items.push_back(std::move(value));  // a null keeps its place
    } else {
      open.back().record.set(open.back().key, std::move(value));
    }
    return true;
  }
  bool begin(bool isArray) {
    if (open.size() == kDeepestJson) return false;
    open.push_back({.isArray = isArray});
    return true;
  }
  bool end() {
    Level level = std::move(open.back());
    open.pop_back();
    if (!level.isArray) return put(std::move(level.record));
    while (!level.items.empty() && level.items.back().isAbsent()) level.items.pop_back();
    return put(Record::list(std::move(level.items)));
  }

  std::vector<Level> open;
};

using Writer = rapidjson::Writer<rapidjson::StringBuffer>;

/// The text with U+FFFD in the place of bytes that are no UTF-8: one of them would spoil the whole document.
std::string wellFormed(std::string_view text) {
  constexpr std::string_view kReplacement = "\xEF\xBF\xBD";
  std::string result;
  while (!text.empty()) {
    const std::string_view before = text;
    const char32_t letter = takeLetter(text);
    result += letter == U'\uFFFD' ? kReplacement : before.substr(0, before.size() - text.size());
  }
  return result;
}

void writeText(Writer& writer, const std::string& text) {
  const bool isPlain = std::ranges::all_of(text, [](char letter) { return static_cast<signed char>(letter) >= 0; });
  const std::string& written = isPlain ? text : wellFormed(text);
  writer.String(written.data(), static_cast<rapidjson::SizeType>(written.size()));
}

void writeNumber(Writer& writer, double number) {
  if (!std::isfinite(number)) {
    writer.Null();
  } else if (number == std::floor(number) && std::abs(number) < 0x1p63) {
    writer.Int64(static_cast<std::int64_t>(number));
  } else {
    const std::string shortest = numberText(number);
    writer.RawValue(shortest.data(), shortest.size(), rapidjson::kNumberType);
  }
}

void write(Writer& writer, const Value& value, int depth);

void writeList(Writer& writer, const std::vector<Value>& items, int depth) {
  writer.StartArray();
  for (const Value& item : items) write(writer, item, depth + 1);
  writer.EndArray();
}

using Entries = std::vector<std::pair<Key, Value>>;

/// The items of a list, with absent ones in its gaps. Empty for a record that has other keys, or whose numbers are
/// mostly gaps: they are names rather than places.
std::vector<Value> listWithGaps(const Entries& entries) {
  const double furthest = 2.0 * static_cast<double>(entries.size());
  std::vector<Value> items;
  for (const auto& [key, value] : entries) {
    const double place = key.isNumber() ? key.number() : 0;
    if (!(place >= 1 && place <= furthest && place == std::floor(place))) return {};
    items.resize(static_cast<std::size_t>(place));
    items.back() = value;
  }
  return items;
}

void writeRecord(Writer& writer, const Record& record, int depth) {
  check(depth < kDeepestJson, "a record is nested too deeply to be written as JSON, or holds itself");
  if (!record.isEmpty() && record.length() == record.size()) return writeList(writer, record.items(), depth);
  const Entries entries = record.entries();
  if (const std::vector<Value> items = listWithGaps(entries); !items.empty()) return writeList(writer, items, depth);

  // By their text, as numbers become texts here: what is read and written again must look the same.
  std::map<std::string, Value> members;
  for (const auto& [key, value] : entries) {
    if (isWritten(value)) members.try_emplace(key.toText(), value);
  }
  writer.StartObject();
  for (const auto& [name, value] : members) {
    writeText(writer, name);
    write(writer, value, depth + 1);
  }
  writer.EndObject();
}

void write(Writer& writer, const Value& value, int depth) {
  if (value.isBool()) {
    writer.Bool(value.get(false));
  } else if (value.isNumber()) {
    writeNumber(writer, value.get(0.0));
  } else if (value.isText()) {
    writeText(writer, value.get(""));
  } else if (value.isRecord()) {
    writeRecord(writer, *value.as<Record>(), depth);
  } else {
    writer.Null();
  }
}

}  // namespace

std::optional<Value> decodeJson(std::string_view text) {
  constexpr unsigned kStrict = rapidjson::kParseValidateEncodingFlag | rapidjson::kParseNumbersAsStringsFlag;
  rapidjson::MemoryStream stream(text.data(), text.size());
  rapidjson::Reader reader;
  Builder builder;
  const bool isWhole = !reader.Parse<kStrict>(stream, builder).IsError() && stream.Tell() == text.size();
  return isWhole ? std::optional(std::move(builder.result)) : std::nullopt;
}

std::string encodeJson(const Value& value) {
  rapidjson::StringBuffer buffer;
  Writer writer(buffer);
  write(writer, value, 0);
  return {buffer.GetString(), buffer.GetSize()};
}
