#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "QVFBConfig.h"
#include "QVPausableTimer.h"
#include "SocialPlatform.h"

/// In what the versions of the client differ.
struct SocialManners {
  std::vector<std::string> basicPermissions = {"public_profile"};  ///< what every player is asked for
  std::vector<std::string> loginPermissions = basicPermissions;    ///< and who logs in without saying for what
  std::map<std::string, std::string> furtherPermissions{};         ///< what an operation needs beside the basic ones
  double timeoutTime = 30000;   ///< how long an answer may take, unless the game says so
  bool dialogsTimeOut = false;  ///< else they wait for the player
  bool asksAgain = false;       ///< asks for permissions until the player gives them, not just once
  bool printsErrors = false;    ///< of callbacks, even where nobody looks for faults
};

struct SocialLoginParams {
  std::vector<std::string> permissions{};  ///< none are the usual ones
  bool blockInterface = false;
  SocialCallback callback{};  ///< hears which permissions were given, or the failure
};

struct PermissionsParams {
  std::string userId = kPlayer;
  bool invalidateCache = false;  ///< asks anew
  bool queuePush = false;
  SocialCallback callback{};
};

/// Speaks to the social network, one request at a time. The others wait for their turn. It logs in before the first
/// one, and asks the player for the permissions that a request needs. Every callback is called exactly once.
///
/// An answer that does not come in time is a failure. Dialogues wait for the player.
class SocialClient : public Counted {
 public:
  explicit SocialClient(SocialManners manners);
  ~SocialClient() override;

  virtual void login(const SocialLoginParams& params = {});
  virtual void logout(const SocialCallback& callback = {});
  /// Whether a session is open now.
  virtual bool isLoggedIn() const { return fbLoggedIn; }
  /// Whether the player logged in, in this run or an earlier one, and has not logged out since.
  virtual bool didLogin();
  void getPermissions(const PermissionsParams& params);

  struct Authorisation {
    std::string accessToken{};
    Value expirationDate{};
  };
  Authorisation userAuth;

  /// Logs in again if the player was logged in when the game ended.
  void reconnect();

  virtual void makeRequest(SocialRequest request);

 protected:
  /// Of an operation by its name. One that is not listed needs none.
  std::vector<std::string> getPermissionsForRequest(const std::string& operation) const;
  virtual bool hasPermissionsForRequest(const std::string& operation) const;
  bool hasPermissions(const std::vector<std::string>& names) const;

  // What requests put into `processResponse`.

  /// The document that the text of the answer holds.
  static bool processResponse(SocialEvent& answer);
  /// Its `data`, gathered over all pages. The filters are fields that entries must have, with their values.
  bool processResponseDataWithFilters(SocialEvent& answer, const Record& filters);
  std::function<bool(SocialEvent&)> processResponseData(const Record& filters = {});
  /// What a dialogue answers when something was posted. Otherwise the player has closed it.
  static bool processPostToWallResponse(SocialEvent& answer);

  /// Calls a function later if this client is still there. Nobody else can cancel it.
  Ref<PausableTimerHandle> callAfter(double delay, std::function<void()> function);

  /// Which permissions the answer to that question names, and whether the player gave them.
  virtual std::map<std::string, bool> extractPermissions(const Record& data) const;
  /// Hears what the network says without being asked for it.
  virtual void takeUnasked(SocialEvent&) {}
  /// Counts what the network refused, by the label of the request; and that a session has ended.
  virtual void reportRefusal(const SocialEvent& event, const std::string& label) const;
  void reportError(const std::string& description) const;
  void changeSession(const SocialEvent& event);
  /// The request that waits for an answer has failed.
  void endWithoutAnswer();

  const QVFBConfig config;
  /// Where the pictures of users lie, by user and by the kind of picture.
  std::map<std::string, std::map<std::string, std::string>> pictureAddresses;

 private:
  struct Pending;

  void submit(const Ref<Pending>& pending);
  void wait(const Ref<Pending>& pending);
  void send(const Ref<Pending>& pending);
  void openSessionFor(const Ref<Pending>& pending);
  SocialCallback submitAfterLogin(const Ref<Pending>& pending);
  void failRequest(const Ref<Pending>& pending);
  void finishCurrentRequest(const SocialEvent& answer);
  void call(Pending& pending, const SocialEvent& answer) const;

  void fbListener(SocialEvent& event);
  void closeSession(const SocialEvent& event);
  void setCurrentPermissions();
  void takeAnswer(SocialEvent& event);
  void askForNextPage(const std::string& path);

  void startTimeout(Pending& pending);
  void unblockInterface();

  const SocialManners manners;
  SocialPlatform network;
  bool fbLoggedIn = false;
  std::map<std::string, bool> currentPermissions;       ///< whether the player gave them, as far as he was asked
  std::map<std::string, SocialEvent> permissionsCache;  ///< by user
  Ref<Pending> currentRequest;
  std::deque<Ref<Pending>> requestQueue;  ///< the next one is at its end
  Record responseDataBuffer;
  bool shouldUnblockInterface = false;
};
