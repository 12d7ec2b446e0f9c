#include "QVDB.h"

#include "Persistent.h"
#include "QVUtil.h"

ObjectDatabase::ObjectDatabase() : path(app().files.path(fileName, Directory::kDocuments).value()) {}

void ObjectDatabase::copyDefaultDB(Directory srcFolder, const std::string& srcFile) const {
  Persistent->close_connection(path);  // whoever has it open would go on with the old one
  copyFile(srcFile, srcFolder, fileName, Directory::kDocuments, true);
}
