#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Callback.h"
#include "Files.h"
#include "Value.h"

/// A picture file to share.
struct SharedImage {
  std::string filename{};
  Directory baseDir = Directory::kDocuments;
};

/// As native parts and stored pictures name it: "DocumentsDirectory".
const char* directoryName(Directory directory);
/// Its name and its directory.
Record recordOf(const SharedImage& image);

struct SharedContent {
  std::string service{};  ///< where it goes; empty lets the player choose
  std::string message{}, url{};
  std::optional<SharedImage> image{};
  std::vector<std::string> hashtags{};
  Callback<const std::string&> listener{};  ///< hears in a word what the player did: "sent", "cancelled"
};

/// The system's own windows for sharing, which are the plug-in "nativePopups". A build may lack them.
namespace NativeSharing {

inline constexpr char kPlugIn[] = "nativePopups";

bool hasSocialPopup();
// These answer whether there is such a window.
bool showShareSheet(const SharedContent& content);
bool showSocialPopup(const SharedContent& content);

}  // namespace NativeSharing
