/*
 * Runs what lies over the program: a queue of alerts, the activity indicator and the text inputs;
 * it also hands addresses to the system's opener. `takeTouch` and `takeKey` hold back what an
 * alert or the indicator blocks, and pass typed keys to the input that has the keyboard. Answers
 * go through `answerLater` and run in the next `update`, so an alert's listener is not called from
 * inside the call that answers it. `Parts` holds the state that these steps share.
 */
#include "NativeInterface.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <cctype>
#include <deque>
#include <optional>
#include <utility>

#include "ActivityIndicatorView.h"
#include "AlertView.h"
#include "Application.h"
#include "Canvas.h"
#include "Clock.h"
#include "Motion.h"
#include "Screen.h"
#include "TextInput.h"
#include "TextInputs.h"
#include "Touches.h"

extern char** environ;

namespace {

constexpr const char* kSystemOpener = "xdg-open";

/// What a web view reports where no engine for web pages is at hand.
constexpr int kNoBrowser = -1;

constexpr Colour kAlertShade{0.08, 0.02, 0.18, 0.55}, kIndicatorShade{0.08, 0.02, 0.18, 0.25};

/// An alert grows to its size, a little beyond it and back.
constexpr double kAppearTime = 220, kAppearScale = 0.12, kOvershoot = 3;

void drawShade(Canvas& canvas, const Colour& colour) {
  canvas.fill(app().screen.visibleBounds().corners(), {}, colour, BlendMode::kNormal);
}

/// A letter, then letters, digits, "+", "-" and ".", up to a colon.
bool hasScheme(const std::string& url) {
  const std::size_t colon = url.find(':');
  if (colon == std::string::npos || !std::isalpha(static_cast<unsigned char>(url[0]))) return false;
  return std::all_of(url.begin(), url.begin() + static_cast<std::ptrdiff_t>(colon),
                     [](unsigned char c) { return std::isalnum(c) || c == '+' || c == '-' || c == '.'; });
}

/// Starts the system's opener with the address as its one argument.
std::optional<pid_t> startOpener(const std::string& url) {
  char* const arguments[] = {const_cast<char*>(kSystemOpener), const_cast<char*>(url.c_str()), nullptr};
  posix_spawn_file_actions_t silence;
  posix_spawn_file_actions_init(&silence);
  // Without this the opener would share the program's own input and output streams.
  for (const int stream : {0, 1, 2}) posix_spawn_file_actions_addopen(&silence, stream, "/dev/null", O_RDWR, 0);
  pid_t opener = 0;
  const int failure = posix_spawnp(&opener, kSystemOpener, &silence, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&silence);
  return failure ? std::nullopt : std::optional(opener);
}

/// Announces each page to the listener, as a browser would, and then finds that it cannot load it.
class EmptyWebView final : public WebView {
 public:
  explicit EmptyWebView(NativeInterface::WebRequestListener listener) : listener(std::move(listener)) {}

  void request(const std::string& url) override {
    // A view that nobody holds by then is not kept alive by its request, and its listener hears
    // nothing.
    app().native.answerLater([view = Weak<EmptyWebView>(this), url] {
      if (const auto self = view.lock()) self->load(url);
    });
  }
  void remove() override { listener = {}; }

 private:
  // A listener that removes the view during the first event is not called again, since `tell`
  // finds an empty one.
  void load(const std::string& url) {
    WebRequestEvent asked(url, 0);
    if (!tell(asked).holds()) return;
    WebRequestEvent failed(url, kNoBrowser);
    failed.errorMessage = "there is no browser";
    tell(failed);
  }
  Value tell(WebRequestEvent& event) const {
    const auto called = listener;  // it may remove the view
    return called ? called(event) : Value();
  }

  NativeInterface::WebRequestListener listener;
};

}  // namespace

// The front of `alerts` is the one that shows. `opened`, `view` and `touchedFirst` belong to it
// alone, and `showNext` resets them when another takes its place.
struct NativeInterface::Parts {
  explicit Parts(bool isFake) : isFake(isFake) {}

  struct Alert {
    OpenAlert content;
    AlertListener listener;
  };

  const bool isFake;
  std::deque<Alert> alerts;
  double opened = 0;                ///< when the first of them began to show
  Ref<AlertView> view;              ///< made when it is first seen or touched
  std::optional<int> touchedFirst;  ///< the button, or 0, where the finger came down

  bool isIndicatorShown = false;
  Ref<ActivityIndicatorView> indicator;

  std::vector<std::string> takenKeys;  ///< still down: the program must not see their end either

  std::vector<std::function<void()>> answers;
  std::vector<pid_t> openers;  ///< programs that open an address

  void showNext() {
    view = nullptr;
    touchedFirst = {};
    opened = app().clock.now();
  }
  AlertView& shownAlert() {
    if (!view) view = make<AlertView>(alerts.front().content);
    return *view;
  }
};

NativeInterface::NativeInterface(bool isFake)
    : setActivityIndicator([this](bool isShown) { parts->isIndicatorShown = isShown; }),
      motion(std::make_unique<Motion>(isFake)),
      inputs(std::make_unique<TextInputs>(isFake)),
      parts(std::make_unique<Parts>(isFake)) {}

NativeInterface::~NativeInterface() = default;

void NativeInterface::answerLater(std::function<void()> answer) { parts->answers.push_back(std::move(answer)); }

void NativeInterface::update() {
  // 0 means that the opener still runs. Its process number or an error takes it off the list;
  // without this wait, ended ones would stay behind as zombies.
  std::erase_if(parts->openers, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });
  // The list is emptied first: an answer that asks for another one adds it for the next frame, and
  // does not grow the list that is being walked.
  const std::vector<std::function<void()>> due = std::exchange(parts->answers, {});
  for (const auto& answer : due) app().guard(answer);
  motion->update();
  inputs->update();
}

void NativeInterface::endAll() {
  std::exchange(parts->alerts, {}).clear();
  std::exchange(parts->answers, {}).clear();
}

// --- alerts --------------------------------------------------------------------------------------------------------

void NativeInterface::showAlert(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                                AlertListener listener) {
  parts->alerts.push_back({{title, message, std::move(buttons)}, std::move(listener)});
  if (parts->alerts.size() == 1) parts->showNext();
}

const NativeInterface::OpenAlert* NativeInterface::alert() const {
  return parts->alerts.empty() ? nullptr : &parts->alerts.front().content;
}

bool NativeInterface::answerAlert(int button) {
  if (!alert() || button < 0 || button > static_cast<int>(alert()->buttons.size())) return false;
  // The listener runs in the next frame, when this alert has left the queue, so one that it opens
  // takes its turn like any other.
  if (const AlertListener listener = std::move(parts->alerts.front().listener)) {
    answerLater([listener, answer = AlertEvent(button ? "clicked" : "cancelled", button)] { listener(answer); });
  }
  parts->alerts.pop_front();
  parts->showNext();
  return true;
}

// A button is answered only when the finger comes down and goes up on the same one. Down on button
// 2 and up beside it gives 2, then 0, and the alert stays. `touchedFirst` is empty for a new
// alert, so a finger that was down already cannot answer it.
bool NativeInterface::takeTouch(TouchPhase phase, Point place) {
  if (!alert()) return parts->isIndicatorShown;
  AlertView& view = parts->shownAlert();
  const int touched = phase == TouchPhase::kCancelled ? 0 : view.buttonAt(place);
  if (phase == TouchPhase::kBegan) parts->touchedFirst = touched;
  const bool isOnIt = touched == parts->touchedFirst;
  view.press(isOnIt ? touched : 0);
  // One without buttons ends by any tap.
  if (phase == TouchPhase::kEnded && isOnIt && (touched != 0 || alert()->buttons.empty())) answerAlert(touched);
  // Answering drops the alert's view, so `view` must not be used from here on.
  return true;
}

// A key whose press was taken stays taken until its release, even if the alert is gone by then:
// "back" cancels the alert, and its "up" is still kept from the program.
bool NativeInterface::takeKey(const std::string& keyName, const std::string& phase) {
  const bool wasTaken = std::erase(parts->takenKeys, keyName) > 0;
  const bool isBlocked = alert() || parts->isIndicatorShown, isBack = keyName == "back";
  if (phase == "up") return wasTaken || isBlocked;
  // With neither alert nor indicator, "back" goes past the input to the program.
  const Ref<TextInput> input = isBack ? nullptr : typedInto();
  if (!isBlocked && !input) return false;
  parts->takenKeys.push_back(keyName);
  if (input) input->press(keyName);
  if (isBack) answerAlert(0);
  return true;
}

Ref<TextInput> NativeInterface::typedInto() const {
  const bool isReached = !alert() && !parts->isIndicatorShown && !app().isSuspended();
  return isReached ? inputs->keyboardHolder() : nullptr;
}

// --- drawing -------------------------------------------------------------------------------------------------------

bool NativeInterface::isActivityIndicatorShown() const { return parts->isIndicatorShown; }

void NativeInterface::draw(Canvas& canvas) {
  inputs->draw(canvas);
  if (parts->isIndicatorShown) {
    if (!parts->indicator) parts->indicator = make<ActivityIndicatorView>();
    ActivityIndicatorView& indicator = *parts->indicator;
    drawShade(canvas, kIndicatorShade);
    indicator.draw(canvas, indicator.transform(), 1);
  }
  if (alert()) {
    AlertView& view = parts->shownAlert();
    const double rest = std::clamp(1 - (app().clock.now() - parts->opened) / kAppearTime, 0.0, 1.0);
    // `rest` falls from 1 to 0 in 220 milliseconds. The scale begins at 1 - 0.12 = 0.88, is 1 -
    // 0.12 * 0.25 * (1 - 1.5) = 1.015 at half time, and ends at 1.
    view.xScale = view.yScale = 1 - kAppearScale * rest * rest * (1 - kOvershoot * (1 - rest));
    drawShade(canvas, kAlertShade);
    view.draw(canvas, view.transform(), 1);
  }
}

// --- the web -------------------------------------------------------------------------------------------------------

bool NativeInterface::openUrl(const std::string& url) {
  // Checked ahead of the fake too, so neither it nor the opener gets a bare path or an option such
  // as "-x".
  if (!hasScheme(url)) return false;
  if (fakeOpenUrl) return fakeOpenUrl(url);
  if (parts->isFake) return false;
  const std::optional<pid_t> opener = startOpener(url);
  if (opener) parts->openers.push_back(*opener);
  // True says that the opener was started, not that it found a program for the address.
  return opener.has_value();
}

Ref<WebView> NativeInterface::newWebView(const Bounds& place, WebRequestListener listener) {
  if (fakeWebView) return fakeWebView(place, std::move(listener));
  return make<EmptyWebView>(std::move(listener));
}
