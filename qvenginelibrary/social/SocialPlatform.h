#pragma once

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

 private:
  template <class... Given>
  void call(const char* operation, const SocialEvent& refusal, const Given&... arguments) const;

  Value operations;
  Listener listening;
};

/// The text without the tokens that give access to a player's account. Whatever is printed or reported passes here.
std::string maskTokens(std::string text, const std::string& knownToken = {});
