#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Group.h"
#include "Handle.h"
#include "Keys.h"

/// How the overlay shows its numbers. What is absent stays as it is.
struct DebugDisplayParams {
  std::optional<bool> showMemoryUsage{};     ///< of the program; measuring it takes time
  std::optional<bool> showFrameTimeAsFPS{};  ///< or in milliseconds
  std::optional<int> maxSavedTimes{};        ///< frames that the longest and the mean are taken from
  std::optional<int> updateInterval{};       ///< frames between two looks
  std::optional<double> fontSize{};          ///< read when the line is first shown, like the next one
  std::optional<bool> textualDisplay{};      ///< or three squares: mean, longest and current frame, green at full rate
};

/// The keys that switch the stage to outlines and to physics bodies, and back.
struct DebugKeysParams {
  std::optional<std::string> wireframe{}, physicsHybrid{};
};

/// A line in the corner of the screen for developers: build, memory and frame rate (current, lowest, mean). Three quick
/// taps hide and show it. Nothing of it works unless the library's debug switch is on.
class DebugOverlay : public Counted {
 public:
  DebugOverlay();

  void setDisplayConfig(const DebugDisplayParams& params);
  void setKeyMapping(const DebugKeysParams& params);
  void setEnabled(bool enabled);
  /// Changes the settings and enables the whole overlay, keys included.
  void showFPS(const DebugDisplayParams& params = {});
  void addDebugToggles(const DebugKeysParams& params = {});
  bool isEnabled() const { return enabled; }

 private:
  class DisplayLine;
  void onFrame();
  void refresh(double frameTime);
  bool onKey(const KeyEvent& event);

  DebugDisplayParams displayConfig;  // complete
  DebugKeysParams keysMapping;       // complete
  Ref<DisplayLine> currentDisplayLine;
  bool enabled = false;
  std::vector<double> frameTimes;  // a ring
  std::size_t nextFrameTime = 0;
  int frames = 0;
  double previousClock;
};

inline constexpr Handle<DebugOverlay> QVDebug{"qvenginelibrary.QVDebug"};
