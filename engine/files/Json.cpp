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

/// Builds a value while the reader walks through the text. Answering false ends the reading.
class Builder {
 public:
  Value result;

  bool Null() { return put({}); }
  bool Bool(bool flag) { return put(flag); }
  bool Int(int number) { return put(number); }
  bool Uint(unsigned number) { return put(number); }
  bool Int64(std::int64_t number) { return put(number); }
  bool Uint64(std::uint64_t number) { return put(number); }
  bool Double(double number) { return put(number); }
  bool RawNumber(const char*, rapidjson::SizeType, bool) { return false; }  // never asked for
  bool String(const char* text, rapidjson::SizeType length, bool) { return put(std::string(text, length)); }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    open.back().key.assign(text, length);
    return true;
  }
  bool StartObject() { return begin(false); }
  bool EndObject(rapidjson::SizeType) { return end(); }
  bool StartArray() { return begin(true); }
  bool EndArray(rapidjson::SizeType) { return end(); }

 private:
  struct Level {
    Record record;
    bool isArray = false;
    int place = 0;
    std::string key{};
  };

  bool put(Value value) {
    if (open.empty()) {
      result = std::move(value);
      return true;
    }
    Level& level = open.back();
    if (level.isArray) {
      level.record.set(++level.place, std::move(value));  // a null leaves its place empty
    } else {
      level.record.set(level.key, std::move(value));
    }
    return true;
  }
  bool begin(bool isArray) {
    if (open.size() == kDeepestJson) return false;
    Record record;
    put(record);
    open.push_back({.record = std::move(record), .isArray = isArray});
    return true;
  }
  bool end() {
    open.pop_back();
    return true;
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

void writeRecord(Writer& writer, const Record& record, int depth) {
  check(depth < kDeepestJson, "a record is nested too deeply to be written as JSON, or holds itself");
  if (!record.isEmpty() && record.length() == record.size()) {
    writer.StartArray();
    for (const Value& item : record.items()) write(writer, item, depth + 1);
    writer.EndArray();
    return;
  }
  // By their text, as numbers become texts here: what is read and written again must look the same.
  std::map<std::string, Value> members;
  for (auto& [key, value] : record.entries()) {
    if (isWritten(value)) members.try_emplace(key.toText(), std::move(value));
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
  constexpr unsigned kStrict = rapidjson::kParseValidateEncodingFlag | rapidjson::kParseFullPrecisionFlag;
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
