#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "EnumNames.h"
#include "Events.h"
#include "Geometry.h"

class DisplayObject;

/// The number of a finger. The mouse is 1.
using TouchId = std::int64_t;

/// What a finger does. `kNone` is for events that tell of something else.
enum class TouchPhase { kNone, kBegan, kMoved, kEnded, kCancelled };
inline constexpr const char* kTouchPhaseNames[] = {"none", "began", "moved", "ended", "cancelled"};
constexpr Names<TouchPhase> namesOf(TouchPhase) { return kTouchPhaseNames; }

/// A finger on the screen. `target` is the object whose listener runs. Places are in content units.
struct TouchEvent : Event {
  TouchEvent() : Event("touch") {}
  TouchEvent(TouchPhase now, Point at, std::optional<TouchId> finger = {})
      : Event("touch"), phase(now), id(finger), x(at.x), y(at.y), xStart(at.x), yStart(at.y) {}

  TouchPhase phase = TouchPhase::kNone;
  std::optional<TouchId> id;
  double x = 0, y = 0;
  double xStart = 0, yStart = 0;
  double time = 0;  ///< when it happened, on the program's clock
  DisplayObject* target = nullptr;
};

/// Sent after a touch that ends on the object where it began.
struct TapEvent : Event {
  explicit TapEvent(Point at) : Event("tap"), x(at.x), y(at.y) {}
  double x, y;
  DisplayObject* target = nullptr;
};

/// Brings touches to the display objects.
///
/// Every event looks anew for the topmost object under the finger; its "touch" listeners are asked first, then those of
/// its groups upwards, then what lies beneath, until one answers true. A group is asked once per event. What nobody
/// took goes to the application's listeners.
/// An object that holds the focus of a finger gets all further events of that finger wherever it goes, then, unless it
/// answers true, its groups do, and nothing beneath. A focus ends with the touch and with its holder; one that is taken
/// off the stage meanwhile hears `kCancelled`.
///
///     #include "Application.h"
///
///     /// A board that follows a finger from where it comes down, also beyond its edge.
///     Board::Board() {
///       addListener("touch", [this](const TouchEvent& event) {
///         if (event.phase == TouchPhase::kBegan) app().touches.setFocus(*this, event.id);
///         if (event.phase == TouchPhase::kCancelled) return forget();
///         reach(contentToLocal({event.x, event.y}));
///         if (event.phase == TouchPhase::kEnded) finish();
///       });
///     }
class Touches {
 public:
  Touches();
  ~Touches();

  /// Takes what the system reports, in content units. Alerts and the like get it first. `time` is when it happened, on
  /// the program's clock; absent is now.
  void feed(TouchPhase phase, Point place, TouchId finger = 1, std::optional<double> time = {});
  /// Takes every finger away, as the system does when something else covers the program. The objects under them hear
  /// `kCancelled` at a place far off the screen.
  void cancelAll();
  /// Takes away only those that something in the group follows.
  void cancelIn(const DisplayObject& group);

  /// While a listener hears of a finger's end, it is gone already; an earlier listener may also have taken it away.
  bool isDown(TouchId finger) const { return fingers.contains(finger); }

  /// Without a finger, all events of all fingers go to the object, before any other focus, until it is released.
  void setFocus(DisplayObject& holder, std::optional<TouchId> finger = {});
  /// Without a finger, every focus ends.
  void releaseFocus(std::optional<TouchId> finger = {});
  /// Lets go of every focus that the object holds.
  void releaseFocusOf(const DisplayObject& holder);

  /// Whether fingers beside the first are reported.
  bool isMultitouch = false;
  /// While true, only what lies above the layer of scene views can be touched.
  bool areScenesLocked = false;

  /// The objects under a place that touches find, the topmost first. An object's groups are not in the list.
  std::vector<DisplayObject*> objectsAt(Point place) const;
  /// Whether a finger at that place is on the object, or on something in it, whatever lies above.
  bool isOn(const DisplayObject& object, Point place) const;

 private:
  using Objects = std::vector<Ref<DisplayObject>>;
  using WeakObjects = std::vector<Weak<DisplayObject>>;
  struct Finger {
    Point start, last;
    bool isTaken;  ///< by an alert or the like: the program does not see it
    WeakObjects startedOn;
  };

  void cancel(TouchId id);
  void sendTouch(TouchEvent& event, Point place);
  void sendTap(Point place, const WeakObjects& startedOn);
  template <class E>
  bool deliver(E& event, const Objects& objects, bool isAboveLocks);
  WeakObjects weakObjectsAt(Point place) const;
  /// Who gets the events of a finger wherever it is; nobody when it has no focus.
  Ref<DisplayObject> holderOf(TouchId id) const;
  void endLostFocus(const TouchEvent& event);

  std::map<TouchId, Finger> fingers;
  std::map<TouchId, Weak<DisplayObject>> focuses;
  Weak<DisplayObject> focusOfAll;
};

/// Hands a made-up touch straight to one object's own listeners, and gives back their answer.
Value dispatchTouch(DisplayObject& target, TouchEvent& event);
