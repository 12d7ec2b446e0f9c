#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "EnumNames.h"

/// Where files lie: what ships with the program (read only), what belongs to the player, what may vanish at any time.
enum class Directory { kResource, kDocuments, kTemporary, kCaches };

/// What an operation on a file was at when it failed.
enum class FileStep { kOpening, kReading, kWriting, kClosing, kReplacing, kRemoving };

/// Whether a change waits for the disk; only then does it outlive a power cut.
enum class Care { kUsual, kReachDisk };

inline constexpr char kDamagedSuffix[] = "-damaged";

/// The result of an operation on a file; on failure it tells why.
struct FileResult {
  bool isDone = true;
  FileStep failedAt = FileStep::kOpening;
  int errorNumber = 0;
  std::string message;
  explicit operator bool() const { return isDone; }
};

/// The program's files. Names may hold sub-folders, which are made when something is written into them; a name that is
/// absolute or leaves its directory is refused.
class Files {
 public:
  Files(std::string resources, std::string documents, const std::string& maker, const std::string& identifier,
        bool isFake);
  ~Files();
  Files(const Files&) = delete;

  /// The full path of a name. None for a resource that does not exist, and for a name that is refused.
  std::optional<std::string> path(const std::string& name, Directory directory) const;

  std::optional<std::string> read(const std::string& name, Directory directory, FileResult* result = nullptr) const;
  /// Calls `eachLine` with every line, without its end.
  FileResult readLines(const std::string& name, Directory directory,
                       const std::function<void(std::string_view)>& eachLine) const;
  FileResult write(const std::string& name, Directory directory, std::string_view content,
                   Care care = Care::kUsual) const;
  FileResult append(const std::string& name, Directory directory, std::string_view content) const;
  /// Writes beside the file, makes sure of it, then puts it in the place of the old one in one step.
  FileResult replace(const std::string& name, Directory directory, std::string_view content) const;
  /// Replaces an existing file in one step.
  FileResult rename(const std::string& from, const std::string& to, Directory directory) const;
  FileResult remove(const std::string& name, Directory directory) const;
  /// Puts what is damaged, even a folder, out of the way: under its name and `kDamagedSuffix`, where the last one goes.
  FileResult setAside(const std::string& name, Directory directory) const;
  bool exists(const std::string& name, Directory directory) const;
  /// Whether there is certainly nothing under the name; a folder that can't be searched for now may hold it.
  bool isMissing(const std::string& name, Directory directory) const;

 private:
  const std::string& folder(Directory directory) const { return folders[static_cast<std::size_t>(directory)]; }
  /// Fills in the path of a file that may be changed.
  FileResult allowChange(const std::string& name, Directory directory, std::string& path) const;

  std::array<std::string, countMembers<Directory>()> folders;
  std::string temporaryFolder;  ///< made anew at every start and removed at the end
};
