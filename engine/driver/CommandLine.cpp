#include "CommandLine.h"

#include <charconv>
#include <filesystem>

#include "Error.h"

namespace {

struct Option {
  const char* name;
  const char* value;
  const char* meaning;
  void (*take)(CommandLine& line, const std::string& value);
};

constexpr int kLargestWindow = 16384;

template <class N>
std::optional<N> wholeNumber(std::string_view text) {
  N number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isWhole = error == std::errc() && end == text.data() + text.size() && !text.empty();
  return isWhole ? std::optional(number) : std::nullopt;
}

void takeScript(CommandLine& line, const std::string& value) {
  std::error_code error;  // pipes will do too: --script /dev/stdin
  check(std::filesystem::exists(value, error) && !std::filesystem::is_directory(value, error),
        "there is no script " + value);
  line.script = value;
}

void takeSeed(CommandLine& line, const std::string& value) {
  line.seed = wholeNumber<std::uint64_t>(value);
  check(line.seed.has_value(), "--seed takes a whole number, not " + value);
}

void takeData(CommandLine& line, const std::string& value) {
  std::error_code error;
  std::filesystem::create_directories(value, error);
  check(std::filesystem::is_directory(value, error), value + " cannot be the documents folder");
  line.data = std::filesystem::absolute(value);
}

void takeSize(CommandLine& line, const std::string& value) {
  const std::size_t middle = std::min(value.find('x'), value.size());
  line.width = wholeNumber<int>(std::string_view(value).substr(0, middle));
  line.height = middle < value.size() ? wholeNumber<int>(std::string_view(value).substr(middle + 1)) : std::nullopt;
  for (const std::optional<int>& side : {line.width, line.height}) {
    check(side && *side > 0 && *side <= kLargestWindow, "--size takes pixels such as 640x960, not " + value);
  }
}

void takeMachine(CommandLine& line, const std::string& value) {
  line.machine = SystemFacts::ofMachine(value);
  check(line.machine.has_value(), "--as knows no machine " + value);
}

constexpr Option kOptions[] = {
    {"--script", "FILE", "plays a script without a screen, faster than time", takeScript},
    {"--seed", "N", "fixes the chance; scripts start with 1", takeSeed},
    {"--data", "DIR", "the folder of the player's documents", takeData},
    {"--size", "WxH", "the size of the window in pixels", takeSize},
    {"--as", "NAME", "pretends to be an iphone, ipad, android, android-tablet, amazon or windowsphone", takeMachine},
    {"--help", "", "shows this", [](CommandLine& line, const std::string&) { line.wantsHelp = true; }},
};

const Option& optionNamed(const std::string& name) {
  for (const Option& option : kOptions) {
    if (name == option.name) return option;
  }
  throw Error("unknown option " + name + " (--help shows all)");
}

}  // namespace

CommandLine CommandLine::parse(int count, char** arguments) {
  CommandLine line;
  for (int i = 1; i < count; ++i) {
    const Option& option = optionNamed(arguments[i]);
    const bool takesValue = *option.value != '\0';
    check(!takesValue || i + 1 < count, std::string(option.name) + " needs " + option.value);
    option.take(line, takesValue ? arguments[++i] : "");
  }
  return line;
}

std::string CommandLine::help(const std::string& program) {
  std::string text = program + " [options]\n";
  for (const Option& option : kOptions) {
    std::string names = std::string("  ") + option.name + " " + option.value;
    names.resize(20, ' ');
    text += names + option.meaning + "\n";
  }
  return text;
}
