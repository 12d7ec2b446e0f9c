#pragma once

#include "QVTableToDiskCommon.h"

/// Keeps every record as a JSON file. It also reads those that ship with the program.
class TableToFile : public TableBackend {
 public:
  std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {}) override;
  /// Writes beside each file and reads it back; then that takes the place of the old one.
  std::set<std::string> writeAll(const NamedRecords& tables, Directory directory) override;

  Found<Record> look(const std::string& fileName, Directory directory) override;

  /// The whole text of the file, or nothing.
  std::optional<std::string> readContentsOfFile(const std::string& fileName, Directory directory,
                                                FileResult* result = nullptr) const;

 private:
  /// Answers whether the file holds the text now.
  bool replace(const std::string& fileName, Directory directory, const std::string& content) const;
  bool writeBeside(const std::string& newFileName, Directory directory, const std::string& content) const;
};

inline constexpr Handle<TableToFile> QVTableToFile{"qvenginelibrary.QVTableToFile"};
