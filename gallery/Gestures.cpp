/*
 * Offers two pages that answer to fingers. On the board a touch goes two ways: draw() turns it
 * into drops of ink that shrink and vanish, while QVGestureRecognizer reports gestures to obey(),
 * which moves the creature. The recognizer runs from onStart to onStop. On the other page a swiped
 * card flies off and addCard() puts a fresh one in its place, with the same text and parameters.
 */
#include <algorithm>
#include <cmath>
#include <map>

#include "Application.h"
#include "Pages.h"
#include "QVGestureRecognizer.h"
#include "QVMath.h"
#include "QVSwipe.h"
#include "Sheets.h"

// --- drawing gestures -----------------------------------------------------------------------------------------------

namespace {

constexpr Colour kInk = rgb(255, 214, 64);
constexpr double kCorner = 16, kPen = 4;
constexpr double kHop = 70, kHopTime = 160, kInkTime = 600;

/// Where a swipe leads.
const std::map<Gesture, Point> kWays = {
    {Gesture::kGestureSwipeLeft, {-1, 0}},       {Gesture::kGestureSwipeRight, {1, 0}},
    {Gesture::kGestureSwipeUp, {0, -1}},         {Gesture::kGestureSwipeDown, {0, 1}},
    {Gesture::kGestureSwipeUpperLeft, {-1, -1}}, {Gesture::kGestureSwipeUpperRight, {1, -1}},
    {Gesture::kGestureSwipeBottomLeft, {-1, 1}}, {Gesture::kGestureSwipeBottomRight, {1, 1}}};

/// A board to draw on. The creature in its middle does what it is shown.
class DrawingPage : public LivingGroup {
 public:
  DrawingPage() {
    const auto paper = board->insert(newField(pageTop(), pageBottom()));
    board->insert(newCaption("Swipe in eight directions, or tap. Use two fingers too.", centerX, pageTop() + 28));
    // Comes after the paper and before the creature, so the ink lies between them.
    board->insert(ink);
    board->insert(creature);
    board->addListener("touch", *this, &DrawingPage::draw);
    recognizer = make<QVGestureRecognizer>(
        {.group = paper.get(),
         .parentGroup = board.get(),
         .callback = [this](Gesture gesture, std::size_t count, const GestureTouches&) { obey(gesture, count); }});
  }

 protected:
  void onStart() override { recognizer->start(); }
  void onStop() override { recognizer->stop(true); }

 private:
  void draw(const TouchEvent& event) {
    if (event.phase == TouchPhase::kEnded || event.phase == TouchPhase::kCancelled || !event.id) return;
    const Point place{event.x, event.y};
    // pens keeps a finger's place after it is lifted, so a new touch starts from its own place;
    // otherwise a line would run from the old stroke to the new one.
    const Point last = event.phase == TouchPhase::kBegan ? place : pens[*event.id];
    pens[*event.id] = place;
    // Fills the gap between two events: a move of 10 gives 10 / 4, cut to 2 drops, at 5 and 10.
    // The loop starts at 1, since the old place has its drop already. At least one falls, so a tap
    // leaves a mark.
    const int drops = std::max(1, static_cast<int>(distanceBetweenTwoPoints(last, place) / kPen));
    for (int i = 1; i <= drops; ++i) {
      drip({std::lerp(last.x, place.x, 1.0 * i / drops), std::lerp(last.y, place.y, 1.0 * i / drops)});
    }
  }
  /// The ink dries up.
  void drip(Point place) {
    const auto drop = ink->insert(make<Circle>(place.x, place.y, kPen));
    drop->fill = kInk;
    transitionTo(*drop, {.xScale = 0.01, .yScale = 0.01, .time = kInkTime, .onComplete = [](DisplayObject& dry) {
                           dry.destroy();
                         }});
  }

  void obey(Gesture gesture, std::size_t count) {
    tell(std::string(nameOf(gesture)) + (count > 1 ? ", " + std::to_string(count) + " fingers" : ""));
    const auto way = kWays.find(gesture);
    // A gesture that is not in kWays keeps the creature at home and swells it to 1.5 instead.
    const Point hop = way == kWays.end() ? Point{} : way->second;
    const double size = way == kWays.end() ? 1.5 : 1;
    // Measured from the home place, not from where the creature is now, so quick gestures don't
    // add up and carry it away. A swipe to the upper left leads 70 left and 70 up, about 99 in
    // all.
    transitionTo(*creature,
                 {.x = centerX + hop.x * kHop,
                  .y = middle + hop.y * kHop,
                  .xScale = size,
                  .yScale = size,
                  .time = kHopTime,
                  .onComplete = [this] { goHome(); }},
                 "hop");
  }
  void goHome() {
    transitionTo(*creature, {.x = centerX, .y = middle, .xScale = 1, .yScale = 1, .time = kHopTime}, "hop");
  }

  // Must stay above creature, which reads it while the members are initialised in this order.
  const double middle = (pageTop() + pageBottom()) / 2;
  const Ref<Group> board = insert(make<Group>()), ink = make<Group>();
  const Ref<Image> creature =
      QVStyle->newImage({.name = "green_00", .imageSheet = kBlocksSheet, .x = centerX, .y = middle});
  std::map<TouchId, Point> pens;  // where each finger was last
  Ref<QVGestureRecognizer> recognizer;
};

}  // namespace

Ref<LivingGroup> drawingPage() { return make<DrawingPage>(); }

// --- cards to swipe away --------------------------------------------------------------------------------------------

namespace {

constexpr double kCardWidth = 200, kCardHeight = 150, kFlight = 420, kFlightTime = 250;
constexpr Colour kCard = rgb(255, 236, 190);
constexpr const char* kFaces[] = {"blue_00", "red_00", "purple_00", "orange_00", "aqua_00"};

class SwipingPage : public LivingGroup {
 public:
  SwipingPage() {
    addCard(pageTop() + 100, "Throw me", {});
    addCard(pageBottom() - 95, "Pull me further", {.speedSensitivity = 1e9, .xLimit = 60, .yLimit = 60});
  }

 private:
  void addCard(double y, const std::string& text, const SwipeParams& params) {
    const auto card = insert(make<Group>());
    card->x = centerX;
    card->y = y;
    card->insert(make<Rect>(0, 0, kCardWidth, kCardHeight, kCorner))->fill = kCard;
    // Both places draw from one counter: the page opens with blue_00 and red_00, the next new card
    // gets purple_00, and after five the faces start again.
    card->insert(QVStyle->newImage({.name = kFaces[next++ % std::size(kFaces)], .imageSheet = kBlocksSheet, .y = -12}));
    card->insert(QVStyle->newText("BoxTextTitle", {.label = text, .y = 45}));
    transitionFrom(*card, {.xScale = 0.5, .yScale = 0.5, .alpha = 0, .time = kFlightTime});
    QVSwipe->addSwipeEventListener(*card, params);
    // Copies y, text and params, as the references addCard() was given may be gone when the swipe
    // comes.
    card->addListener("swipe", *this, [this, y, text, params](const SwipeEvent& event) {
      tell(std::string("swipe ") + nameOf(event.direction));
      // Done first, so that a card in flight can't be swiped again and bring in a second
      // successor.
      QVSwipe->removeSwipeEventListener(*event.target);
      throwAway(*event.target, event.direction);
      addCard(y, text, params);
    });
  }

  void throwAway(DisplayObject& card, SwipeDirection direction) {
    // A card moves along one axis: thrown up, it goes to y - 420 and keeps its x.
    const bool isAcross = direction == SwipeDirection::kLeft || direction == SwipeDirection::kRight;
    const double way = direction == SwipeDirection::kLeft || direction == SwipeDirection::kUp ? -kFlight : kFlight;
    transitionTo(card, {.x = card.x + (isAcross ? way : 0),
                        .y = card.y + (isAcross ? 0 : way),
                        .alpha = 0,
                        .time = kFlightTime,
                        .onComplete = [](DisplayObject& gone) { gone.destroy(); }});
  }

  std::size_t next = 0;
};

}  // namespace

Ref<LivingGroup> swipingPage() { return make<SwipingPage>(); }
