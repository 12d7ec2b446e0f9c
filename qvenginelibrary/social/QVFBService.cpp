#include "QVFBService.h"

#include <algorithm>

#include "Console.h"
#include "Json.h"
#include "NativeSharing.h"
#include "QVAnalytics.h"
#include "QVTable.h"
#include "QVUtil.h"

namespace {

constexpr char kUserInfo[] = "userInfo", kFriendsList[] = "friendsList", kPictures[] = "pictures";
constexpr char kInboundRequests[] = "inboundRequests", kLoggedIn[] = "loggedIn";
constexpr char kHitCategory[] = "QV-FacebookService";

QVAsyncData::Params dataOf(const QVFBServiceParams& params) {
  QVAsyncData::Params data{.filename = params.filename,
                           .notificationsPrefix = params.notificationsPrefix,
                           .shouldNotifyNils = params.shouldNotifyNils,
                           .staticFields = true};
  for (const char* key : {kUserInfo, kFriendsList, kPictures, kInboundRequests}) {
    data.dataNotifications.emplace(key, SignalPath{std::string(key)});
  }
  return data;
}

bool isSame(const Value& first, const Value& second) {
  if (first.isRecord() && second.isRecord()) return equals(*first.as<Record>(), *second.as<Record>());
  return first == second;
}

}  // namespace

QVFBService::QVFBService(const Params& params) : asyncData(make<QVAsyncData>(dataOf(params))) {}

void QVFBService::start() {
  active = true;
  asyncData->restoreLocalData();
}

/// Whoever hears of it may stop the service again, or let go of it.
void QVFBService::stop() {
  if (std::exchange(active, false)) asyncData->hibernateData();
}

// --- the session ---------------------------------------------------------------------------------------------------

void QVFBService::connect() {
  if (!active) return;
  QVFB->login({.callback = whileActive([this](const SocialEvent& result) { onFacebookLogin(result); })});
}

void QVFBService::disconnect() {
  if (active) QVFB->logout(whileActive([this](const SocialEvent&) { onFacebookLogout(); }));
}

void QVFBService::onFacebookLogin(const SocialEvent& result) {
  if (!active) return;
  if (!result.isError) {
    fetchUserInfo();
    QVAnalytics->sendEventHit({.category = kHitCategory, .action = "Just Connected"});
  }
  asyncData->notifyWithPrefix({kLoggedIn}, !result.isError, kLoggedIn);
}

void QVFBService::onFacebookLogout() {
  if (!active) return;
  const Ref<QVFBService> alive(this);
  asyncData->clearLocalDataAndSave();
  asyncData->notifyWithPrefix({kLoggedIn}, false, kLoggedIn);
  QVAnalytics->sendEventHit({.category = kHitCategory, .action = "Just Disconnected"});
}

void QVFBService::broadcastCurrentState() {
  if (!active) return;
  const Ref<QVFBService> alive(this);
  if (const auto pictures = asyncData->getLocalData(kPictures).as<Record>()) {
    Record present;
    for (const auto& [user, picture] : pictures->entries()) {
      if (app().files.exists(picture["filename"].get(""), Directory::kTemporary)) present.set(user, picture);
    }
    asyncData->writeLocalDataAndSave(kPictures, present);
  }
  asyncData->notifyAllCurrentData();
}

// --- news ----------------------------------------------------------------------------------------------------------

/// What has failed is absent, and what is empty tells nothing; but a player may have no friends here.
void QVFBService::store(const std::string& key, const Value& value) {
  if (!active) return;  // whoever heard of an earlier value may have stopped it
  const auto record = value.as<Record>();
  const bool isEmpty = record && record->isEmpty() && key != kFriendsList;
  if (!value.isAbsent() && !isEmpty && !value["isError"].holds()) asyncData->writeLocalDataAndSave(key, value);
}

void QVFBService::fetchUserInfo() {
  if (!active) return;
  QVFB->getUserInfo({.callback = whileActive([this](const Value& user) { store(kUserInfo, user); })});
}

void QVFBService::fetchUserFriendsList(const std::set<std::string>& fields) {
  if (!active) return;
  QVFB->getUserFriendsWithApp(
      {.fields = fields, .callback = whileActive([this](const Value& friends) { store(kFriendsList, friends); })});
}

void QVFBService::fetchPicture(const ServicePictureParams& params) {
  if (!active) return;
  const std::string user = params.userId.empty() ? playerId() : params.userId;
  QVFB->getPicture({.userId = user.empty() ? kPlayer : user,
                    .requestParams = {{"width", params.width}, {"height", params.height}},
                    .callback = whileActive([this, params](const std::optional<SocialPicture>& picture) {
                      if (picture) storePicture(params, *picture);
                    })});
}

std::string QVFBService::playerId() const {
  const Value& id = asyncData->getLocalData(kUserInfo)["id"];
  return id.isAbsent() ? std::string() : id.toText();
}

void QVFBService::storePicture(const ServicePictureParams& asked, const SocialPicture& picture) {
  Record pictures = asyncData->getLocalData(kPictures).get(Record());
  pictures.set(asked.userId.empty() ? playerId() : asked.userId,
               Record{{"filename", picture.filename},
                      {"directory", directoryName(picture.baseDirectory)},
                      {"width", asked.width},
                      {"height", asked.height}});
  store(kPictures, pictures);
}

// --- what other players have sent ----------------------------------------------------------------------------------

void QVFBService::fetchInboundRequests(bool filterDuplicatedRequests) {
  if (!active) return;
  QVFB->getReceivedRequests({.callback = whileActive([this, filterDuplicatedRequests](const Value& received) {
                               std::vector<Value> requests = received.get(Record()).items();
                               if (filterDuplicatedRequests) deleteDuplicates(requests);
                               storeRequests(requests);
                             })});
}

/// A sender's request that says the same as an earlier one. What cannot be read says nothing.
void QVFBService::deleteDuplicates(std::vector<Value>& requests) {
  std::vector<std::pair<Value, Value>> known;  // senders and what they said
  std::vector<std::size_t> duplicates;
  for (std::size_t i = 0; i < requests.size(); ++i) {
    const std::pair said(requests[i]["from"]["id"], decodeJson(requests[i]["data"].get("")).value_or(Value()));
    if (said.second.isAbsent()) continue;
    const auto isAlike = [&](const auto& earlier) {
      return earlier.first == said.first && isSame(earlier.second, said.second);
    };
    if (std::ranges::any_of(known, isAlike)) {
      duplicates.push_back(i);
    } else {
      known.push_back(said);
    }
  }
  while (!duplicates.empty()) {
    const auto duplicate = requests.begin() + static_cast<std::ptrdiff_t>(duplicates.back());
    duplicates.pop_back();
    deleteRequest(*duplicate, [request = *duplicate](const Value& answer) {
      if (!answer.isAbsent()) return;
      app().console.print("Delete request ERROR");
      printTable(request);
    });
    requests.erase(duplicate);
  }
}

/// Those that carry nothing are deleted.
void QVFBService::storeRequests(const std::vector<Value>& requests) {
  Record kept;
  for (const Value& request : requests) {
    if (request["data"].isAbsent()) {
      deleteRequest(request);
    } else {
      kept.append(request);
    }
  }
  store(kInboundRequests, kept);
}

void QVFBService::sendRequest(const Record& request, const DocumentCallback& callback) {
  if (active) QVFB->showRequestDialog(copy(request), callback);
}

void QVFBService::deleteRequest(const Value& request, const DocumentCallback& callback, bool doNotDeleteLocal) {
  const auto record = request.as<Record>();
  if (!active || !record || record->isEmpty() || request["isError"].holds()) return;
  QVFB->deleteRequest(request, callback);
  if (doNotDeleteLocal || request["id"].isAbsent()) return;
  std::vector<Value> stored = asyncData->getLocalData(kInboundRequests).get(Record()).items();
  const auto found = std::ranges::find_if(stored, [&](const Value& other) { return other["id"] == request["id"]; });
  if (found == stored.end()) return;
  stored.erase(found);
  asyncData->writeLocalDataAndSave(kInboundRequests, Record::list(stored));
}

void QVFBService::deleteAllInboundRequests() {
  if (!active) return;
  const std::vector<Value> stored = asyncData->getLocalData(kInboundRequests).get(Record()).items();
  if (stored.empty()) return;
  for (const Value& request : stored) deleteRequest(request, {}, true);
  asyncData->writeLocalDataAndSave(kInboundRequests, Record());
}
