#pragma once

#include <memory>
#include <set>

#include "QVTableToDiskCommon.h"

/// Keeps every file as a row of the database "tables.db". Each start copies it. A damaged one gives way to the copy,
/// and of a damaged row, the one in the copy is read.
class TableToDB : public TableBackend {
 public:
  TableToDB();
  ~TableToDB() override;

  std::optional<Record> read(const std::string& fileName = kDefaultFileName,
                             Directory directory = Directory::kDocuments,
                             const std::optional<StoredFile>& initial = {}) override;
  std::set<std::string> writeAll(const NamedRecords& tables, Directory directory) override;

  Found<Record> look(const std::string& fileName, Directory directory) override;

 private:
  class Entries;
  Found<Record> lookIn(const std::string& database, const std::string& fileName, Directory directory);

  const std::unique_ptr<Entries> entries;
  std::set<Directory> copied;
};

inline constexpr Handle<TableToDB> QVTableToDB{"qvenginelibrary.QVTableToDB"};
