/*
 * Reads a recipe line by line into settings, fixed places and frames. A line is split by
 * wordsOf(), and its first word tells readLine() what it is; a line without a keyword describes a
 * frame, which addFrames() may expand into several. At the end the frames are sorted and check()
 * looks at the recipe as a whole. Errors within a line get its number on their way out.
 */
#include "Recipe.h"

#include <algorithm>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <stdexcept>

namespace {

// The position of a state is also the value of its "pressed" attribute.
constexpr std::string_view kPressedStates[] = {"notpressed", "pressed"};

/// Words between spaces; a part of a word in double quotes may hold spaces.
std::vector<std::string> wordsOf(const std::string& line) {
  std::vector<std::string> words;
  bool isQuoted = false, isOpen = false;
  for (const char character : line) {
    if (character == '"') {
      isQuoted = !isQuoted;
    } else if (std::isspace(static_cast<unsigned char>(character)) && !isQuoted) {
      isOpen = false;
      continue;
    }
    // A quote opens a word as well, so "" is an empty word, and text="a b" is the single word
    // text=a b.
    if (!isOpen) words.emplace_back();
    isOpen = true;
    if (character != '"') words.back() += character;
  }
  if (isQuoted) throw std::runtime_error("a \" is missing");
  return words;
}

/// "61x61" or "44x44@2"
void readSize(const std::string& text, Frame& frame) {
  char times = 0, at = 0;
  std::istringstream stream(text);
  if (!(stream >> frame.width >> times >> frame.height) || times != 'x' || frame.width <= 0 || frame.height <= 0) {
    throw std::runtime_error("'" + text + "' is no size");
  }
  // Without a suffix nothing is left to read, and pixelsPerUnit stays 0.
  if (stream >> at && (at != '@' || !(stream >> frame.pixelsPerUnit))) {
    throw std::runtime_error("'" + text + "' is no size");
  }
}

Frame readFrame(const std::vector<std::string>& words) {
  if (words.size() < 3) throw std::runtime_error("a frame needs a name, a size and a drawing");
  Frame frame;
  frame.name = words[0];
  readSize(words[1], frame);
  frame.part.name = "part";
  frame.part.attributes = {{"name", words[2]}};
  for (std::size_t i = 3; i < words.size(); ++i) {
    if (words[i] == "whole") {
      frame.isWhole = true;
      continue;
    }
    // The first = separates name and value, so the value may hold more of them.
    const std::size_t equals = words[i].find('=');
    if (equals == std::string::npos) throw std::runtime_error("'" + words[i] + "' lacks a value");
    frame.part.attributes.emplace_back(words[i].substr(0, equals), words[i].substr(equals + 1));
  }
  // The part fills its frame unless the line gives a size of its own.
  if (!frame.part.find("w")) frame.part.attributes.emplace_back("w", toText(frame.width));
  if (!frame.part.find("h")) frame.part.attributes.emplace_back("h", toText(frame.height));
  return frame;
}

/// "bt_play_*" stands for the two states of a button, "explosion01..07" for the steps of an animation.
void addFrames(const Frame& line, std::vector<Frame>& frames) {
  if (line.name.ends_with('*')) {
    // Gives bt_play_notpressed with pressed 0 and bt_play_pressed with pressed 1.
    for (std::size_t state = 0; state < std::size(kPressedStates); ++state) {
      Frame& frame = frames.emplace_back(line);
      frame.name.replace(frame.name.size() - 1, 1, kPressedStates[state]);
      frame.part.attributes.emplace_back("pressed", std::to_string(state));
    }
    return;
  }
  const std::size_t dots = line.name.find("..");
  if (dots == std::string::npos) {
    frames.push_back(line);
    return;
  }
  // Finds where the digits before the dots begin. In explosion01..07 that is 9, with the dots at
  // 11, so the numbers are two digits wide.
  const std::size_t digits = line.name.find_last_not_of("0123456789", dots - 1) + 1;
  const int first = std::stoi(line.name.substr(digits, dots - digits)), last = std::stoi(line.name.substr(dots + 2));
  for (int number = first; number <= last; ++number) {
    Frame& frame = frames.emplace_back(line);
    std::ostringstream name;
    // The width pads with zeros but cuts nothing off: 8..10 ends in 10.
    name << line.name.substr(0, digits) << std::setw(static_cast<int>(dots - digits)) << std::setfill('0') << number;
    frame.name = name.str();
    // Steps count from 1 whatever the first number is: 05..07 has the steps 1 to 3.
    frame.names = {{"step", std::to_string(number - first + 1)}};
  }
}

FixedPlace readPlace(const std::vector<std::string>& words) {
  if (words.size() != 6 && words.size() != 8) throw std::runtime_error("'fixed' needs a name and 4 or 6 numbers");
  // A star or a missing number counts as 0. "fixed a * * 40 30" thus gives a place that is
  // anywhere, 40 wide and 30 high, with both source offsets 0. The star for x alone decides that
  // it is anywhere.
  const auto number = [&](std::size_t i) { return i < words.size() && words[i] != "*" ? std::stoi(words[i]) : 0; };
  return {words[2] == "*", number(2), number(3), number(4), number(5), number(6), number(7)};
}

// Expects at least one word. Missing ones raise an error through at(), which readRecipe() reports
// with the line.
void readLine(const std::vector<std::string>& words, Recipe& recipe) {
  if (words[0] == "sheet") {
    // A frame serves here just to hold the size; fractions are cut off below.
    Frame content;
    readSize(words.at(1), content);
    recipe.isSheet = true;
    recipe.contentWidth = static_cast<int>(content.width);
    recipe.contentHeight = static_cast<int>(content.height);
    recipe.isTrimmed = std::ranges::count(words, "trimmed") > 0;
  } else if (words[0] == "gap") {
    recipe.gap = std::stoi(words.at(1));
  } else if (words[0] == "fixed") {
    // A later line for the same name replaces the earlier one.
    recipe.fixed[words.at(1)] = readPlace(words);
  } else {
    addFrames(readFrame(words), recipe.frames);
  }
}

// Needs sorted frames, as it finds equal names by comparing neighbours. The names are those after
// expansion, so a fixed place refers to a single state or step.
void check(const Recipe& recipe) {
  for (std::size_t i = 1; i < recipe.frames.size(); ++i) {
    if (recipe.frames[i - 1].name == recipe.frames[i].name) {
      throw std::runtime_error("two frames are called " + recipe.frames[i].name);
    }
  }
  for (const auto& [name, place] : recipe.fixed) {
    if (std::none_of(recipe.frames.begin(), recipe.frames.end(),
                     [&](const Frame& frame) { return frame.name == name; })) {
      throw std::runtime_error("the fixed frame " + name + " is missing");
    }
  }
}

}  // namespace

Recipe readRecipe(const std::filesystem::path& file) {
  std::ifstream lines(file);
  if (!lines) throw std::runtime_error("it can't be read");
  Recipe recipe;
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    try {
      const std::vector<std::string> words = wordsOf(line);
      // Blank lines and those whose first word starts with // are skipped but still counted.
      if (!words.empty() && !words[0].starts_with("//")) readLine(words, recipe);
    } catch (const std::exception& error) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
    }
  }
  std::sort(recipe.frames.begin(), recipe.frames.end(),
            [](const Frame& left, const Frame& right) { return left.name < right.name; });
  check(recipe);
  return recipe;
}
