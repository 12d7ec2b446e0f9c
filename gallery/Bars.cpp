/*
 * Builds the gallery pages for the life, loading, power and level bars and for the level
 * indicator. Each page function makes a group, inserts captions and widgets, and adds buttons
 * whose functions act on those widgets; the group is returned to the caller. Helper functions give
 * the parameters for a kind of bar, and variants start from a common set and change only what sets
 * them apart. The buttons hold plain pointers, so they must not be used after the widgets are
 * gone.
 */
#include <array>
#include <cmath>
#include <string>

#include "Application.h"
#include "LevelBar.h"
#include "Pages.h"
#include "QVAudioConfig.h"
#include "QVLevelIndicator.h"
#include "QVLifeBar.h"
#include "QVLoadingBar.h"
#include "QVPowerBar.h"

namespace {

constexpr char kBars[] = "gallery/Bars-sheet.png";
constexpr char kMask[] = "assets/General/mask_life_bar.png";
// The offsets of fills that grow from the left are worked out from this, so it has to match the
// width of the track picture.
constexpr double kTrackWidth = 200;

ImageParams picture(const char* name) { return {.name = name, .imageSheet = kBars}; }

/// The upper row of buttons sets values, the lower one is the same for all bars.
template <class... Bars>
void insertControls(LivingGroup& page, const std::vector<GalleryButton>& values, const Ref<Bars>&... bars) {
  insertButtons(page, 2, values);
  // Each function captures one plain pointer per bar, and the fold calls the bars in the order
  // they were passed. A type given here needs `pause`, `resume` and `stop`, whatever class it
  // comes from.
  insertButtons(page, 1,
                {{"Pause", [... bar = bars.get()] { (bar->pause(), ...); }},
                 {"Resume", [... bar = bars.get()] { (bar->resume(), ...); }},
                 {"Stop", [... bar = bars.get()] { (bar->stop(), ...); }}});
}

}  // namespace

// --- life bars ------------------------------------------------------------------------------------------------------

namespace {

// Three segments of 100 make up the whole life. `segments` lists three fill pictures to go with
// it, so these numbers and that list change together.
constexpr double kSegment = 100, kWholeLife = 300;
constexpr Point kInsideTrack{0.97, 0.72};  // a scale

// The common ground of the life bars on the page: full at the start, with a single bar standing
// for the whole life. The functions below overwrite what their animation needs otherwise.
QVLifeBar::Params lifeBar(double y, LifeBarAnimation animation) {
  return {.x = centerX,
          .y = y,
          .backgroundImage = picture("bar_track"),
          .fillImages = {picture("bar_green")},
          .initialValue = kWholeLife,
          .barValue = kWholeLife,
          .speed = 0.3,
          .animation = animation,
          .transition = Easing::kOutQuad};
}

QVLifeBar::Params segments(double y) {
  QVLifeBar::Params params = lifeBar(y, LifeBarAnimation::kLifeBarAnimationMove);
  params.fillImages = {picture("bar_red"), picture("bar_gold"), picture("bar_green")};
  // One bar now stands for 100 instead of 300, so the total has to be given separately.
  params.barValue = kSegment;
  params.totalValue = kWholeLife;
  params.labelStyle = TextStyle{.font = "gamefont",
                                .size = 13,
                                .shadowStyle = TextStyle{.font = "gamefont", .size = 13, .color = Colour(0)},
                                .shadowOffset = {{1, 1}, {-1, 0}}};
  return params;
}

QVLifeBar::Params moved(double y) {
  QVLifeBar::Params params = lifeBar(y, LifeBarAnimation::kLifeBarAnimationMoveMask);
  params.fillScale = kInsideTrack;
  return params;
}

QVLifeBar::Params scaled(double y, LifeBarAnimation animation) {
  QVLifeBar::Params params = lifeBar(y, animation);
  // A whole bar thus takes 500 ms. The 0.3 from `lifeBar`, read in this unit, would be over in
  // about 3 ms.
  params.speed = 0.002;  // whole bars a millisecond
  return params;
}

QVLifeBar::Params grownFromLeft(double y) {
  QVLifeBar::Params params = scaled(y, LifeBarAnimation::kLifeBarAnimationScaleFill);
  params.mask = "";
  // Comes to -0.97 * 200 / 2 = -97, the left edge of a fill 194 wide that is centred on the track.
  // Together with the reference point at the left, the fill grows to the right from there.
  params.fillOffset = {-kInsideTrack.x * kTrackWidth / 2, -0.5};
  params.fillScale = kInsideTrack;
  params.fillReferencePoint = ReferencePoint::kCenterLeft;
  return params;
}

QVLifeBar::Params dial(double y) {
  QVLifeBar::Params params = lifeBar(y, LifeBarAnimation::kLifeBarAnimationRotate);
  params.backgroundImage = picture("dial");
  params.fillImages = {picture("dial_hand")};
  params.mask = "";
  params.fillAnchorY = 0.85;
  params.speed = 0.2;
  // The hand has 180 degrees for 300 units of life, 0.6 of a degree for each.
  params.initialAngle = -90;
  params.finalAngle = 90;
  return params;
}

}  // namespace

// Captions stand 22 above the middle of their bar, and the bars follow each other at steps of 52.
// The dial is taller and therefore sits 46 below its caption.
Ref<LivingGroup> lifeBarPage() {
  auto page = make<LivingGroup>();
  page->insert(newCaption("three segments, and a label", centerX, 62));
  const Ref<LabeledLifeBar> labeled = page->insert(make<LabeledLifeBar>(segments(84)));
  page->insert(newCaption("the mask moves", centerX, 114));
  const Ref<QVLifeBar> masked = page->insert(make<QVLifeBar>(moved(136)));
  page->insert(newCaption("the fill grows", centerX, 166));
  const Ref<QVLifeBar> growing = page->insert(make<QVLifeBar>(grownFromLeft(188)));
  page->insert(newCaption("the mask grows", centerX, 218));
  const Ref<QVLifeBar> opening =
      page->insert(make<QVLifeBar>(scaled(240, LifeBarAnimation::kLifeBarAnimationScaleMask)));
  page->insert(newCaption("the fill turns", centerX, 270));
  const Ref<QVLifeBar> turning = page->insert(make<QVLifeBar>(dial(316)));

  // Called with a value, this returns the function for one button. The segmented bar is kept apart
  // from the other four because it alone gets a completion function, so one press gives one
  // message instead of five.
  const auto set = [=, labeled = labeled.get(),
                    others = std::array{masked.get(), growing.get(), opening.get(), turning.get()}](double value) {
    return [=] {
      for (QVLifeBar* bar : others) bar->setValue(value, true);
      labeled->setValue(value, true, [value] { tell("The segments show " + std::to_string(std::lround(value))); });
    };
  };
  // The values cover both ends, a part of one segment, and 130, which is one whole segment and 30
  // of the next.
  insertControls(*page, {{"0", set(0)}, {"50", set(50)}, {"130", set(130)}, {"300", set(300)}}, labeled, masked,
                 growing, opening, turning);
  return page;
}

// --- loading bars ---------------------------------------------------------------------------------------------------

namespace {

// The white fill is four times as fast as the blue one, 0.6 against 0.15, so it runs ahead
// whenever the value changes.
QVLoadingBar::Params loadingBar(double y) {
  return {.x = centerX,
          .y = y,
          .backgroundImage = picture("bar_track"),
          .fillImages = {{.image = picture("bar_white"), .speed = 0.6}, {.image = picture("bar_blue"), .speed = 0.15}},
          .initialValue = 20,
          .mask = kMask};
}

}  // namespace

Ref<LivingGroup> loadingBarPage() {
  auto page = make<LivingGroup>();
  page->insert(newCaption("two fills, each at its own speed", centerX, 90));
  const Ref<QVLoadingBar> racing = page->insert(make<QVLoadingBar>(loadingBar(114)));

  page->insert(newCaption("the fill grows", centerX, 170));
  QVLoadingBar::Params params = loadingBar(194);
  params.animation = LoadingBarAnimation::kLoadingBarAnimationScale;
  // Half the track to the left, -100, which is where a fill with its reference point at the left
  // has to begin.
  params.fillOffsetX = -kTrackWidth / 2;
  params.fillReferencePoint = ReferencePoint::kCenterLeft;
  const Ref<QVLoadingBar> growing = page->insert(make<QVLoadingBar>(params));

  page->insert(newCaption("from the right, the other way round", centerX, 250));
  // Starts again from the common set; otherwise the animation, offset and reference point of the
  // bar above would carry over into this one.
  params = loadingBar(274);
  params.fillImages = {{.image = picture("bar_gold"), .speed = 0.3}};
  params.orientation = {-1, 0};
  // The range runs downwards: 100 is the beginning and 0 the end, so a value of 70 lies 30 % of
  // the way along, and the initial 20 lies 80 % along.
  params.minValue = 100;
  params.maxValue = 0;
  const Ref<QVLoadingBar> falling = page->insert(make<QVLoadingBar>(params));

  const auto set = [bars = std::array{racing.get(), growing.get(), falling.get()}](double value) {
    return [bars, value] {
      for (QVLoadingBar* bar : bars) {
        bar->stop();
        bar->setValue(value, true, [bar, bars, value] {
          // The three bars get the same function, but only the first one speaks, so a press is
          // reported once. The array is captured for this comparison.
          if (bar == bars.front()) tell("Loaded " + std::to_string(std::lround(value)) + " %");
        });
      }
    };
  };
  insertControls(*page, {{"0", set(0)}, {"20", set(20)}, {"70", set(70)}, {"100", set(100)}}, racing, growing, falling);
  return page;
}

// --- power bar ------------------------------------------------------------------------------------------------------

Ref<LivingGroup> powerBarPage() {
  auto page = make<LivingGroup>();
  const Ref<QVPowerBar> bar = page->insert(make<QVPowerBar>({.backgroundImage = picture("power_scale"),
                                                             .markerImage = picture("power_arrow"),
                                                             .markerInsetLeft = 24,
                                                             .markerInsetTop = -16,
                                                             .markerInsetRight = -24,
                                                             .markerInsetBottom = -16,
                                                             .orientation = {0, -1}}));
  // The position is set after the creation, as the parameters above carry none.
  bar->x = centerX;
  bar->y = 200;
  app().events.addListener("powerBar", *bar, [](const PowerBarEvent& event) {
    tell(nameOf(event.phase) + std::string(" at ") + std::to_string(std::lround(event.value)));
  });
  // Wraps an action for a button so that a run in progress is ended before the next begins.
  // `start` is generic because each lambda passed in has its own type.
  const auto begin = [bar = bar.get()](auto start) {
    return [bar, start] {
      // The qualified name calls the base class's `stop` directly and passes by an override. The
      // Stop button in the lower row calls `stop` in the ordinary way.
      bar->Bar::stop();  // without a word
      start(*bar);
    };
  };
  insertControls(*page,
                 {{"Start", begin([](QVPowerBar& power) { power.start(); })},
                  {"To 70", begin([](QVPowerBar& power) { power.startWithValue(70, 3); })},
                  {"Reset", begin([](QVPowerBar& power) { power.reset(); })}},
                 bar);
  return page;
}

// --- level bar ------------------------------------------------------------------------------------------------------

Ref<LivingGroup> levelBarPage() {
  auto page = make<LivingGroup>();
  const LevelBarStyle style{
      .text = "GameGoalText", .background = picture("bar_track"), .fill = picture("bar_gold"), .mask = kMask};
  const Ref<LevelBar> bar = page->insert(QVStyle->newLevelBar(
      style, {.initialPercent = 20, .x = centerX + 36, .y = 160, .yOffset = 0, .minX = -kTrackWidth}));
  const auto fill = [bar = bar.get()](double percent) {
    return [bar, percent] {
      bar->setPercentComplete(percent, [percent] { tell(std::to_string(std::lround(percent)) + " % are done"); });
    };
  };
  // The lambda is mutable and carries its own counter, so the level lives in the button's function
  // and starts at 1 for each new page. The first press goes to level 2. It counts presses and does
  // not look at how full the bar is.
  const auto rise = [bar = bar.get(), level = 1]() mutable {
    // The initialisers run from left to right, so the counter has risen before the callback copies
    // it, and the message names the new level.
    bar->levelUp({.level = ++level, .sound = &kSFXReachGoal, .barSound = &kSFXExtraMovesTally, .callback = [level] {
                    tell("This is level " + std::to_string(level));
                  }});
  };
  insertControls(*page, {{"20", fill(20)}, {"60", fill(60)}, {"90", fill(90)}, {"Up", rise}}, bar);
  return page;
}

// --- level indicator ------------------------------------------------------------------------------------------------

Ref<LivingGroup> levelIndicatorPage() {
  constexpr double kWidth = 220;
  constexpr int kStars = 5;
  auto page = make<LivingGroup>();
  const QVLevelIndicator::Level star{
      .emptyImage = {.name = "star_off", .imageSheet = "assets/General/General-sheet.png"},
      .fullImage = {.name = "star_on", .imageSheet = "assets/General/General-sheet.png"}};
  // Five copies of the same star, three of them lit at first. The buttons below go up to 5, so
  // they have to follow when `kStars` changes.
  const Ref<QVLevelIndicator> indicator = page->insert(
      make<QVLevelIndicator>({.levels = std::vector(kStars, star), .offset = {.width = kWidth}, .initialLevel = 3}));
  // Half the width, 110, to the left of the centre, so that a row which begins at x stands in the
  // middle.
  indicator->x = centerX - kWidth / 2;
  indicator->y = 200;
  const auto set = [indicator = indicator.get()](int level) { return [=] { indicator->setLevel(level); }; };
  insertButtons(*page, 1, {{"0", set(0)}, {"1", set(1)}, {"3", set(3)}, {"5", set(5)}});
  return page;
}
