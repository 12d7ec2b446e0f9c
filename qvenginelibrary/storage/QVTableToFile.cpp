#include "QVTableToFile.h"

#include "Json.h"

namespace {

constexpr char kNewSuffix[] = "-new";
constexpr int kAttempts = 3;

std::optional<Record> decodeRecord(const std::string& text) {
  const std::optional<Value> decoded = decodeJson(text);
  return decoded ? decoded->as<Record>() : std::nullopt;
}

void report(const char* text, const std::string& fileName, const FileResult& failure) {
  reportFailure(text, fileName, failure.errorNumber, failure.message);
}

}  // namespace

std::optional<std::string> TableToFile::readContentsOfFile(const std::string& fileName, Directory directory) const {
  FileResult result;
  std::optional<std::string> content = app().files.read(fileName, directory, &result);
  if (!result && result.failedAt == FileStep::kReading) {
    report("QVTableToFile: Failed to read '%s'. Code %d, Reason: %s", fileName, result);
  }
  if (!result && result.failedAt == FileStep::kClosing) {
    report("QVTableToFile: Failed to close file '%s' after read. Code %d, Reason: %s", fileName, result);
  }
  return content;
}

std::optional<Record> TableToFile::read(const std::string& fileName, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  if (const auto text = readContentsOfFile(fileName, directory)) {
    if (auto record = decodeRecord(*text)) return record;
    reportFailure("QVTableToFile: File '%s' is not a JSON file.", fileName);
  }
  // A save that could not take its place is still better than nothing.
  if (const auto unplaced = app().files.read(fileName + kNewSuffix, directory)) {
    if (auto record = decodeRecord(*unplaced)) return record;
  }
  const auto text = initial ? readContentsOfFile(initial->fileName, initial->directory) : std::nullopt;
  if (!text) return std::nullopt;
  app().files.replace(fileName, directory, *text);
  auto record = decodeRecord(*text);
  if (!record) reportFailure("QVTableToFile: Default file '%s' is not a JSON file.", initial->fileName);
  return record;
}

bool TableToFile::write(const Record& table, const std::string& fileName, Directory directory) {
  const std::string content = encodeJson(table);
  const std::string newFileName = fileName + kNewSuffix;
  for (int i = 0; i < kAttempts; ++i) {
    if (!writeBeside(content, newFileName, directory)) continue;
    const FileResult renamed = app().files.rename(newFileName, fileName, directory);
    if (!renamed) report("QVTableToFile: Failed to rename '%s-new'. Code %d, Reason: %s", fileName, renamed);
    return renamed.isDone;
  }
  return false;
}

bool TableToFile::writeBeside(const std::string& content, const std::string& newFileName, Directory directory) const {
  const FileResult written = app().files.write(newFileName, directory, content, Care::kReachDisk);
  if (!written && written.failedAt == FileStep::kOpening) {
    report("QVTableToFile: Failed to open '%s' as 'w'. Code %d, Reason: %s", newFileName, written);
    return false;
  }
  if (!written && written.failedAt == FileStep::kWriting) {
    report("QVTableToFile: Failed to write to file '%s'. Code %d, Reason: %s", newFileName, written);
  }
  if (!written && written.failedAt == FileStep::kClosing) {
    report("QVTableToFile: Failed to close file '%s' after write. Code %d, Reason: %s", newFileName, written);
  }
  if (readContentsOfFile(newFileName, directory) == content) return true;
  reportFailure("QVTableToFile: File '%s' is not a JSON file.", newFileName);
  app().files.remove(newFileName, directory);
  return false;
}
