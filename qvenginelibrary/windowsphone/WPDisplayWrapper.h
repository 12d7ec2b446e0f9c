#pragma once

#include <string>

#include "Callback.h"
#include "Files.h"
#include "Geometry.h"
#include "Handle.h"
#include "Image.h"

/// Pictures of the screen on Windows Phone. The host writes them, on one of the next frames; one it can't write is
/// given up after a second. One picture is taken at a time, and the next request takes the place of one that waits.
class HostDisplay : public Counted {
 public:
  HostDisplay() { start(); }

  // Into a file by its full path. The callback hears when it is written.
  void captureScreenToFile(const std::string& filename, Callback<> callback = {});
  void captureScreenRegionToFile(const std::string& filename, const Bounds& screenPixels, Callback<> callback = {});

  /// The part of the screen that the object covers; without an object, all of it.
  void save(const DisplayObject* displayObject, const std::string& filename, Directory baseDir = Directory::kDocuments);
  /// Whether what was saved last is written.
  bool isFileAvailable() const { return isSaved; }
  /// Calls the function when it is, once; it takes the place of one that still waits.
  void waitForFile(Callback<> callback);

  /// What the stage shows there now, with its top left corner as its anchor.
  Ref<Image> captureBounds(const Bounds& contentBounds) const;

  // Whether waiting pictures are taken; they are from the start.
  void start();
  void stop();

 private:
  void tryCapture();

  struct Capture {
    std::string filename{};
    Bounds region{};
    Callback<> callback{};
    int attempts = 0;
  };
  std::optional<Capture> pending;
  bool isSaved = false;
  Callback<> waiting;
};

inline constexpr Handle<HostDisplay> WPDisplayWrapper{"qvenginelibrary.QVWPWrappers.WPDisplayWrapper"};
