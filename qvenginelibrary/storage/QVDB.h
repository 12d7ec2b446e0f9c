#pragma once

#include <string>

#include "Files.h"
#include "Handle.h"

/// The database that persistent classes are kept in when they have no file of their own.
class ObjectDatabase : public Counted {
 public:
  ObjectDatabase();

  const std::string fileName = "data.db";
  const std::string path;

  /// Puts a prepared database in its place. Whatever it held is gone.
  void copyDefaultDB(Directory srcFolder, const std::string& srcFile) const;
};

inline constexpr Handle<ObjectDatabase> QVDB{"qvenginelibrary.QVDB"};
