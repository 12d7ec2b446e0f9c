#include "QVTableToFile.h"

#include <cerrno>

#include "Json.h"

namespace {

constexpr int kAttempts = 3;

std::optional<Record> decodeRecord(const std::string& text) {
  const std::optional<Value> decoded = decodeJson(text);
  return decoded ? decoded->as<Record>() : std::nullopt;
}

Finding findingOf(const FileResult& reading) {
  if (reading) return Finding::kFound;
  const int number = reading.errorNumber;
  if (number == ENOENT || number == ENOTDIR || number == EINVAL) return Finding::kNone;
  return number == EISDIR ? Finding::kDamaged : Finding::kNotNow;
}

void report(const char* text, const std::string& fileName, const FileResult& failure) {
  reportFailure(text, fileName, failure.errorNumber, failure.message);
}

}  // namespace

// --- reading -------------------------------------------------------------------------------------------------------

std::optional<std::string> TableToFile::readContentsOfFile(const std::string& fileName, Directory directory,
                                                           FileResult* result) const {
  FileResult own;
  FileResult& reading = result ? *result : own;
  std::optional<std::string> content = app().files.read(fileName, directory, &reading);
  // That a file doesn't open is the ordinary case of a first start.
  if (!reading && reading.failedAt == FileStep::kReading) {
    report("QVTableToFile: Failed to read '%s'. Code %d, Reason: %s", fileName, reading);
  } else if (!reading && reading.failedAt == FileStep::kClosing) {
    report("QVTableToFile: Failed to close file '%s' after read. Code %d, Reason: %s", fileName, reading);
  }
  return content;
}

Found<Record> TableToFile::look(const std::string& fileName, Directory directory) {
  FileResult reading;
  const auto text = readContentsOfFile(fileName, directory, &reading);
  if (auto record = text ? decodeRecord(*text) : std::nullopt) return {Finding::kFound, *record};
  if (text) reportFailure("QVTableToFile: File '%s' is not a JSON file.", fileName);
  const Finding finding = text ? Finding::kDamaged : findingOf(reading);
  if (finding == Finding::kDamaged) app().files.setAside(fileName, directory);
  return {.finding = finding};
}

std::optional<Record> TableToFile::read(const std::string& fileName, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  const Found<Record> stored = look(fileName, directory);
  if (stored.finding == Finding::kFound) return stored.content;
  if (!initial || stored.finding == Finding::kNotNow) return std::nullopt;
  const auto text = readContentsOfFile(initial->fileName, initial->directory);
  if (!text) return std::nullopt;
  app().files.replace(fileName, directory, *text);
  auto record = decodeRecord(*text);
  if (!record) reportFailure("QVTableToFile: Default file '%s' is not a JSON file.", initial->fileName);
  return record;
}

// --- writing -------------------------------------------------------------------------------------------------------

std::set<std::string> TableToFile::writeAll(const NamedRecords& tables, Directory directory) {
  std::set<std::string> stored;
  for (const auto& [fileName, table] : tables) {
    if (replace(fileName, directory, storedTextOf(table))) stored.insert(fileName);
  }
  return stored;
}

bool TableToFile::replace(const std::string& fileName, Directory directory, const std::string& content) const {
  const std::string newFileName = fileName + "-new";
  for (int i = 0; i < kAttempts; ++i) {
    if (!writeBeside(newFileName, directory, content)) continue;
    const FileResult renamed = app().files.rename(newFileName, fileName, directory);
    if (!renamed) report("QVTableToFile: Failed to rename '%s-new'. Code %d, Reason: %s", fileName, renamed);
    return renamed.isDone;
  }
  return false;
}

bool TableToFile::writeBeside(const std::string& newFileName, Directory directory, const std::string& content) const {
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
  const bool isWhole = readContentsOfFile(newFileName, directory) == content;
  if (!isWhole) reportFailure("QVTableToFile: File '%s' is not a JSON file.", newFileName);
  if (written && isWhole) return true;
  app().files.remove(newFileName, directory);
  return false;
}
