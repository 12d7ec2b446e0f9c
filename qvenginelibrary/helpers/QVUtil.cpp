#include "QVUtil.h"

#include <algorithm>
#include <regex>

#include "Calendar.h"
#include "Console.h"
#include "Json.h"
#include "QVMath.h"

namespace {

/// A document that is named like a module: the description of a sheet, or the record that it holds.
Value findDocument(const std::string& module) {
  std::string path = module;
  std::ranges::replace(path, '.', '/');
  const auto text = app().files.read(path + ".json", Directory::kResource);
  const auto document = text ? decodeJson(*text) : std::nullopt;
  if (!document) return {};
  const Ref<SheetInfo> sheet = SheetInfo::fromDocument(*document);
  return sheet ? Value(sheet) : *document;
}

}  // namespace

Utilities::Utilities() {
  setRandomSeed();
  app().modules.addFinder(findDocument);
}

Ref<ImageSheet> Utilities::imageSheet(const std::string& path, const Ref<SheetInfo>& info) {
  Weak<ImageSheet>& known = sheets[path];
  Ref<ImageSheet> sheet = known.lock();
  if (!sheet) known = sheet = ImageSheet::load(path, info);
  return sheet;
}

Ref<ImageSheet> Utilities::heldSheet(const std::string& path) const {
  const auto known = sheets.find(path);
  return known == sheets.end() ? nullptr : known->second.lock();
}

void reportErrorOfSafeCall() {
  const auto [message, trace] = caughtError();
  UnhandledErrorEvent event(message, message + "\n" + trace);
  event.safeCall = true;
  app().events.dispatch(event);
}

// --- names, files, dates -------------------------------------------------------------------------------------------

std::string relativePath(const std::string& path, const std::string& origin) {
  constexpr std::string_view kUp = "../";
  std::string folder = origin;
  const auto leaveFolder = [&folder] {
    if (!folder.empty() && folder.back() == '.') folder.pop_back();
    folder.resize(folder.rfind('.') + 1);  // none leaves nothing
  };
  leaveFolder();
  std::string rest = path;
  for (std::size_t place; (place = rest.find(kUp)) != std::string::npos; leaveFolder()) rest.erase(place, kUp.size());
  return folder + rest;
}

bool doesFileExist(const std::string& name, Directory directory) { return app().files.exists(name, directory); }

CopyResult copyFile(const std::string& source, Directory sourceDirectory, const std::string& target,
                    Directory targetDirectory, bool overwrite) {
  const auto failed = [](const char* message) {
    app().console.print(message);
    return CopyResult::kFailed;
  };
  if (!doesFileExist(source, sourceDirectory)) return CopyResult::kNoSource;
  if (!overwrite && doesFileExist(target, targetDirectory)) return CopyResult::kTargetExists;
  const auto content = app().files.read(source, sourceDirectory);
  if (!content) return failed("read error!");
  const FileResult written = app().files.replace(target, targetDirectory, *content);
  if (written) return CopyResult::kCopied;
  const bool wasOpened = written.failedAt == FileStep::kWriting || written.failedAt == FileStep::kClosing;
  return failed(wasOpened ? "write error!" : "writeFileName open error!");
}

std::optional<double> makeTimeStamp(const std::string& date) {
  static const std::regex kForm(R"((\d{1,4})-(\d\d?)-(\d\d?)[A-Za-z](\d\d?):(\d\d?):(\d\d?)(?:\.\d{1,9})?)"
                                R"((?:(Z|[[:punct:]])(?:(\d\d):?(\d\d))?)?)");
  std::smatch found;
  if (!std::regex_match(date, found, kForm)) return std::nullopt;
  const auto number = [&](std::size_t field) { return found[field].matched ? std::stoi(found[field]) : 0; };
  const double seconds = secondsOfUniversal({.year = number(1),
                                             .month = number(2),
                                             .day = number(3),
                                             .hour = number(4),
                                             .minute = number(5),
                                             .second = number(6)});
  const double offset = 60.0 * (60 * number(8) + number(9));
  return found[7] == "+" ? seconds - offset : found[7] == "-" ? seconds + offset : seconds;
}

double minElement(const std::vector<double>& list) { return list.empty() ? 10000 : *std::ranges::min_element(list); }
