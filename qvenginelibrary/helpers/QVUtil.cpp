#include "QVUtil.h"

#include <algorithm>
#include <cmath>
#include <regex>

#include "Calendar.h"
#include "Console.h"
#include "Group.h"
#include "Json.h"
#include "QVMath.h"
#include "QVNonStandardTableUtil.h"
#include "QVScreenDimensions.h"

namespace {

constexpr Point kAnchorForReferencePoint[] = {{0.5, 0.5}, {0.5, 0}, {0.5, 1}, {0, 0.5}, {1, 0.5},
                                              {0, 0},     {1, 0},   {0, 1},   {1, 1}};
constexpr double kScrollDistance = 8;
constexpr std::size_t kLinesInOneCall = 7000;

/// The description of a sheet that is named like a module.
Value findSheetInfo(const std::string& module) {
  std::string path = module;
  std::ranges::replace(path, '.', '/');
  const auto text = app().files.read(path + ".json", Directory::kResource);
  const auto document = text ? decodeJson(*text) : std::nullopt;
  return document ? Value(SheetInfo::fromDocument(*document)) : Value();
}

}  // namespace

Utilities::Utilities() {
  setRandomSeed();
  app().modules.addFinder(findSheetInfo);
}

Ref<ImageSheet> Utilities::imageSheet(const std::string& path, const Ref<SheetInfo>& info) {
  Weak<ImageSheet>& known = sheets[path];
  Ref<ImageSheet> sheet = known.lock();
  if (!sheet) known = sheet = ImageSheet::load(path, info);
  return sheet;
}

Ref<ImageSheet> Utilities::heldSheet(const std::string& path) const {
  const auto known = sheets.find(path);
  return known == sheets.end() ? nullptr : known->second.lock();
}

void reportErrorOfSafeCall() {
  const auto [message, trace] = caughtError();
  UnhandledErrorEvent event(message, message + "\n" + trace);
  event.safeCall = true;
  app().events.dispatch(event);
}

// --- showing values ------------------------------------------------------------------------------------------------

std::string injectiveToString(const Value& value) {
  return value.isText() ? "\"" + value.toText() + "\"" : value.toText();
}

namespace {

std::string keyText(const Key& key) { return key.isNumber() ? key.toText() : injectiveToString(key.text()); }

/// A dump in the making. Long ones are printed in several calls.
class Dump {
 public:
  explicit Dump(const PrintOptions& given)
      : options(given),
        unit(given.customIndent.value_or(std::string(static_cast<std::size_t>(std::max(given.indentSize, 0)), ' '))) {}

  void print(const Value& value) {
    if (isTable(value)) {
      add(unit + value.toText() + " {\n");
      addEntries(value, unit + unit, 1);
      add(unit + "}");
    } else {
      add(unit + value.toText());
    }
    flush();
  }

 private:
  bool isTable(const Value& value) const {
    return value.isRecord() || value.peek<NonStandardTable>() || (options.printChildren && value.peek<Group>());
  }

  void addEntries(const Value& table, const std::string& indent, int depth) {
    if (depth > options.maxDepth) return add(indent + "(max depth limit reached)\n");
    const std::string identity = table.toText();
    if (!printed.insert(identity).second) return add(indent + "*" + identity + "\n");
    if (!options.dontPrintNonChildren) {
      for (const auto& [key, value] : generalPairs(table)) addEntry(key, value, indent, depth);
    }
    const Group* group = options.printChildren ? table.peek<Group>() : nullptr;
    for (std::size_t i = 1; group && i <= group->numChildren(); ++i) {
      addEntry(i, Ref<DisplayObject>(group->child(i)), indent, depth);
    }
  }

  void addEntry(const Key& key, const Value& value, const std::string& indent, int depth) {
    const std::string start = indent + "[" + keyText(key) + "] = ";
    if (options.skipKeys.contains(key)) return add(start + "(skipped),\n");
    const std::string shown = injectiveToString(value);
    if (!isTable(value)) return add(start + shown + ",\n");
    const auto record = value.as<Record>();
    if (record && std::ranges::count(options.skipValues, *record) > 0) {
      return add(start + shown + " { (skipped) },\n");
    }
    add(start + shown + " {\n");
    addEntries(value, indent + unit, depth + 1);
    add(indent + "},\n");
  }

  void add(const std::string& line) {
    if (linesHeld == kLinesInOneCall) flush();
    held += line;
    ++linesHeld;
  }

  void flush() {
    app().console.print((isContinued ? "printTable call (cont.) :\n" : "printTable call :\n") + held);
    held.clear();
    linesHeld = 0;
    isContinued = true;
  }

  const PrintOptions& options;
  const std::string unit;
  std::set<std::string> printed;
  std::string held;
  std::size_t linesHeld = 0;
  bool isContinued = false;
};

}  // namespace

void printTable(const Value& value, const PrintOptions& options) { Dump(options).print(value); }

// --- names, files, dates -------------------------------------------------------------------------------------------

std::string relativePath(const std::string& path, const std::string& origin) {
  constexpr std::string_view kUp = "../";
  std::string folder = origin;
  const auto leaveFolder = [&folder] {
    if (!folder.empty() && folder.back() == '.') folder.pop_back();
    folder.resize(folder.rfind('.') + 1);  // none leaves nothing
  };
  leaveFolder();
  std::string rest = path;
  for (std::size_t place; (place = rest.find(kUp)) != std::string::npos; leaveFolder()) rest.erase(place, kUp.size());
  return folder + rest;
}

bool doesFileExist(const std::string& name, Directory directory) { return app().files.exists(name, directory); }

CopyResult copyFile(const std::string& source, Directory sourceDirectory, const std::string& target,
                    Directory targetDirectory, bool overwrite) {
  const auto failed = [](const char* message) {
    app().console.print(message);
    return CopyResult::kFailed;
  };
  if (!doesFileExist(source, sourceDirectory)) return CopyResult::kNoSource;
  if (!overwrite && doesFileExist(target, targetDirectory)) return CopyResult::kTargetExists;
  const auto content = app().files.read(source, sourceDirectory);
  if (!content) return failed("read error!");
  const FileResult written = app().files.replace(target, targetDirectory, *content);
  if (written) return CopyResult::kCopied;
  const bool wasOpened = written.failedAt == FileStep::kWriting || written.failedAt == FileStep::kClosing;
  return failed(wasOpened ? "write error!" : "writeFileName open error!");
}

std::optional<double> makeTimeStamp(const std::string& date) {
  static const std::regex kForm(R"((\d{1,4})-(\d\d?)-(\d\d?)[A-Za-z](\d\d?):(\d\d?):(\d\d?)(?:\.\d{1,9})?)"
                                R"((?:(Z|[[:punct:]])(?:(\d\d):?(\d\d))?)?)");
  std::smatch found;
  if (!std::regex_match(date, found, kForm)) return std::nullopt;
  const auto number = [&](std::size_t field) { return found[field].matched ? std::stoi(found[field]) : 0; };
  const double seconds = secondsOfUniversal({.year = number(1),
                                             .month = number(2),
                                             .day = number(3),
                                             .hour = number(4),
                                             .minute = number(5),
                                             .second = number(6)});
  const double offset = 60.0 * (60 * number(8) + number(9));
  return found[7] == "+" ? seconds - offset : found[7] == "-" ? seconds + offset : seconds;
}

double minElement(const std::vector<double>& list) { return list.empty() ? 10000 : *std::ranges::min_element(list); }

// --- display objects -----------------------------------------------------------------------------------------------

bool isDisplayObject(const Value& value) {
  const auto* object = value.peek<DisplayObject>();
  return object && !object->isDestroyed();
}

Point convertReferencePointConstantsToAnchor(ReferencePoint point) {
  return kAnchorForReferencePoint[static_cast<std::size_t>(point)];
}

void distributeAlongAxis(const DistributeParams& params) {
  const bool isAcross = params.coordinate == Axis::kX;
  const auto measure = params.measure ? params.measure : isAcross ? &DisplayObject::width : &DisplayObject::height;
  double sizes = 0;
  for (const Ref<DisplayObject>& object : params.objects) sizes += ((*object).*measure)();
  const double gaps =
      static_cast<double>(params.objects.size()) - 1 + params.leftSpaceSizeFactor + params.rightSpaceSizeFactor;
  const double gap = gaps > 0 ? (params.segmentSize - sizes) / gaps : 0;
  const double whole = gaps > 0 ? params.segmentSize : sizes;
  double before = gap * params.leftSpaceSizeFactor;
  for (const Ref<DisplayObject>& object : params.objects) {
    const double size = ((*object).*measure)();
    (isAcross ? object->x : object->y) = before + (size - whole) / 2;
    before += size + gap;
  }
}

std::vector<BodyPart> setCollisionFilterForShapes(const CollisionFilter& filter, std::vector<BodyPart> parts) {
  for (BodyPart& part : parts) part.filter = filter;
  return parts;
}

// --- touches -------------------------------------------------------------------------------------------------------

bool isOutOfBoundsForScroll(const TouchEvent& event) {
  return event.phase == TouchPhase::kMoved &&
         std::max(std::abs(event.x - event.xStart), std::abs(event.y - event.yStart)) >= kScrollDistance;
}

Value delegateTouchToNewTarget(const TouchEvent& event, DisplayObject& newTarget) {
  const Ref<DisplayObject> alive(&newTarget);
  Value answer;
  if (event.target) {
    TouchEvent cancelled = event;
    cancelled.phase = TouchPhase::kCancelled;
    answer = dispatchTouch(*event.target, cancelled);
  }
  TouchEvent delegated = event;
  dispatchTouch(newTarget, delegated);
  return answer;
}

std::function<Value(TouchEvent&)> newTouchEventListenerForScrollListObjects(
    DisplayObject& targetForDelegatedTouch, std::function<Value(TouchEvent&)> listener) {
  return [list = Weak<DisplayObject>(&targetForDelegatedTouch), listener = std::move(listener)](TouchEvent& event) {
    const bool isScrolling = list && isOutOfBoundsForScroll(event);
    return isScrolling ? delegateTouchToNewTarget(event, *list.get()) : listener(event);
  };
}

void depressButton(const std::vector<Ref<DisplayObject>>& buttons, TouchPhase phase) {
  app().console.print("WARNING : QVUtil : depressButton - depressButton is deprecated, use button:loseFocus() instead");
  for (const Ref<DisplayObject>& button : buttons) {
    TouchEvent farBelow(phase, {0, button->contentBounds().yMax + screenHeight});
    dispatchTouch(*button, farBelow);
    app().touches.releaseFocusOf(*button);
  }
}

void depressButton(DisplayObject& button, TouchPhase phase) {
  depressButton(std::vector{Ref<DisplayObject>(&button)}, phase);
}
