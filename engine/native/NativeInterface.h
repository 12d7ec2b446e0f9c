#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Callback.h"
#include "EntryPoint.h"
#include "Events.h"
#include "Geometry.h"

class Canvas;
class Motion;
class TextInput;
class TextInputs;
enum class TouchPhase;

/// How an alert ended: "clicked" with the number of the button from 1, or "cancelled".
struct AlertEvent : Event {
  AlertEvent(std::string action, int button) : Event("completion"), action(std::move(action)), index(button) {}
  std::string action;
  int index;
};

/// A request of a web view or pop-up. -999 is a load that was cancelled.
struct WebRequestEvent : Event {
  WebRequestEvent(std::string address, int error) : Event("urlRequest"), url(std::move(address)), errorCode(error) {}
  std::string url;
  int errorCode = 0;
  std::string errorMessage;
};

/// A page of the web in a part of the screen, as long as somebody holds it.
class WebView : public Counted {
 public:
  virtual void request(const std::string& url) = 0;
  virtual void remove() = 0;
};

/// A game's page in the store that the player uses.
struct AppStorePopup {
  std::string appId{}, packageName{}, nookAppEAN{};
  std::vector<std::string> supportedStores{};
};

/// What the system itself shows over the program, from bottom to top: text inputs, web views, the activity indicator
/// and alerts.
class NativeInterface {
 public:
  explicit NativeInterface(bool isFake);
  ~NativeInterface();

  /// Shows a question and returns at once. The listener hears the answer later, if it cares for it. One alert shows at
  /// a time, the others wait; it takes all touches and keys, and Escape cancels it.
  using AlertListener = Callback<const AlertEvent&>;
  void showAlert(const std::string& title, const std::string& message, std::vector<std::string> buttons,
                 AlertListener listener = {});

  struct OpenAlert {
    std::string title, message;
    std::vector<std::string> buttons;
  };
  /// The alert that shows now; nullptr when there is none.
  const OpenAlert* alert() const;
  /// Answers it with a button from 1, or cancels it with 0. False when there is no such button.
  bool answerAlert(int button);

  /// Blocks touches and keys of the program, not those of alerts. Not counted: one call takes it away.
  EntryPoint<void(bool isShown)> setActivityIndicator;
  bool isActivityIndicatorShown() const;

  /// Hands an address with a scheme to the system. Whether it opened.
  bool openUrl(const std::string& url);
  /// Takes addresses in the system's place.
  std::function<bool(const std::string& url)> fakeOpenUrl;

  /// The listener hears each request and answers whether it loads.
  using WebRequestListener = std::function<Value(WebRequestEvent&)>;
  Ref<WebView> newWebView(const Bounds& place, WebRequestListener listener);
  /// Makes them in the system's place. Without a browser, no page can be loaded.
  std::function<Ref<WebView>(const Bounds& place, WebRequestListener listener)> fakeWebView;
  /// Whether it was shown.
  bool showAppStorePopup(const AppStorePopup& popup) { return fakeAppStorePopup && fakeAppStorePopup(popup); }
  bool canShowRatingPopup() const { return hasFakeRatingPopup; }
  /// A window with a mail that the player can change and send; `mail` holds "to", "subject", "body" and "attachment".
  bool canShowMail() const { return static_cast<bool>(fakeMail); }
  bool showMail(const Record& mail) { return fakeMail && fakeMail(mail); }

  // Desktops have none of these. A function here shows them in the system's place, and answers whether it did.
  std::function<bool(const AppStorePopup&)> fakeAppStorePopup;
  std::function<bool(const Record& mail)> fakeMail;
  bool hasFakeRatingPopup = false;

  void setStatusBarVisible(bool isVisible) { (void)isVisible; }
  /// Hides the status bar and the navigation bar until the player draws them in. Desktops have none.
  EntryPoint<void()> hideSystemBars{[] {}};

  /// How the device is held.
  const std::unique_ptr<Motion> motion;

  /// Those that show; a program makes them itself.
  const std::unique_ptr<TextInputs> inputs;
  /// The one that takes what is typed now; none while an alert or the activity indicator lies over it.
  Ref<TextInput> typedInto() const;

  /// Calls the function at the start of the next frame: services of the system never answer inside the call that asks.
  void answerLater(std::function<void()> answer);

  // --- for the engine ---
  void update();
  /// Lets go of all alerts and answers.
  void endAll();
  void draw(Canvas& canvas);
  /// Whether it took the touch or the key, so that the program must not see it.
  bool takeTouch(TouchPhase phase, Point place);
  bool takeKey(const std::string& keyName, const std::string& phase);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts;
};
