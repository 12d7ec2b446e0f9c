#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "EntryPoint.h"
#include "Group.h"
#include "Handle.h"
#include "QVTimer.h"
#include "Text.h"

/// What `QVStyle->newText` makes: a text, with copies of it behind for shadows. Its anchor refers to all together.
class TextObject : public Group {
 public:
  struct Params {
    std::string text{};
    double width = 0, height = 0;  ///< wraps the text; 0 is as wide and as high as it needs
    std::string font{};
    double fontSize = 16;
    Alignment align = Alignment::kLeft;
    std::map<std::size_t, Colour> colorForCharacter{};  ///< as those of `Text`, not of its shadows
    std::vector<Point> shadowOffset{};                  ///< a copy behind the text for each
    std::string shadowFont{};                           ///< these two are as of the text, unless they are given
    std::optional<double> shadowSize{};
  };

  explicit TextObject(const Params& params);

  const std::string& text() const { return main->text(); }
  void setText(const std::string& text);
  void setFillColor(const Colour& colour) { main->fill = colour; }
  void setShadowTextColor(const Colour& colour);

  Ref<Text> main;
  std::vector<Ref<Text>> textShadows;  ///< the last one lies at the bottom
};

/// Shows a number through a format, and counts to another one when it is told to. A count ends with the text. It is no
/// game object: whoever pauses with the game pauses it, too.
class UpdatableText : public TextObject, public TimerControls {
 public:
  UpdatableText(double value, std::string stringFormat, const Params& look);

  /// Shows the value at once, or counts towards it for `updateTime` milliseconds, a step every `updateTick`.
  /// `onComplete` is called when it shows; never when it shows already, or when something else comes first.
  void setValue(double value, double updateTime = 0, double updateTick = 20, std::function<void()> onComplete = {});
  /// What is shown; between two steps it has a fraction.
  double value() const { return shown; }
  std::string getLabel(double value) const;

  void pause() { pauseAllTimers(); }
  void resume() { resumeAllTimers(); }
  void stop() { stopAllTimers(); }

 protected:
  void onDestroy() override { stop(); }

 private:
  struct Count {
    double start = 0, target = 0;
    double steps = 1;
    double tick = 0, time = 0;  // milliseconds: from step to step, and since the first one
    std::function<void()> onComplete{};
  };
  void goOn(double elapsed);
  void takeStep(double number);
  void show(double value);

  const std::string stringFormat;
  double shown = 0;
  Count count;
};

/// Makes the letters of every text. Whoever draws letters otherwise puts its own operation here.
struct TextMaker : Counted {
  EntryPoint<Ref<Text>(const Text::Params& params)> newText{
      [](const Text::Params& params) { return make<Text>(params); }};
};

inline constexpr Handle<TextMaker> QVText{"qvenginelibrary.QVText"};
