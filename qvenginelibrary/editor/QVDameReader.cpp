#include "QVDameReader.h"

#include <algorithm>
#include <optional>
#include <unordered_map>

#include "QVRequire.h"
#include "QVUtil.h"

namespace {

constexpr char kLinksTo[] = "linksTo", kLinksFrom[] = "linksFrom";

// Of documents that may hold anything.

std::vector<Value> listIn(const Value& record, const char* name) { return record[name].get(Record()).items(); }

/// The items that can be linked. The number 1 and the text "1" are two identifiers.
std::unordered_map<std::string, Record> itemsById(const Record& level) {
  std::unordered_map<std::string, Record> items;
  for (const Value& layer : listIn(level, "layers")) {
    for (const Value& item : listIn(layer, "items")) {
      const Value& id = item["linkId"];
      if (!id.isAbsent()) items.insert_or_assign(injectiveToString(id), *item.as<Record>());
    }
  }
  return items;
}

void appendTo(Record item, const char* list, const Record& other) {
  if (!item[list].isRecord()) item.set(list, Record());
  item[list].as<Record>()->append(other);
}

}  // namespace

DameReader::DameReader() { QVUtil.load(); }  // which makes documents modules

DameReader::~DameReader() {
  for (Record& list : links) list.clear();  // or items that know each other would never end
}

Value DameReader::readFile(const std::string& path) {
  const std::optional<Record> level = QVRequire->require(path).as<Record>();
  if (level && std::ranges::find(linkedLevels, *level) == linkedLevels.end()) {
    linkedLevels.push_back(*level);
    link(*level);
  }
  return level;
}

void DameReader::link(const Record& level) {
  const auto items = itemsById(level);
  for (const Value& link : listIn(level, "links")) {
    const auto from = items.find(injectiveToString(link["from"])), to = items.find(injectiveToString(link["to"]));
    if (from == items.end() || to == items.end()) continue;
    appendTo(from->second, kLinksTo, to->second);
    appendTo(to->second, kLinksFrom, from->second);
  }
  for (const auto& [id, item] : items) {
    for (const char* list : {kLinksTo, kLinksFrom}) links.push_back(item[list].get(Record()));
  }
}
