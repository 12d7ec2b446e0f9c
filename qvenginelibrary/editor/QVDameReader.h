#pragma once

#include <string>
#include <vector>

#include "Handle.h"

/// Reads the levels that the level editor exports. A level is found like a module: "levels.meadow" is the document
/// levels/meadow.json among the resources.
///
///     const Value meadow = QVDameReader->readFile("levels.meadow");
///     for (const Value& item : meadow["layers"][1]["items"].get(Record()).items()) {
///       for (const Value& door : item["linksTo"].get(Record()).items()) ...
///     }
class DameReader : public Counted {
 public:
  DameReader();
  ~DameReader() override;

  /// The document as the editor wrote it; absent when there is none. Items that the editor has linked know each other:
  /// `linksTo` and `linksFrom` list them in the order of the links. A link to an item that isn't there is left out.
  Value readFile(const std::string& path);

 private:
  void link(const Record& level);

  std::vector<Record> linkedLevels;
  std::vector<Record> links;  // the lists of the items
};

inline constexpr Handle<DameReader> QVDameReader{"qvenginelibrary.QVDameReader"};
