#pragma once

#include <map>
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

  Found<Record> look(const std::string& fileName, Directory directory, int patience) override;
  void setAside(const std::string& fileName, Directory directory) override;
  bool remove(const std::string& fileName, Directory directory) override;

 private:
  class Entries;
  using Texts = std::map<std::string, std::string>;  // by file name
  std::optional<ChangeFailure> put(const Texts& texts, const std::string& database, Directory directory);
  /// Begins a new database with all that can still be read of this one, which is put aside. Answers whether it is
  /// there.
  bool renew(Directory directory);
  Found<Texts> readableTexts(Directory directory);
  /// The stored text.
  Found<std::string> textOf(const std::string& fileName, Directory directory, int patience);

  const std::unique_ptr<Entries> entries;
};

inline constexpr Handle<TableToDB> QVTableToDB{"qvenginelibrary.QVTableToDB"};
