#include "QVDebug.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "Clock.h"
#include "Format.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVScreenDimensions.h"
#include "QVTable.h"
#include "QVText.h"
#include "Shapes.h"
#include "Textures.h"
#include "Touches.h"

namespace {

constexpr double kGap = 5, kRightMargin = 3;
constexpr double kLongestTapPause = 1000;
constexpr int kTapsToToggle = 3;

/// The memory that the program has asked for, in KiB; 0 where the system does not tell.
double memoryInUse() {
#ifdef __GLIBC__
  return static_cast<double>(mallinfo2().uordblks) / 1024;
#else
  return 0;
#endif
}

/// In whole frames per second. A frame that took no time counts as one at full rate.
int frameRate(double frameTime) {
  constexpr double kRounding = 1e-6;  // the clock's sums fall a trace short of whole rates
  return static_cast<int>(frameTime > 0 ? 1000 / frameTime + kRounding : app().settings.fps);
}

/// Green at full rate, yellow at half of it, red at none.
Colour rateColour(double frameTime) {
  constexpr double kSaturation = 0.9, kValue = 0.9;
  const double sixths = 6 * frameRate(frameTime) / app().settings.fps / 3;
  const auto part = [&](double offset) {
    const double place = std::fmod(offset + sixths, 6);
    return kValue * (1 - kSaturation * std::clamp(std::min(place, 4 - place), 0.0, 1.0));
  };
  return {part(5), part(3), part(1)};
}

}  // namespace

/// Its parts stand side by side, those that are visible.
class DebugOverlay::DisplayLine final : public Group {
 public:
  DisplayLine(double fontSize, bool isTextual) : size(fontSize) {
    x = screenLeft;
    y = screenTop;
    isHitTestable = true;
    background = insert(make<Rect>(0, 0, 0, size * 1.5));
    background->anchorX = background->anchorY = 0;
    background->fill = {0, 0.75};
    newText(*this, QVBuildSettingsInfo->buildName.value_or("Simulator"));
    textureMemory = newText(*this, "T: 150.50 MiB");
    programMemory = newText(*this, "L: 0 KiB");
    const auto rate = insert(make<Group>());
    framerateText = newText(*rate, "fps");
    framerateText->isVisible = isTextual;
    squares = rate->insert(make<Group>());
    squares->isVisible = !isTextual;
    for (const double place : {0.5, 1.5, 2.5}) {
      squares->insert(make<Rect>((size + 2) * place, background->height() / 2, size, size));
    }
    addListener("touch", *this, &DisplayLine::onTouch);
    reposition();
  }

  void showFrameTimes(double current, double longest, double mean, const DebugDisplayParams& config) {
    if (*config.textualDisplay) {
      const bool asRate = *config.showFrameTimeAsFPS;
      const auto shown = [&](double time) { return asRate ? frameRate(time) : static_cast<int>(time); };
      framerateText->setText(
          formatText("%.02d/%.02d/%.02d %s", shown(current), shown(longest), shown(mean), asRate ? "fps" : "ms"));
      reposition();
    } else {
      std::size_t square = 0;
      for (const double time : {mean, longest, current}) {
        static_cast<Rect*>(squares->child(++square))->fill = rateColour(time);
      }
    }
  }

  void showTextureMemory(double bytes) {
    const double megabytes = std::ceil(bytes / 1e6 * 100) / 100;
    if (std::exchange(shownTextureMemory, megabytes) == megabytes) return;
    textureMemory->setText(formatText("T: %.02f MiB", megabytes));
    reposition();
  }

  void showProgramMemory(double kilobytes) {
    programMemory->setText(formatText("L: %.02f KiB", kilobytes));
    reposition();
  }

  void forgetOldTaps() {
    if (app().clock.now() - lastTouchTime > kLongestTapPause) touches = 0;
  }

 private:
  Ref<Text> newText(Group& into, const std::string& text) const {
    const Ref<Text> shown = into.insert(QVText->newText({.text = text, .fontSize = size}));
    shown->anchorX = shown->anchorY = 0;
    return shown;
  }

  void reposition() {
    double place = 0;
    for (std::size_t i = 2; i <= numChildren(); ++i) {
      child(i)->x = place;
      place += shownWidth(*child(i)) + kGap;
    }
    background->setWidth(place - kGap + kRightMargin);
  }

  double shownWidth(const DisplayObject& part) const {
    if (&part != framerateText->parent()) return part.width();
    return framerateText->isVisible ? framerateText->width() : squares->width();
  }

  /// The touch goes on to what lies beneath.
  void onTouch(const TouchEvent& event) {
    if (event.phase != TouchPhase::kBegan) return;
    lastTouchTime = app().clock.now();
    if (++touches < kTapsToToggle) return;
    isVisible = !isVisible;
    touches = 0;
  }

  const double size;
  Ref<Rect> background;
  Ref<Text> textureMemory, programMemory, framerateText;
  Ref<Group> squares;
  double shownTextureMemory = -1;
  int touches = 0;
  double lastTouchTime = 0;
};

DebugOverlay::DebugOverlay()
    : displayConfig{.showMemoryUsage = true,
                    .showFrameTimeAsFPS = true,
                    .maxSavedTimes = static_cast<int>(app().settings.fps),
                    .updateInterval = 10,
                    .fontSize = 8,
                    .textualDisplay = !platform->winphone},
      keysMapping{.wireframe = platform->android ? "volumeUp" : "v",
                  .physicsHybrid = platform->android ? "volumeDown" : "n"},
      previousClock(app().clock.now()) {}

void DebugOverlay::setDisplayConfig(const DebugDisplayParams& params) {
  merge(displayConfig.showMemoryUsage, params.showMemoryUsage);
  merge(displayConfig.showFrameTimeAsFPS, params.showFrameTimeAsFPS);
  merge(displayConfig.maxSavedTimes, params.maxSavedTimes);
  merge(displayConfig.updateInterval, params.updateInterval);
  merge(displayConfig.fontSize, params.fontSize);
  merge(displayConfig.textualDisplay, params.textualDisplay);
}

void DebugOverlay::setKeyMapping(const DebugKeysParams& params) {
  merge(keysMapping.wireframe, params.wireframe);
  merge(keysMapping.physicsHybrid, params.physicsHybrid);
}

void DebugOverlay::showFPS(const DebugDisplayParams& params) {
  setDisplayConfig(params);
  setEnabled(true);
}

void DebugOverlay::addDebugToggles(const DebugKeysParams& params) {
  setKeyMapping(params);
  setEnabled(true);
}

void DebugOverlay::setEnabled(bool shallBeEnabled) {
  if (!configQV->debug) return;
  if (!currentDisplayLine) {
    currentDisplayLine = app().stage.insert(make<DisplayLine>(*displayConfig.fontSize, *displayConfig.textualDisplay));
  }
  if (shallBeEnabled) {
    app().events.addListener("frame", *this, &DebugOverlay::onFrame);
    app().events.addListener("key", *this, &DebugOverlay::onKey);
  } else {
    app().events.removeListener("frame", *this, &DebugOverlay::onFrame);
    app().events.removeListener("key", *this, &DebugOverlay::onKey);
  }
  enabled = shallBeEnabled;
  currentDisplayLine->isVisible = enabled;
}

void DebugOverlay::onFrame() {
  const double now = app().clock.now();
  const double frameTime = now - std::exchange(previousClock, now);
  const auto most = static_cast<std::size_t>(std::max(*displayConfig.maxSavedTimes, 1));
  if (nextFrameTime >= most) nextFrameTime = 0;
  if (frameTimes.size() > most) frameTimes.resize(most);
  if (nextFrameTime == frameTimes.size()) frameTimes.push_back(0);
  frameTimes[nextFrameTime++] = frameTime;

  if (frames++ % std::max(*displayConfig.updateInterval, 1) == 0) refresh(frameTime);
  currentDisplayLine->forgetOldTaps();
}

void DebugOverlay::refresh(double frameTime) {
  currentDisplayLine->toFront();
  if (!currentDisplayLine->isVisible) return;
  const double sum = std::accumulate(frameTimes.begin(), frameTimes.end(), 0.0);
  currentDisplayLine->showFrameTimes(frameTime, *std::ranges::max_element(frameTimes),
                                     sum / static_cast<double>(frameTimes.size()), displayConfig);
  currentDisplayLine->showTextureMemory(static_cast<double>(app().textures.bytesInUse()));
  if (*displayConfig.showMemoryUsage) currentDisplayLine->showProgramMemory(memoryInUse());
}

bool DebugOverlay::onKey(const KeyEvent& event) {
  if (event.phase != "up") return false;
  DrawMode mode;
  if (event.keyName == keysMapping.wireframe) {
    mode = DrawMode::kWireframe;
  } else if (event.keyName == keysMapping.physicsHybrid) {
    mode = DrawMode::kHybrid;
  } else {
    return false;
  }
  DrawMode& current = app().stage.drawMode;
  current = current == mode ? DrawMode::kDefault : mode;
  return true;
}
