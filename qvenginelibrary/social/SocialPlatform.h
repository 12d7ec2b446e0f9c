#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Callback.h"
#include "Value.h"

/// What the social network answers, or how the session has changed.
struct SocialEvent {
  std::string type{};   ///< "session", "request" or "dialog"; empty when nobody there was asked
  std::string phase{};  ///< of a session: "login", "logout", "loginFailed" or "loginCancelled"
  bool isError = false;
  Value response{};  ///< the text of the answer; whoever understands it puts what it says in its place
  std::string token{};
  Value expiration{};
  std::optional<double> request{};  ///< the number of the request that is answered; not every platform tells

  struct Reason {
    std::string code{}, message{};
  };
  std::optional<Reason> error{};
};

/// Hears what came of a request, once.
using SocialCallback = Callback<const SocialEvent&>;

enum class SocialRequestType { FB_LOGIN = 1, FB_LOGOUT, FB_REQUEST, FB_SHOW_DIALOG };

/// One exchange with the network. Which fields count depends on the type.
struct SocialRequest {
  SocialRequestType type = SocialRequestType::FB_REQUEST;
  std::string path{};        ///< in the network's graph, with its query
  std::string httpMethod{};  ///< empty is the platform's usual one
  std::string action{};      ///< the kind of dialogue
  Record params{};
  std::vector<std::string> permissions{};  ///< a player who has not given them is asked for them
  std::string analytics{};                 ///< the name under which it is counted; empty is not at all
  bool blockInterface = false;             ///< shows the activity indicator until there is an answer
  bool queuePush = false;                  ///< goes before all others that wait
  bool cleanbuffer = false;                ///< forgets what earlier answers have left
  bool callsBackLast = false;              ///< the next request goes out before the callback is called
  /// Puts what a good answer means in its place; false means that there is more to come.
  std::function<bool(SocialEvent& answer)> processResponse{};
  SocialCallback callback{};
};

/// The user who is logged in, for the network.
inline constexpr char kPlayer[] = "me";

/// The text of the answer, as the network sent it.
std::string textOf(const SocialEvent& event);
/// Whether the event is one that such a request waits for.
bool isAnswerTo(const SocialRequest& request, const SocialEvent& event);
/// Whether the event says that there is no session any more, or none yet.
bool hasClosedSession(const SocialEvent& event);
/// All of it but its functions, for the console.
Record recordOf(const SocialRequest& request);

/// The system's own client of the social network, as the plug-in "facebook", or the host's on Windows Phone. It opens
/// sessions, carries requests and shows the network's dialogues. Where a build has none, every login fails.
///
/// Answers always come later, to the listener of the last login. They may carry the number of the request.
class SocialPlatform {
 public:
  static constexpr char kPlugIn[] = "facebook";
  using Listener = Callback<SocialEvent&>;

  SocialPlatform();

  void login(const std::string& appId, Listener listener, const std::vector<std::string>& permissions,
             double number = 0);
  void logout(double number = 0) const;
  /// Asks for a path of the network's graph. Without a method, the platform takes its usual one.
  void request(const std::string& path, const std::string& httpMethod, const Record& params, double number = 0) const;
  void showDialog(const std::string& action, const Record& params, double number = 0) const;

  /// Does whichever of these the request asks for. The application and the listener are those of a login.
  void send(const SocialRequest& request, const std::string& appId, Listener listener);
  /// Whether the event answers an earlier request than the one that was sent last.
  bool isLate(const SocialEvent& event) const { return event.request && *event.request != lastNumber; }

 private:
  template <class... Given>
  void call(const char* operation, const SocialEvent& refusal, const Given&... arguments) const;

  Value operations;
  Listener listening;
  double lastNumber = 0;
};

/// Adds a page of a long answer to what was gathered of it: the entries of its `data` that have all fields of the
/// filters with their values, or the fields of a `data` that is no list. Answers the path of the next page in the
/// graph; empty after the last one, and where the address of the next leads elsewhere.
std::string gatherPage(const Record& page, const Record& filters, const std::string& graphAddress, Record gathered);

/// The text without the tokens that give access to a player's account. Whatever is printed or reported passes here.
std::string maskTokens(std::string text, const std::string& knownToken = {});
