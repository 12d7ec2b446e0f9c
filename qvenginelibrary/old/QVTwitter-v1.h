#pragma once

#include "Twitter-v1.h"

struct TwitterResult {
  bool isError = false;
  std::string message{};  ///< of some failures
  bool expected = false;  ///< the player has been told why it failed
};
using TwitterCallback = Callback<const TwitterResult&>;

struct TwitterLoginParams {
  bool skipRestore = false;  ///< has the player log in anew
  TwitterCallback callback{};
};

struct TwitterRestoreParams {
  bool backgroundRequest = false;  ///< without the activity indicator
  TwitterCallback callback{};
};

/// The first version of `QVTwitter`: it posts by itself, once the player has logged in and agreed to the message. The
/// login outlives the program where the system has a keyring.
class MicroblogV1 : public Counted {
 public:
  /// With the token that was stored, if the service still takes it; else on a page of the service.
  void login(const TwitterLoginParams& params = {});
  /// Only with the token that was stored.
  void restoreSavedAccessToken(const TwitterRestoreParams& params = {});
  void logout(const TwitterCallback& callback = {});
  bool isLoggedIn() const { return !accessToken.token.empty(); }
  /// The player's name there; empty when nobody is logged in.
  const std::string& getScreenName() const { return screenName; }

  /// Logs in before, if need be.
  void tweet(const std::string& message, const TwitterCallback& callback = {});

 private:
  struct AccessToken {
    std::string token{}, secret{};
    bool isWhole() const { return !token.empty() && !secret.empty(); }
    std::string text() const;  ///< as it is stored
  };

  void loginOnPage(const TwitterCallback& callback);
  void readToken(const std::function<void(const AccessToken&)>& receive);
  void storeToken(const std::optional<AccessToken>& token) const;
  void moveIntoKeyring(const AccessToken& token) const;
  void checkToken(const AccessToken& token,
                  const std::function<void(const std::optional<std::string>&)>& receive) const;
  void send(const AccessToken& token, TwitterRequest request) const;

  void confirm(const std::string& message, const TwitterCallback& callback);
  void post(const std::string& message, const TwitterCallback& callback) const;
  void reportError(const std::string& description) const;

  AccessToken accessToken;
  std::string screenName;
  int logouts = 0;
};

inline constexpr Handle<MicroblogV1> QVTwitter_v1{"qvenginelibrary.old.QVTwitter-v1"};
