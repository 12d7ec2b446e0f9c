#pragma once

#include <memory>

#include "QVTableToDiskCommon.h"

/// Keeps every file as a row of the database "tables.db".
class TableToDB : public TableBackend {
 public:
  TableToDB();
  ~TableToDB() override;

  std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {}) override;
  bool write(const Record& table, const std::string& fileName = kDefaultFileName,
             Directory directory = Directory::kDocuments) override;

  bool writeAll(const std::map<StoredFile, Record>& tables) override;
  Found<Record> look(const std::string& fileName, Directory directory, int patience) override;
  void setAside(const std::string& fileName, Directory directory) override;
  bool remove(const std::string& fileName, Directory directory) override;

 private:
  class Entries;
  /// Puts a record's text into the open database.
  bool put(const std::string& fileName, const std::string& content);
  /// The stored text.
  Found<std::string> textOf(const std::string& fileName, Directory directory, int patience);

  const std::unique_ptr<Entries> entries;
};

inline constexpr Handle<TableToDB> QVTableToDB{"qvenginelibrary.QVTableToDB"};
