#include "QVTableToFile.h"

#include <cerrno>

#include "Json.h"

namespace {

constexpr char kNewSuffix[] = "-new";
constexpr int kAttempts = 3;

std::optional<Record> decodeRecord(const std::string& text) {
  const std::optional<Value> decoded = decodeJson(text);
  return decoded ? decoded->as<Record>() : std::nullopt;
}

/// What there is to report about a failed reading. That a file doesn't open is the ordinary case of a first start.
std::string failureOf(const FileResult& reading, const std::string& fileName) {
  if (reading || reading.failedAt == FileStep::kOpening) return {};
  const char* const text = reading.failedAt == FileStep::kReading
                               ? "QVTableToFile: Failed to read '%s'. Code %d, Reason: %s"
                               : "QVTableToFile: Failed to close file '%s' after read. Code %d, Reason: %s";
  return formatText(text, fileName, reading.errorNumber, reading.message);
}

Finding findingOf(const FileResult& reading) {
  if (reading) return Finding::kFound;
  const int number = reading.errorNumber;
  if (number == ENOENT || number == ENOTDIR || number == EINVAL) return Finding::kNone;
  return number == EISDIR ? Finding::kDamaged : Finding::kNotNow;
}

bool isLackOfRoom(const FileResult& writing) {
  const int number = writing.errorNumber;
  return number == ENOSPC || number == EDQUOT || number == EFBIG;
}

void report(const char* text, const std::string& fileName, const FileResult& failure) {
  reportFailure(text, fileName, failure.errorNumber, failure.message);
}

}  // namespace

// --- reading -------------------------------------------------------------------------------------------------------

std::optional<std::string> TableToFile::readContentsOfFile(const std::string& fileName, Directory directory) const {
  FileResult result;
  std::optional<std::string> content = app().files.read(fileName, directory, &result);
  if (const std::string failure = failureOf(result, fileName); !failure.empty()) reportFailure("%s", failure);
  return content;
}

Found<Record> TableToFile::look(const std::string& fileName, Directory directory, int) {
  FileResult result;
  const auto text = app().files.read(fileName, directory, &result);
  Found<Record> found{.finding = findingOf(result), .failure = failureOf(result, fileName)};
  if (text) {
    if (auto record = decodeRecord(*text)) return {Finding::kFound, *record};
    found = {.finding = Finding::kDamaged,
             .failure = formatText("QVTableToFile: File '%s' is not a JSON file.", fileName)};
  }
  if (found.finding != Finding::kDamaged) return found;
  // A save that could not take its place is still better than nothing.
  const auto unplaced = app().files.read(fileName + kNewSuffix, directory);
  if (auto record = unplaced ? decodeRecord(*unplaced) : std::nullopt) {
    found.finding = Finding::kFound;
    found.content = *record;
  }
  return found;
}

std::optional<Record> TableToFile::read(const std::string& fileName, Directory directory,
                                        const std::optional<StoredFile>& initial) {
  const Found<Record> stored = look(fileName, directory);
  if (!stored.failure.empty()) reportFailure("%s", stored.failure);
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
  std::vector<std::string> ready;
  for (const auto& [fileName, table] : tables) {
    const std::string content = storedTextOf(table);
    FileResult written;
    for (int i = 0; i < kAttempts; ++i) {
      written = writeBeside(content, fileName + kNewSuffix, directory);
      if (written) break;
    }
    if (written) {
      ready.push_back(fileName);
    } else if (isLackOfRoom(written)) {
      for (const std::string& other : ready) app().files.remove(other + kNewSuffix, directory);
      return {};
    }
  }
  std::set<std::string> stored;
  for (const std::string& fileName : ready) {
    const FileResult renamed = app().files.rename(fileName + kNewSuffix, fileName, directory);
    if (renamed) {
      stored.insert(fileName);
    } else {
      report("QVTableToFile: Failed to rename '%s-new'. Code %d, Reason: %s", fileName, renamed);
    }
  }
  return stored;
}

FileResult TableToFile::writeBeside(const std::string& content, const std::string& newFileName,
                                    Directory directory) const {
  FileResult written = app().files.write(newFileName, directory, content, Care::kReachDisk);
  if (!written && written.failedAt == FileStep::kOpening) {
    report("QVTableToFile: Failed to open '%s' as 'w'. Code %d, Reason: %s", newFileName, written);
    return written;
  }
  if (!written && written.failedAt == FileStep::kWriting) {
    report("QVTableToFile: Failed to write to file '%s'. Code %d, Reason: %s", newFileName, written);
  }
  if (!written && written.failedAt == FileStep::kClosing) {
    report("QVTableToFile: Failed to close file '%s' after write. Code %d, Reason: %s", newFileName, written);
  }
  if (readContentsOfFile(newFileName, directory) != content) {
    reportFailure("QVTableToFile: File '%s' is not a JSON file.", newFileName);
    written.isDone = false;
  }
  if (!written) app().files.remove(newFileName, directory);
  return written;
}

/// The file itself stays until another takes its place, so that nobody looks for an older one meanwhile.
void TableToFile::setAside(const std::string& fileName, Directory directory) {
  const auto damaged = app().files.read(fileName, directory);
  if (damaged) {
    app().files.write(fileName + kDamagedSuffix, directory, *damaged);
  } else {
    app().files.setAside(fileName, directory);
  }
}

bool TableToFile::remove(const std::string& fileName, Directory directory) {
  for (const std::string& held : {fileName + kNewSuffix, fileName}) {
    if (!app().files.remove(held, directory, Care::kReachDisk) && !app().files.isMissing(held, directory)) return false;
  }
  return true;
}
