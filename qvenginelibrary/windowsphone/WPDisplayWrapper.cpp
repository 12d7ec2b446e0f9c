#include "WPDisplayWrapper.h"

#include "Capture.h"
#include "Screen.h"
#include "WindowsPhoneHost.h"

namespace {

constexpr int kMostAttempts = 60;
constexpr Bounds kWholeScreen{};  // as the host understands it

void setBackgroundRendering(bool enable) { askHost("WP8-Display.SetBackgroundRendering", {{"enable", enable}}); }

Bounds pixelsOf(const DisplayObject& object) {
  const Screen& screen = app().screen;
  const Bounds bounds = object.contentBounds();
  const double scale = screen.pixelHeight / screen.visibleHeight;
  return {(bounds.xMin - screen.originX) * scale, (bounds.yMin - screen.originY) * scale,
          (bounds.xMax - screen.originX) * scale, (bounds.yMax - screen.originY) * scale};
}

}  // namespace

void HostDisplay::start() { app().events.addListener("frame", *this, &HostDisplay::tryCapture); }
void HostDisplay::stop() { app().events.removeListener("frame", *this, &HostDisplay::tryCapture); }

void HostDisplay::captureScreenToFile(const std::string& filename, Callback<> callback) {
  captureScreenRegionToFile(filename, kWholeScreen, std::move(callback));
}

void HostDisplay::captureScreenRegionToFile(const std::string& filename, const Bounds& screenPixels,
                                            Callback<> callback) {
  setBackgroundRendering(false);
  pending = {.filename = filename, .region = screenPixels, .callback = std::move(callback)};
}

void HostDisplay::tryCapture() {
  if (!pending) return;
  const Bounds& region = pending->region;
  const bool isTaken = askHost("WP8-Display.TryCaptureScreen", {{"filename", pending->filename},
                                                                {"xMin", region.xMin},
                                                                {"xMax", region.xMax},
                                                                {"yMin", region.yMin},
                                                                {"yMax", region.yMax}})
                           .holds();
  if (!isTaken && ++pending->attempts < kMostAttempts) return;
  const Callback<> onTaken = isTaken ? pending->callback : nullptr;
  pending.reset();
  setBackgroundRendering(true);
  onTaken();
}

void HostDisplay::save(const DisplayObject* displayObject, const std::string& filename, Directory baseDir) {
  isSaved = false;
  const auto path = filename.empty() ? std::nullopt : app().files.path(filename, baseDir);
  if (!path) return;
  captureScreenRegionToFile(*path, displayObject ? pixelsOf(*displayObject) : kWholeScreen, [this] {
    isSaved = true;
    const Callback<> tell = std::exchange(waiting, nullptr);
    tell();
  });
}

void HostDisplay::waitForFile(Callback<> callback) {
  if (isSaved) return callback();
  waiting = std::move(callback);
}

Ref<Image> HostDisplay::captureBounds(const Bounds& contentBounds) const {
  const Ref<Image> picture = ::captureBounds(contentBounds);
  if (!picture) return nullptr;
  picture->anchorX = picture->anchorY = 0;
  picture->x = contentBounds.xMin;
  picture->y = contentBounds.yMin;
  return picture;
}
