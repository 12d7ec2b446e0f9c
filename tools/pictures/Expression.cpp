/*
 * Computes expressions by recursive descent, working out values while it reads, with no tree in
 * between. An Evaluation goes from the loosest binding, choice(), down to the tightest, single(),
 * and its methods consume what they understand from the front of `rest`. Values pass between them
 * as texts: toNumber() reads one where a calculation needs it, and toText() turns the result back.
 * fillIn() runs this for the braces in a longer text. Whatever can't be understood ends in an
 * exception.
 */
#include "Expression.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <vector>

#include "Curve.h"

namespace {

constexpr double kDegree = std::numbers::pi / 180;

// The dot counts as part of a word, so that 0.5 and colour.light are each read in one piece.
bool isNameCharacter(char character) {
  return std::isalnum(static_cast<unsigned char>(character)) || character == '_' || character == '.';
}

class Evaluation {
 public:
  Evaluation(std::string_view expression, const Scope& names) : whole(expression), rest(expression), scope(names) {}

  std::string run() {
    std::string result = choice();
    skipSpace();
    if (!rest.empty()) fail("has something too much at '" + std::string(rest) + "'");
    return result;
  }

 private:
  std::string_view whole;
  std::string_view rest;
  const Scope& scope;

  [[noreturn]] void fail(const std::string& what) const {
    throw std::runtime_error("{" + std::string(whole) + "} " + what);
  }

  void skipSpace() {
    while (!rest.empty() && std::isspace(static_cast<unsigned char>(rest.front()))) rest.remove_prefix(1);
  }

  // Consumes the token if it comes next, and otherwise leaves all but leading space in place, so
  // callers can try one token after another. The token must not be empty.
  bool take(std::string_view token) {
    skipSpace();
    if (!rest.starts_with(token)) return false;
    const bool isWord = std::isalpha(static_cast<unsigned char>(token.front()));
    // A word has to end where the token does: "order" is a name, not "or" followed by "der".
    if (isWord && rest.size() > token.size() && isNameCharacter(rest[token.size()])) return false;
    rest.remove_prefix(token.size());
    return true;
  }

  // Both branches are evaluated, since reading and computing are one pass; an error in the branch
  // that isn't chosen is raised too. The recursion after the colon makes a ? b : c ? d : e group
  // to the right.
  std::string choice() {
    const std::string condition = anyOf();
    if (!take("?")) return condition;
    const std::string chosen = choice();
    if (!take(":")) fail("lacks a :");
    const std::string other = choice();
    return isTrue(condition) ? chosen : other;
  }

  std::string anyOf() {
    std::string left = allOf();
    while (take("or")) {
      const std::string right = allOf();
      // The result is the operand that decides, not 1 or 0: '' or 5 gives 5. The right side is
      // evaluated in either case, as it has to be consumed.
      if (!isTrue(left)) left = right;
    }
    return left;
  }

  std::string allOf() {
    std::string left = comparison();
    while (take("and")) {
      const std::string right = comparison();
      if (isTrue(left)) left = right;
    }
    return left;
  }

  std::string comparison() {
    // Applies to a whole comparison: not a = b means not (a = b).
    if (take("not")) return isTrue(comparison()) ? "0" : "1";
    const std::string left = sum();
    // Equality compares texts, so 1.0 = 1 is false as written, while > compares numbers.
    if (take("!=")) return left != sum() ? "1" : "0";
    if (take("=")) return left == sum() ? "1" : "0";
    if (take(">")) return toNumber(left) > toNumber(sum()) ? "1" : "0";
    return left;
  }

  // Looping instead of recursing groups to the left: 10 - 3 - 2 is 5. A lone operand passes
  // through unchanged, which lets texts get this far without being read as numbers.
  std::string sum() {
    std::string left = product();
    while (true) {
      if (take("+")) {
        left = toText(toNumber(left) + toNumber(product()));
      } else if (take("-")) {
        left = toText(toNumber(left) - toNumber(product()));
      } else {
        return left;
      }
    }
  }

  std::string product() {
    std::string left = single();
    while (true) {
      if (take("*")) {
        left = toText(toNumber(left) * toNumber(single()));
      } else if (take("/")) {
        left = toText(toNumber(left) / toNumber(single()));
      } else {
        return left;
      }
    }
  }

  std::string single() {
    if (take("-")) return toText(-toNumber(single()));
    if (take("(")) {
      std::string value = choice();
      if (!take(")")) fail("lacks a )");
      return value;
    }
    if (take("'")) {
      const std::size_t end = rest.find('\'');
      if (end == rest.npos) fail("lacks a '");
      std::string text(rest.substr(0, end));
      rest.remove_prefix(end + 1);
      return text;
    }
    const auto end = std::find_if_not(rest.begin(), rest.end(), isNameCharacter);
    const std::string_view word(rest.begin(), end);
    if (word.empty()) fail("lacks a value at '" + std::string(rest) + "'");
    rest.remove_prefix(word.size());
    // Only the first character is checked here; something like 12ab fails later, when a
    // calculation reads it.
    if (std::isdigit(static_cast<unsigned char>(word.front())) || word.front() == '.') return std::string(word);
    return take("(") ? call(word) : lookUp(word);
  }

  std::string call(std::string_view function) {
    std::vector<std::string> values;
    do values.push_back(choice());
    while (take(","));
    if (!take(")")) fail("lacks a )");
    if (function == "pick") {
      // The choices are counted from 1, as values[0] is the number itself: pick(2, 'a', 'b') gives
      // b. A negative number becomes a huge index and fails the same check.
      const auto index = static_cast<std::size_t>(std::lround(toNumber(values[0])));
      if (index < 1 || index >= values.size()) fail("has no value number " + values[0]);
      return values[index];
    }
    // These two take a text, so they have to come before the first value is read as a number.
    if (function == "curve") return curveThrough(values[0]);
    if (function == "length") return toText(lengthOfCurve(values[0]));
    const double first = toNumber(values[0]);
    if (function == "round") return toText(std::round(first));
    if (function == "sin") return toText(std::sin(first * kDegree));
    if (function == "cos") return toText(std::cos(first * kDegree));
    if (values.size() == 2 && function == "min") return toText(std::min(first, toNumber(values[1])));
    if (values.size() == 2 && function == "max") return toText(std::max(first, toNumber(values[1])));
    fail("calls '" + std::string(function) + "', which does not exist");
  }

  // The full name goes first, dot included. Otherwise the part before the dot is replaced by its
  // value, if it has one: with colour = red, colour.light finds red.light in the palette.
  std::string lookUp(std::string_view name) {
    if (const auto found = scope.values.find(name); found != scope.values.end()) return found->second;
    if (const std::size_t dot = name.find('.'); dot != name.npos && scope.palette) {
      std::string hue(name.substr(0, dot));
      if (const auto found = scope.values.find(hue); found != scope.values.end()) hue = found->second;
      const auto tone = scope.palette->find(hue + std::string(name.substr(dot)));
      if (tone != scope.palette->end()) return tone->second;
    }
    fail("uses '" + std::string(name) + "', which does not exist");
  }
};

}  // namespace

std::string evaluate(std::string_view expression, const Scope& scope) { return Evaluation(expression, scope).run(); }

bool isTrue(std::string_view value) { return !value.empty() && value != "0"; }

// The whole text has to be a number; an empty one or 5px raises an error.
double toNumber(std::string_view value) {
  double number = 0;
  const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
  if (error != std::errc{} || end != value.data() + value.size()) {
    throw std::runtime_error("'" + std::string(value) + "' is no number");
  }
  return number;
}

// Rounds to four decimals, so that 0.1 + 0.2 is the text 0.3 and equal to it. Each step of a
// calculation rounds: 1 / 3 * 3 gives 0.9999.
std::string toText(double number) {
  constexpr double kPrecision = 10000;
  const double rounded = std::round(number * kPrecision) / kPrecision + 0.0;  // the sum turns -0 into 0
  char buffer[64];
  const auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, rounded);
  return {buffer, end};
}

std::string fillIn(std::string_view text, const Scope& scope) {
  std::string result;
  while (true) {
    const std::size_t start = text.find('{');
    result += text.substr(0, start);
    if (start == text.npos) return result;
    const std::size_t end = text.find('}', start);
    if (end == text.npos) throw std::runtime_error("'" + std::string(text) + "' lacks a }");
    // The value goes straight to the result and isn't searched for braces again.
    result += evaluate(text.substr(start + 1, end - start - 1), scope);
    text.remove_prefix(end + 1);
  }
}
