#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// Where files lie: what ships with the program (read only), what belongs to the player, what may vanish at any time.
enum class Directory { kResource, kDocuments, kTemporary, kCaches };

/// The result of an operation on a file; on failure it tells why.
struct FileResult {
  bool isDone = true;
  int errorNumber = 0;
  std::string message;
  explicit operator bool() const { return isDone; }
};

/// The program's files. Names may hold sub-folders; a name that is absolute or leaves its directory is refused.
class Files {
 public:
  Files(std::string resources, std::string documents, const std::string& maker, const std::string& identifier,
        bool isPlayed);
  ~Files();
  Files(const Files&) = delete;

  /// The full path of a name. None for a resource that does not exist, and for a name that is refused.
  std::optional<std::string> path(const std::string& name, Directory directory) const;

  std::optional<std::string> read(const std::string& name, Directory directory, FileResult* result = nullptr) const;
  /// Calls `eachLine` with every line, without its end.
  FileResult readLines(const std::string& name, Directory directory,
                       const std::function<void(std::string_view)>& eachLine) const;
  FileResult write(const std::string& name, Directory directory, std::string_view content) const;
  FileResult append(const std::string& name, Directory directory, std::string_view content) const;
  /// Writes beside the file, makes sure of it, then puts it in the place of the old one in one step.
  FileResult replace(const std::string& name, Directory directory, std::string_view content) const;
  /// Replaces an existing file in one step.
  FileResult rename(const std::string& from, const std::string& to, Directory directory) const;
  FileResult remove(const std::string& name, Directory directory) const;
  bool exists(const std::string& name, Directory directory) const;

 private:
  std::string folders[4];
  std::string removedAtEnd;
  std::string temporaryFolder;
};
