#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Files.h"
#include "SocialClient.h"

/// Hears a document or a list of the network; absent when there is none.
using DocumentCallback = Callback<const Value&>;

struct WallPostParams {
  QVFBConfig::Post requestParams{};
  std::string analytics = "QV-Post to Wall";
  bool blockInterface = true;
  SocialCallback callback{};  ///< `isError` is false only when the post was made
};

struct PhotoParams {
  Record requestParams{};  ///< what the network's upload takes, such as the `source`
  std::string analytics = "QV-Post Photo to Album";
  bool blockInterface = true;
  SocialCallback callback{};
};

/// A dialogue with what it takes, in the network's own words.
struct SocialDialogParams {
  Record requestParams{};
  std::string analytics{};
  bool blockInterface = false;
  SocialCallback callback{};
};

struct UserParams {
  std::string userId = kPlayer;
  DocumentCallback callback{};
};

struct FriendsParams {
  std::string userId = kPlayer;
  std::set<std::string> fields{};  ///< what to tell of each; none is the network's choice
  Record filters{};                ///< fields that a friend must have, with their values
  bool friendsWithoutApp = false;  ///< those who may be invited, in place of those who play
  DocumentCallback callback{};     ///< hears a record with `isError` when the player doesn't allow it
};

struct ScoreParams {
  double score = 0;
  std::string userId = kPlayer;
  SocialCallback callback{};
};

struct ReceivedRequestsParams {
  std::string userId = kPlayer;
  std::set<std::string> fields{};
  DocumentCallback callback{};
};

/// A picture that was downloaded.
struct SocialPicture {
  std::string filename{};
  Directory baseDirectory = Directory::kTemporary;
};

struct PictureParams {
  std::string userId = kPlayer;
  /// A `type`, or `width` and `height` in content units, and whatever else the network takes for pictures.
  Record requestParams{};
  bool invalidateCache = false;
  Callback<const std::optional<SocialPicture>&> callback{};
};

struct UserPicture {
  Value user{};
  std::optional<SocialPicture> picture{};
};
struct UserListPicturesParams {
  Record userList{};  ///< user records, each with its `id`
  Record requestParams{};
  Callback<const std::vector<UserPicture>&> callback{};
};

/// What players do on the social network.
///
///     QVFB->postToWall({.requestParams = socialNetwork().shareInfo, .callback = [this](const SocialEvent& answer) {
///                         if (!answer.isError) openGate();
///                       }});
class SocialNetwork : public SocialClient {
 public:
  SocialNetwork();

  // --- dialogues ---

  /// Asks the player to publish a post. The callback is called exactly once.
  void postToWall(const WallPostParams& params);
  void postPhotoToWall(const WallPostParams& params) { postToWall(params); }
  void postPhotoToUserAlbum(const PhotoParams& params);
  void showDialog(const SocialDialogParams& params);
  void showMessageDialog(const SocialDialogParams& params);
  /// Of a failure, the `error` of the answer tells the reason.
  void showInviteFriendsWithoutAppDialog(const Record& requestParams, const SocialCallback& callback = {});
  /// Lets the player ask friends for something. The callback hears the text of the answer.
  void showRequestDialog(const Record& requestParams, const DocumentCallback& callback = {});

  // --- people ---

  void getPlatformInfo();
  void getUserInfo(const UserParams& params, const Record& requestParams = {{"fields", "name,first_name,last_name"}});
  void getUserFriends(const FriendsParams& params);
  void getUserFriendsWithApp(const FriendsParams& params) { getUserFriends(params); }
  void getUserFriendsWithoutApp(FriendsParams params);
  virtual void getPicture(const PictureParams& params);
  /// One after the other. The callback hears all users, with or without a picture.
  void getUserListPictures(const UserListPicturesParams& params);

  // --- scores, which the player must have allowed ---

  void setEnableScoreSync(bool enabled, const Callback<bool>& callback = {});
  bool getEnableScoreSync() const;
  /// Does nothing, and calls nobody, while the player does not allow it.
  void setScore(const ScoreParams& params);
  void getScore(const UserParams& params);
  void deleteScore(const ScoreParams& params);

  // --- what other players have sent ---

  void getReceivedRequests(const ReceivedRequestsParams& params);
  /// One that was received, with its `id`. The callback hears the text of the answer.
  void deleteRequest(const Value& request, const DocumentCallback& callback = {});

  /// The maker's page, in the network's own app if the player has it. Desktops have none.
  void openQarvelFBPage() const;

  // The keys of the texts that name the store of this build and its machines.
  static std::string getStoreName();
  static std::string getSupportedDevices();

 protected:
  /// An earlier version of it, which keeps nothing in the settings.
  explicit SocialNetwork(SocialManners manners) : SocialClient(std::move(manners)) {}

  /// Whatever the player has allowed so far: he is asked.
  void postScore(const ScoreParams& params);

 private:
  struct PictureList;
  using RequestBuilder = std::function<SocialRequest(const std::string& token)>;

  void makeRequestWithToken(const char* operation, const RequestBuilder& build, const Callback<>& fail);
  void changeScore(const char* operation, const ScoreParams& params, const std::string& change);
  void downloadPictureURL(const std::string& url, const PictureParams& params);
  std::string nameForPicture(const std::string& url);
  void goOnWith(const Ref<PictureList>& list);

  Record savedData;                                    ///< what the settings keep for us; it is live
  std::map<std::string, SocialPicture> picturesCache;  ///< by address
  std::map<std::string, std::string> pictureNames;     ///< the file of each address
};

inline constexpr Handle<SocialNetwork> QVFB{"qvenginelibrary.QVFB"};

/// The one that this build speaks to; in the simulator it is a fake.
Ref<SocialNetwork> newSocialNetwork();
