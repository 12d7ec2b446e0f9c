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
  std::set<std::string> writeAll(const NamedRecords& tables, Directory directory) override;

  Found<Record> look(const std::string& fileName, Directory directory) override;

 private:
  class Entries;
  const std::unique_ptr<Entries> entries;
};

inline constexpr Handle<TableToDB> QVTableToDB{"qvenginelibrary.QVTableToDB"};
