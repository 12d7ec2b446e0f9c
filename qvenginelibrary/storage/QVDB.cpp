#include "QVDB.h"

#include "QVUtil.h"

ObjectDatabase::ObjectDatabase() : path(app().files.path(fileName, Directory::kDocuments).value()) {}

void ObjectDatabase::copyDefaultDB(Directory srcFolder, const std::string& srcFile) const {
  copyFile(srcFile, srcFolder, fileName, Directory::kDocuments, true);
}
