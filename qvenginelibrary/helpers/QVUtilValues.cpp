// How values are shown.
#include <algorithm>
#include <map>

#include "Console.h"
#include "Group.h"
#include "QVNonStandardTableUtil.h"
#include "QVUtil.h"

std::string injectiveToString(const Value& value) {
  return value.isText() ? "\"" + value.toText() + "\"" : value.toText();
}

namespace {

constexpr std::size_t kLinesInOneCall = 7000;

std::string keyText(const Key& key) { return key.isNumber() ? key.toText() : injectiveToString(key.text()); }

/// A dump in the making. Long ones are printed in several calls.
class Dump {
 public:
  explicit Dump(const PrintOptions& options)
      : options(options),
        unit(options.customIndent.value_or(
            std::string(static_cast<std::size_t>(std::max(options.indentSize, 0)), ' '))) {}

  void print(const Value& value) {
    if (isTable(value)) {
      add(unit + value.toText() + " {\n");
      addEntries(value, unit + unit, 1);
      add(unit + "}");
    } else {
      add(unit + value.toText());
    }
    flush();
  }

 private:
  bool isTable(const Value& value) const {
    return value.isRecord() || value.peek<NonStandardTable>() || (options.printChildren && value.peek<Group>());
  }

  void addEntries(const Value& table, const std::string& indent, int depth) {
    if (depth > options.maxDepth) return add(indent + "(max depth limit reached)\n");
    const std::string identity = table.toText();
    if (!printed.emplace(identity, table).second) return add(indent + "*" + identity + "\n");
    if (!options.dontPrintNonChildren) {
      for (const auto& [key, value] : generalPairs(table)) addEntry(key, value, indent, depth);
    }
    const Group* group = options.printChildren ? table.peek<Group>() : nullptr;
    for (std::size_t i = 1; group && i <= group->numChildren(); ++i) {
      addEntry(i, Ref<DisplayObject>(group->child(i)), indent, depth);
    }
  }

  void addEntry(const Key& key, const Value& value, const std::string& indent, int depth) {
    const std::string start = indent + "[" + keyText(key) + "] = ";
    if (options.skipKeys.contains(key)) return add(start + "(skipped),\n");
    const std::string shown = injectiveToString(value);
    if (!isTable(value)) return add(start + shown + ",\n");
    const auto record = value.as<Record>();
    if (record && std::ranges::count(options.skipValues, *record) > 0) {
      return add(start + shown + " { (skipped) },\n");
    }
    add(start + shown + " {\n");
    addEntries(value, indent + unit, depth + 1);
    add(indent + "},\n");
  }

  void add(const std::string& line) {
    if (linesHeld == kLinesInOneCall) flush();
    held += line;
    ++linesHeld;
  }

  void flush() {
    app().console.print((isContinued ? "printTable call (cont.) :\n" : "printTable call :\n") + held);
    held.clear();
    linesHeld = 0;
    isContinued = true;
  }

  const PrintOptions& options;
  const std::string unit;
  std::map<std::string, Value> printed;  // held, so that nothing made later gets the address of one
  std::string held;
  std::size_t linesHeld = 0;
  bool isContinued = false;
};

}  // namespace

void printTable(const Value& value, const PrintOptions& options) { Dump(options).print(value); }
