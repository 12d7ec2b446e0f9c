#pragma once

#include <set>
#include <string>

#include "QVAsyncData.h"
#include "QVFB.h"

struct QVFBServiceParams {
  std::string filename = "qvfbservice.json";
  SignalPath notificationsPrefix = {"kFacebookService"};  ///< put before the names of what has changed
  bool shouldNotifyNils = true;                           ///< also tells that something is gone
};

struct ServicePictureParams {
  std::string userId{};            ///< empty is the player
  double width = 40, height = 40;  ///< in content units
};

/// What is known of the player on the social network: "userInfo", "friendsList", "pictures" by user, and
/// "inboundRequests". Screens listen to its notifications and ask it for news; the last state is there at once after a
/// restart.
///
///     network = make<QVFBService>();
///     QVNotification->register_("kFacebookService", *this, &FriendsList::show);   // every value, with its name
///     network->start();
///     network->connect();
///
/// "loggedIn" tells of the session. Nothing happens before `start` and after `stop`; what fails leaves the old values.
class QVFBService : public Counted {
 public:
  using Params = QVFBServiceParams;
  explicit QVFBService(const Params& params);
  QVFBService() : QVFBService(Params()) {}

  /// Finds the saved values again. All are announced: first as gone, then those that are there.
  void start();
  /// Saves everything, and announces that it is gone.
  void stop();
  bool isActive() const { return active; }

  void connect();
  void disconnect();
  /// Announces everything as it is now.
  void broadcastCurrentState();

  void fetchUserInfo();
  void fetchUserFriendsList(const std::set<std::string>& fields = {});
  void fetchPicture(const ServicePictureParams& params);
  /// With the filter, a sender's requests that say the same count once; the others are deleted at the network too.
  void fetchInboundRequests(bool filterDuplicatedRequests = false);

  void sendRequest(const Record& request, const DocumentCallback& callback = {});
  void deleteRequest(const Value& request, const DocumentCallback& callback = {}, bool doNotDeleteLocal = false);
  void deleteAllInboundRequests();

  // For whoever logs in or out elsewhere.
  void onFacebookLogin(const SocialEvent& result);
  void onFacebookLogout();

  const Ref<QVAsyncData> asyncData;

 private:
  /// Keeps an answer away from a service that has stopped or gone.
  template <class Receive>
  auto whileActive(Receive receive) {
    return [this, self = Weak<QVFBService>(this), receive = std::move(receive)](const auto& answer) {
      const Ref<QVFBService> living = self.lock();
      if (living && active) receive(answer);
    };
  }
  void store(const std::string& key, const Value& value);
  std::string playerId() const;
  void storePicture(const ServicePictureParams& asked, const SocialPicture& picture);
  void deleteDuplicates(std::vector<Value>& requests);
  void storeRequests(const std::vector<Value>& requests);

  bool active = false;
};
