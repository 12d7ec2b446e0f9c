#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "CoverWatch.h"
#include "QVFBConfig.h"
#include "QVPausableTimer.h"
#include "SocialPlatform.h"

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
  std::vector<std::string> permissions{};  ///< a player who has not given them is asked once
  std::string analytics{};                 ///< the name under which it is counted; empty is not at all
  bool blockInterface = false;             ///< shows the activity indicator until there is an answer
  bool queuePush = false;                  ///< goes before all others that wait
  bool cleanbuffer = false;                ///< forgets what earlier answers have left
  /// Puts what a good answer means in its place; false means that there is more to come.
  std::function<bool(SocialEvent& answer)> processResponse{};
  SocialCallback callback{};
};

/// The user who is logged in, for the network.
inline constexpr char kPlayer[] = "me";
/// What every player is asked for.
inline const std::vector<std::string> basicPermissions = {"public_profile"};

struct SocialLoginParams {
  std::vector<std::string> permissions = basicPermissions;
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
/// An answer that does not come in time is a failure. Dialogues wait for the player, until a touch shows that they have
/// gone.
class SocialClient : public Counted {
 public:
  SocialClient();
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
  static std::vector<std::string> getPermissionsForRequest(const std::string& operation);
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

  const QVFBConfig config;
  Record savedData;  ///< what the settings keep for us; it is live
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
  void changeSession(const SocialEvent& event);
  void closeSession(const std::string& phase);
  void setCurrentPermissions();
  void takeAnswer(SocialEvent& event);
  void askForNextPage(const std::string& path);

  void startTimeout(Pending& pending);
  void endWithoutAnswer();
  void unblockInterface();
  void reportError(const std::string& description) const;

  SocialPlatform network;
  bool fbLoggedIn = false;
  std::map<std::string, bool> currentPermissions;       ///< whether the player gave them, as far as he was asked
  std::map<std::string, SocialEvent> permissionsCache;  ///< by user
  Ref<Pending> currentRequest;
  std::deque<Ref<Pending>> requestQueue;  ///< the next one is at its end
  Record responseDataBuffer;
  bool shouldUnblockInterface = false;
  double lastNumber = 0;
  const Ref<CoverWatch> dialogWatch = make<CoverWatch>();
};
