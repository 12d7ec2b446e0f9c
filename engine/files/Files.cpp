#include "Files.h"

#include <SDL.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>
#include <utility>

#include "Error.h"

namespace {

namespace filesystem = std::filesystem;

constexpr const char* kCachesInHome = ".cache";
constexpr const char* kBesideSuffix = ".part";

FileResult failure(FileStep step, int number = errno) {
  return {.isDone = false, .failedAt = step, .errorNumber = number, .message = std::strerror(number)};
}
FileResult refusal(const std::string& name) {
  FileResult result = failure(FileStep::kOpening, EINVAL);
  result.message = "\"" + name + "\" is no name for a file of the program";
  return result;
}

/// A file that is open for as long as this stands.
class OpenFile {
 public:
  OpenFile(const std::string& path, int flags) : file(::open(path.c_str(), flags | O_CLOEXEC, 0666)) {}
  ~OpenFile() {
    if (file >= 0) ::close(file);
  }
  OpenFile(const OpenFile&) = delete;

  bool isOpen() const { return file >= 0; }
  bool write(std::string_view content) const {
    while (!content.empty()) {
      const ssize_t written = ::write(file, content.data(), content.size());
      if (written < 0 && errno != EINTR) return false;
      if (written > 0) content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
  }
  bool read(std::string& content) const {
    struct stat facts {};
    if (::fstat(file, &facts) != 0) return false;
    content.resize(static_cast<std::size_t>(facts.st_size));
    for (std::size_t end = 0;;) {
      if (end == content.size()) content.resize(end + 4096);  // also for files that do not know their size
      const ssize_t taken = ::read(file, content.data() + end, content.size() - end);
      if (taken < 0 && errno != EINTR) return false;
      if (taken == 0) {
        content.resize(end);
        return true;
      }
      if (taken > 0) end += static_cast<std::size_t>(taken);
    }
  }
  bool reachDisk() const { return ::fsync(file) == 0; }
  /// Some failures to write are told only now.
  bool close() { return ::close(std::exchange(file, -1)) == 0; }

 private:
  int file;
};

bool isInside(const std::string& name) {
  if (name.empty() || name.front() == '/' || name.find('\\') != std::string::npos) return false;
  if (name.find('\0') != std::string::npos) return false;
  for (const filesystem::path& part : filesystem::path(name)) {
    if (part == "..") return false;
  }
  return true;
}

std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

std::string systemFolder(char* found, const char* purpose) {
  if (!found) throw Error(std::string("the system has no folder for ").append(purpose));
  const std::string folder = found;
  SDL_free(found);
  return folder;
}

/// On phones, what ships with the program lies in its package: it has no folder, and SDL finds it by the name alone.
std::string programFolder() {
  const std::unique_ptr<char, decltype(&SDL_free)> found(SDL_GetBasePath(), SDL_free);
  return found ? found.get() : "";
}

/// Among the player's documents where the system has no place for caches.
std::string cachesFolder(const std::string& documents, const std::string& maker, const std::string& identifier) {
  const char* caches = std::getenv("XDG_CACHE_HOME");
  if (caches && *caches == '/') return filesystem::path(caches) / maker / identifier;
  const char* home = std::getenv("HOME");
  return home ? filesystem::path(home) / kCachesInHome / maker / identifier : filesystem::path(documents) / "caches";
}

/// A new folder that only this user can look into. Empty when the system has no place for it.
std::string privateFolder(const std::string& identifier) {
  std::error_code error;
  std::string path = filesystem::temp_directory_path(error) / (identifier + "-XXXXXX");
  return !error && mkdtemp(path.data()) ? path : std::string();
}

FileResult readWhole(const std::string& path, std::string& content) {
  OpenFile file(path, O_RDONLY);
  if (!file.isOpen()) return failure(FileStep::kOpening);
  if (!file.read(content)) return failure(FileStep::kReading);
  return file.close() ? FileResult{} : failure(FileStep::kClosing);
}

/// Of the program's package as well.
FileResult readResource(const std::string& path, std::string& content) {
  std::size_t size = 0;
  errno = 0;
  const std::unique_ptr<void, decltype(&SDL_free)> read(SDL_LoadFile(path.c_str(), &size), SDL_free);
  if (!read) return failure(FileStep::kOpening, errno ? errno : ENOENT);
  content.assign(static_cast<const char*>(read.get()), size);
  return {};
}

bool isResource(const std::string& path) {
  SDL_RWops* const file = SDL_RWFromFile(path.c_str(), "rb");
  return file && SDL_RWclose(file) == 0;
}

FileResult writeWhole(const std::string& path, int flags, std::string_view content, Care care = Care::kUsual) {
  std::error_code ignored;  // opening tells
  filesystem::create_directories(folderOf(path), ignored);
  OpenFile file(path, O_WRONLY | O_CREAT | flags);
  if (!file.isOpen()) return failure(FileStep::kOpening);
  if (!file.write(content)) return failure(FileStep::kWriting);
  if (care == Care::kReachDisk && !file.reachDisk()) return failure(FileStep::kWriting);
  return file.close() ? FileResult{} : failure(FileStep::kClosing);
}

/// Makes sure of a file's new place; else a power cut may bring the old file back.
FileResult keepPlace(const std::string& path) {
  const OpenFile folder(folderOf(path), O_RDONLY | O_DIRECTORY);
  const bool isKept = folder.isOpen() && (folder.reachDisk() || errno == EINVAL);  // some disks know no such thing
  return isKept ? FileResult{} : failure(FileStep::kReplacing);
}

}  // namespace

Files::Files(std::string resources, std::string documents, const std::string& maker, const std::string& identifier,
             bool isFake)
    : temporaryFolder(privateFolder(identifier)) {
  check(!isFake || !temporaryFolder.empty(), "no folder for temporary files can be made");
  if (resources.empty()) resources = programFolder() + "resources";
  // A fake world leaves nothing behind that the next one could find.
  if (documents.empty()) {
    documents = isFake ? temporaryFolder + "/documents"
                       : systemFolder(SDL_GetPrefPath(maker.c_str(), identifier.c_str()), "the player's documents");
  }
  std::error_code ignored;  // what cannot be made is told by the first use
  if (temporaryFolder.empty()) {
    temporaryFolder = documents + "/temporary";
    filesystem::remove_all(temporaryFolder, ignored);  // left by a start that was killed
  }
  const std::string caches = isFake ? temporaryFolder + "/caches" : cachesFolder(documents, maker, identifier);
  const std::string temporary = temporaryFolder + "/files";
  folders = {std::move(resources), std::move(documents), temporary, caches};
  for (std::string& folder : folders) {
    if (!folder.ends_with('/')) folder += '/';
  }
  for (const Directory own : {Directory::kDocuments, Directory::kTemporary, Directory::kCaches}) {
    filesystem::create_directories(folder(own), ignored);
  }
}

Files::~Files() {
  std::error_code ignored;
  filesystem::remove_all(temporaryFolder, ignored);
}

std::optional<std::string> Files::path(const std::string& name, Directory directory) const {
  if (!isInside(name)) return std::nullopt;
  std::string full = folder(directory) + name;
  if (directory == Directory::kResource && !isResource(full)) return std::nullopt;
  return full;
}

std::optional<std::string> Files::read(const std::string& name, Directory directory, FileResult* result) const {
  std::string content;
  const auto readFrom = directory == Directory::kResource ? readResource : readWhole;
  FileResult reading = isInside(name) ? readFrom(folder(directory) + name, content) : refusal(name);
  const bool isDone = reading.isDone;
  if (result) *result = std::move(reading);
  return isDone ? std::optional(std::move(content)) : std::nullopt;
}

FileResult Files::readLines(const std::string& name, Directory directory,
                            const std::function<void(std::string_view)>& eachLine) const {
  FileResult result;
  const std::optional<std::string> content = read(name, directory, &result);
  if (!content) return result;
  for (std::string_view rest = *content; !rest.empty();) {
    const std::size_t end = rest.find('\n');
    std::string_view line = rest.substr(0, end);
    if (line.ends_with('\r')) line.remove_suffix(1);
    eachLine(line);
    rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 1);
  }
  return result;
}

FileResult Files::allowChange(const std::string& name, Directory directory, std::string& path) const {
  if (!isInside(name)) return refusal(name);
  if (directory == Directory::kResource) return failure(FileStep::kOpening, EROFS);
  path = folder(directory) + name;
  return {};
}

FileResult Files::write(const std::string& name, Directory directory, std::string_view content, Care care) const {
  std::string path;
  FileResult result = allowChange(name, directory, path);
  return result ? writeWhole(path, O_TRUNC, content, care) : result;
}

FileResult Files::append(const std::string& name, Directory directory, std::string_view content) const {
  std::string path;
  FileResult result = allowChange(name, directory, path);
  return result ? writeWhole(path, O_APPEND, content) : result;
}

FileResult Files::replace(const std::string& name, Directory directory, std::string_view content) const {
  std::string path;
  FileResult result = allowChange(name, directory, path);
  if (!result) return result;
  const std::string beside = path + kBesideSuffix;
  result = writeWhole(beside, O_TRUNC, content, Care::kReachDisk);
  if (result && ::rename(beside.c_str(), path.c_str()) != 0) result = failure(FileStep::kReplacing);
  if (result) return keepPlace(path);
  ::unlink(beside.c_str());
  return result;
}

FileResult Files::rename(const std::string& from, const std::string& to, Directory directory) const {
  std::string source, target;
  if (FileResult result = allowChange(from, directory, source); !result) return result;
  if (FileResult result = allowChange(to, directory, target); !result) return result;
  if (::rename(source.c_str(), target.c_str()) != 0) return failure(FileStep::kReplacing);
  return keepPlace(target);
}

FileResult Files::remove(const std::string& name, Directory directory) const {
  std::string path;
  if (FileResult result = allowChange(name, directory, path); !result) return result;
  return ::unlink(path.c_str()) == 0 ? FileResult{} : failure(FileStep::kRemoving);
}

FileResult Files::setAside(const std::string& name, Directory directory) const {
  std::string path;
  if (FileResult result = allowChange(name, directory, path); !result) return result;
  const std::string aside = path + kDamagedSuffix;
  std::error_code ignored;  // renaming tells
  filesystem::remove_all(aside, ignored);
  return ::rename(path.c_str(), aside.c_str()) == 0 ? FileResult{} : failure(FileStep::kReplacing);
}

bool Files::exists(const std::string& name, Directory directory) const {
  if (!isInside(name)) return false;
  const std::string path = folder(directory) + name;
  return directory == Directory::kResource ? isResource(path) : ::access(path.c_str(), F_OK) == 0;
}

bool Files::isMissing(const std::string& name, Directory directory) const {
  std::error_code ignored;
  return !isInside(name) ||
         filesystem::status(folder(directory) + name, ignored).type() == filesystem::file_type::not_found;
}
