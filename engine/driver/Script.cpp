#include "Script.h"

#include <SDL.h>

#include <fstream>
#include <map>
#include <optional>

#include "Application.h"
#include "Capture.h"
#include "Console.h"
#include "Group.h"
#include "Keys.h"
#include "Motion.h"
#include "NativeInterface.h"
#include "TextInput.h"
#include "TouchablePlace.h"
#include "Touches.h"

namespace {

/// The fingers of the script, by their numbers, and which of them the commands are about.
struct Fingers {
  TouchId current = 1;
  std::map<TouchId, Point> down{};

  bool isDown() const { return down.contains(current); }
  void feed(TouchPhase phase, Point place) { app().touches.feed(phase, place, current); }
};
using Parameters = Script::Parameters;

// Both in milliseconds. A program that runs computes each frame of them.
constexpr double kLongestWait = 24 * 3600e3, kLongestAway = 3650 * kLongestWait;

void wait(Fingers&, const Parameters& parameters) {
  check(parameters.number <= kLongestAway, "nobody waits longer than ten years");
  check(parameters.number <= kLongestWait || app().isSuspended(), "only a suspended program waits longer than a day");
  app().advance(parameters.number);
}

Point placeOf(const Parameters& parameters) {
  return parameters.text.empty() ? Point{parameters.number, parameters.y} : placeToTouch(parameters.text);
}

void press(Fingers& fingers, const Parameters& parameters) {
  check(!fingers.isDown(), "the finger is down already");
  const Point place = placeOf(parameters);
  fingers.down[fingers.current] = place;
  fingers.feed(TouchPhase::kBegan, place);
}

void move(Fingers& fingers, const Parameters& parameters) {
  check(fingers.isDown(), "the finger is not down");
  const Point place = placeOf(parameters);
  fingers.down[fingers.current] = place;
  fingers.feed(TouchPhase::kMoved, place);
}

void release(Fingers& fingers, const Parameters&) {
  check(fingers.isDown(), "the finger is not down");
  fingers.feed(TouchPhase::kEnded, fingers.down.extract(fingers.current).mapped());
}

void tap(Fingers& fingers, const Parameters& parameters) {
  press(fingers, parameters);
  release(fingers, parameters);
}

void chooseFinger(Fingers& fingers, const Parameters& parameters) {
  fingers.current = static_cast<TouchId>(parameters.number);
}

void answer(Fingers&, const Parameters& parameters) {
  check(app().native.alert(), "there is no alert to answer");
  check(app().native.answerAlert(Value(parameters.number).get(-1)), "the alert has no such button");
}

void type(Fingers&, const Parameters& parameters) {
  const Ref<TextInput> input = app().native.typedInto();
  check(input != nullptr, "nothing takes text");
  input->type(parameters.text);
}

void tilt(Fingers&, const Parameters& parameters) { app().native.motion->feed({parameters.number, parameters.y}); }

}  // namespace

struct Script::Command {
  const char* name;
  enum class Takes { kNothing, kNumber, kPair, kPlace, kText, kKey } takes;
  const char* parameters;
  void (*run)(Fingers&, const Parameters&);
};

namespace {

using Takes = Script::Command::Takes;

constexpr Script::Command kCommands[] = {
    {"wait", Takes::kNumber, "MS", wait},
    {"tap", Takes::kPlace, "X Y or ID", tap},
    {"press", Takes::kPlace, "X Y or ID", press},
    {"move", Takes::kPlace, "X Y or ID", move},
    {"release", Takes::kNothing, "", release},
    {"finger", Takes::kNumber, "N", chooseFinger},
    {"key", Takes::kKey, "NAME", [](Fingers&, const Parameters& parameters) { app().keys.press(parameters.text); }},
    {"type", Takes::kText, "TEXT", type},
    {"tilt", Takes::kPair, "X Y", tilt},
    {"suspend", Takes::kNothing, "", [](Fingers&, const Parameters&) { app().suspend(); }},
    {"resume", Takes::kNothing, "", [](Fingers&, const Parameters&) { app().resume(); }},
    {"answer", Takes::kNumber, "N", answer},
    {"picture", Takes::kText, "FILE.png", [](Fingers&, const Parameters& parameters) { saveScreen(parameters.text); }},
    {"tree", Takes::kNothing, "", [](Fingers&, const Parameters&) { app().console.write(app().stage.describe()); }},
};

constexpr const char* kBlanks = " \t\r";

/// Takes the next word off the line.
std::string_view takeWord(std::string_view& line) {
  line.remove_prefix(std::min(line.find_first_not_of(kBlanks), line.size()));
  const std::string_view word = line.substr(0, line.find_first_of(kBlanks));
  line.remove_prefix(word.size());
  return word;
}

bool takeNumber(std::string_view& line, double& number) {
  const std::optional<double> taken = parseNumber(takeWord(line));
  number = taken.value_or(0);
  return taken.has_value();
}

/// Two numbers, or the name of what lies there.
bool takePlace(std::string_view& line, Parameters& taken) {
  std::string_view behindFirst = line;
  const std::string_view first = takeWord(behindFirst);
  if (parseNumber(first)) return takeNumber(line, taken.number) && takeNumber(line, taken.y);
  taken.text = first;
  line = behindFirst;
  return !first.empty();
}

/// Whether the rest of the line is what the command takes, and nothing more.
bool takeParameters(std::string_view line, Takes takes, Parameters& taken) {
  const std::size_t last = line.find_last_not_of(kBlanks);
  line = line.substr(0, last == line.npos ? 0 : last + 1);
  switch (takes) {
    case Takes::kNothing:
      break;
    case Takes::kNumber:
      if (!takeNumber(line, taken.number) || taken.number < 0) return false;
      break;
    case Takes::kPair:
      if (!takeNumber(line, taken.number) || !takeNumber(line, taken.y)) return false;
      break;
    case Takes::kPlace:
      if (!takePlace(line, taken)) return false;
      break;
    case Takes::kText:
    case Takes::kKey:
      line.remove_prefix(std::min(line.find_first_not_of(kBlanks), line.size()));
      taken.text = line;
      return takes == Takes::kText ? !line.empty() : Keys::isName(taken.text);
  }
  return line.empty();
}

}  // namespace

Script::Script(const std::string& path) : file(path) {
  std::ifstream stream(path);
  check(stream.is_open(), path + " cannot be read");
  std::string text;
  for (int number = 1; std::getline(stream, text); ++number) {
    std::string_view rest = text;
    const std::string_view name = takeWord(rest);
    if (name.empty() || name.starts_with('#')) continue;
    const auto* command = std::ranges::find(kCommands, name, &Command::name);
    if (command == std::end(kCommands)) fail(number, "there is no command " + std::string(name));
    Step step{number, command, {}};
    if (!takeParameters(rest, command->takes, step.parameters)) {
      const std::string blank = *command->parameters ? " " : "";
      fail(number, "\"" + std::string(name) + blank + command->parameters + "\" is what it takes");
    }
    steps.push_back(std::move(step));
  }
}

void Script::play() const {
  Fingers fingers;
  for (const Step& step : steps) {
    if (app().isExitRequested()) return;
    try {
      step.command->run(fingers, step.parameters);
    } catch (const Error& error) {
      fail(step.line, error.what());
    }
  }
}

void Script::fail(int line, const std::string& message) const {
  throw Error(file + ":" + std::to_string(line) + ": " + message);
}
