#pragma once

#include "QVTableToDiskCommon.h"

/// Keeps every record as a JSON file. It also reads those that ship with the program.
class TableToFile : public TableBackend {
 public:
  std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {}) override;
  /// Writes beside each file and reads it back. Then all take the places of the old ones, in their order, so that a
  /// program that is killed has kept the first ones. Without room for all of them, none does.
  std::set<std::string> writeAll(const NamedRecords& tables, Directory directory) override;

  Found<Record> look(const std::string& fileName, Directory directory, int patience = 0) override;
  void setAside(const std::string& fileName, Directory directory) override;
  bool remove(const std::string& fileName, Directory directory) override;

  /// The whole text of the file, or nothing.
  std::optional<std::string> readContentsOfFile(const std::string& fileName, Directory directory) const;

 private:
  FileResult writeBeside(const std::string& content, const std::string& newFileName, Directory directory) const;
};

inline constexpr Handle<TableToFile> QVTableToFile{"qvenginelibrary.QVTableToFile"};
