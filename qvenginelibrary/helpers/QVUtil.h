#pragma once

#include <functional>
#include <limits>
#include <optional>
#include <set>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "DisplayObject.h"
#include "Files.h"
#include "Handle.h"
#include "Physics.h"
#include "Sheet.h"
#include "Touches.h"

/// What the utilities need for as long as the program runs. Its load gives the program's chance a new seed, and makes
/// the descriptions of image sheets modules: "assets.General.General-sheet" is assets/General/General-sheet.json.
class Utilities : public Counted {
 public:
  Utilities();

  /// The sheet of a picture file, loaded unless somebody still holds it; nothing when the file is missing.
  Ref<ImageSheet> imageSheet(const std::string& path, const Ref<SheetInfo>& info);
  /// Nothing when nobody holds it.
  Ref<ImageSheet> heldSheet(const std::string& path) const;

 private:
  std::unordered_map<std::string, Weak<ImageSheet>> sheets;
};

inline constexpr Handle<Utilities> QVUtil{"qvenginelibrary.QVUtil"};

// --- errors ---

/// Sends the error that is being caught as the event "unhandledError".
void reportErrorOfSafeCall();

/// Calls a function whose errors go no further: each becomes the event "unhandledError". Answers what the function
/// answers, and nothing after an error; of a function without an answer, whether it came to its end.
template <class F, class... Given>
auto safeCall(F&& function, Given&&... arguments) {
  using Result = std::remove_cvref_t<std::invoke_result_t<F, Given...>>;
  if constexpr (std::is_void_v<Result>) {
    try {
      std::invoke(std::forward<F>(function), std::forward<Given>(arguments)...);
      return true;
    } catch (...) {
      reportErrorOfSafeCall();
      return false;
    }
  } else {
    try {
      return std::optional<Result>(std::invoke(std::forward<F>(function), std::forward<Given>(arguments)...));
    } catch (...) {
      reportErrorOfSafeCall();
      return std::optional<Result>();
    }
  }
}

// --- showing values ---

/// A text in double quotes, anything else as the console shows it: the text "1" and the number 1 differ.
std::string injectiveToString(const Value& value);

struct PrintOptions {
  int maxDepth = std::numeric_limits<int>::max();
  std::set<Key> skipKeys{};          ///< what lies under them is not shown
  std::vector<Record> skipValues{};  ///< nor what is in these
  int indentSize = 4;
  std::optional<std::string> customIndent{};  ///< in the place of so many blanks
  bool printChildren = false;                 ///< of display groups
  bool dontPrintNonChildren = false;          ///< only them
};
/// Prints a value with all that is in it. What occurs again is only named.
void printTable(const Value& value, const PrintOptions& options = {});

// --- names, files, dates ---

/// The full name of a module that another one, `origin`, asks for by its place beside itself: "../" leads one folder
/// up.
std::string relativePath(const std::string& path, const std::string& origin);

bool doesFileExist(const std::string& name, Directory directory);

enum class CopyResult { kNoSource, kTargetExists, kCopied, kFailed };
/// The target is the old file or the whole new one, never a part.
CopyResult copyFile(const std::string& source, Directory sourceDirectory, const std::string& target,
                    Directory targetDirectory, bool overwrite = false);

/// The seconds since 1970 of a date such as "2014-03-01T12:30:00+01:00"; nothing for any other text.
std::optional<double> makeTimeStamp(const std::string& date);

/// 10000 for an empty list.
double minElement(const std::vector<double>& list);

// --- display objects ---

/// Whether a value is a display object that still lives.
bool isDisplayObject(const Value& value);

/// The points of an object's box by which it can be placed.
enum class ReferencePoint {
  kCenter,
  kTopCenter,
  kBottomCenter,
  kCenterLeft,
  kCenterRight,
  kTopLeft,
  kTopRight,
  kBottomLeft,
  kBottomRight
};
/// The point as `anchorX` and `anchorY`.
Point convertReferencePointConstantsToAnchor(ReferencePoint point);

enum class Axis { kX, kY };
struct DistributeParams {
  std::vector<Ref<DisplayObject>> objects{};
  Axis coordinate = Axis::kX;
  double segmentSize = 0;
  double (DisplayObject::*measure)() const = nullptr;        ///< of each; absent is its width or height
  double leftSpaceSizeFactor = 1, rightSpaceSizeFactor = 1;  ///< of the margins, in gaps
};
/// Spreads objects along a segment whose middle is at 0, with equal gaps between them.
void distributeAlongAxis(const DistributeParams& params);

/// Copies of the parts of a body, all with the same filter.
std::vector<BodyPart> setCollisionFilterForShapes(const CollisionFilter& filter, std::vector<BodyPart> parts);

// --- touches ---

/// Whether a finger has moved so far that it means to scroll.
bool isOutOfBoundsForScroll(const TouchEvent& event);
/// Cancels a touch for the object that has it and hands it to another. Gives back the first one's answer.
Value delegateTouchToNewTarget(const TouchEvent& event, DisplayObject& newTarget);
/// A listener for what stands in a scrolling list: it hands a touch that means to scroll to the list, and all others to
/// the given listener.
std::function<Value(TouchEvent&)> newTouchEventListenerForScrollListObjects(DisplayObject& targetForDelegatedTouch,
                                                                            std::function<Value(TouchEvent&)> listener);

/// Makes buttons let go of their touch. Deprecated: buttons have `loseFocus`.
void depressButton(const std::vector<Ref<DisplayObject>>& buttons, TouchPhase phase = TouchPhase::kMoved);
void depressButton(DisplayObject& button, TouchPhase phase = TouchPhase::kMoved);
