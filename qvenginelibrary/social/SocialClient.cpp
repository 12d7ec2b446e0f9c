#include "SocialClient.h"

#include <algorithm>

#include "Http.h"
#include "Json.h"
#include "QVActivityIndicator.h"
#include "QVAnalytics.h"
#include "QVConfiguration.h"
#include "QVSettings.h"
#include "QVTimer.h"

namespace {

using enum SocialRequestType;

constexpr char kNetwork[] = "Facebook";  // as it is counted
constexpr char kQVFBDidLogin[] = "kQVFBDidLogin";

bool hasLoggedIn(const SocialEvent& answer) {
  return !answer.isError && (answer.phase.empty() || answer.phase == "login");
}

}  // namespace

struct SocialClient::Pending : Counted {
  explicit Pending(SocialRequest asked) : request(std::move(asked)) {}

  SocialRequest request;
  bool requestedPermissions = false;  ///< the player was asked for them
  Ref<PausableTimerHandle> timeoutTimer;
  std::string debugTraceback;  ///< where it was made
};

// --- sessions ------------------------------------------------------------------------------------------------------

SocialClient::SocialClient(SocialManners ways) : config(socialNetworkConfiguration()), manners(std::move(ways)) {}

SocialClient::~SocialClient() = default;

void SocialClient::reconnect() {
  if (didLogin() && !config.dontReconnectOnStart) login();
}

void SocialClient::login(const SocialLoginParams& params) {
  makeRequest({.type = FB_LOGIN,
               .permissions = params.permissions.empty() ? manners.loginPermissions : params.permissions,
               .blockInterface = params.blockInterface,
               .callback = params.callback});
}

void SocialClient::logout(const SocialCallback& callback) { makeRequest({.type = FB_LOGOUT, .callback = callback}); }

bool SocialClient::didLogin() { return QVSettings->read(kQVFBDidLogin, false); }

void SocialClient::getPermissions(const PermissionsParams& params) {
  if (params.invalidateCache) permissionsCache.erase(params.userId);
  if (const auto cached = permissionsCache.find(params.userId); cached != permissionsCache.end()) {
    return params.callback(SocialEvent(cached->second));
  }
  makeRequest({.path = escapeUrl(params.userId) + "/permissions",
               .httpMethod = "GET",
               .queuePush = params.queuePush,
               .cleanbuffer = true,
               .processResponse = processResponseData(),
               .callback = [this, user = params.userId, callback = params.callback](const SocialEvent& answer) {
                 if (!answer.isError && !answer.response.isAbsent()) permissionsCache[user] = answer;
                 callback(answer);
               }});
}

std::vector<std::string> SocialClient::getPermissionsForRequest(const std::string& operation) const {
  const auto further = manners.furtherPermissions.find(operation);
  if (further == manners.furtherPermissions.end()) return {};
  std::vector<std::string> needed = manners.basicPermissions;
  if (!further->second.empty()) needed.push_back(further->second);
  return needed;
}

bool SocialClient::hasPermissionsForRequest(const std::string& operation) const {
  return hasPermissions(getPermissionsForRequest(operation));
}

bool SocialClient::hasPermissions(const std::vector<std::string>& names) const {
  return std::ranges::all_of(names, [&](const std::string& name) {
    const auto asked = currentPermissions.find(name);
    return asked != currentPermissions.end() && asked->second;
  });
}

// --- the queue -----------------------------------------------------------------------------------------------------

void SocialClient::makeRequest(SocialRequest request) {
  const auto pending = make<Pending>(std::move(request));
  if (configQV->debug) pending->debugTraceback = currentStackTrace();
  submit(pending);
}

/// A request comes here again when what it waited for has been done.
void SocialClient::submit(const Ref<Pending>& pending) {
  if (pending->timeoutTimer) pending->timeoutTimer->cancel();
  if (currentRequest) return wait(pending);
  const SocialRequest& request = pending->request;
  if (request.cleanbuffer) responseDataBuffer = Record();
  if (!fbLoggedIn) return openSessionFor(pending);

  const bool needsPermissions = request.type == FB_REQUEST || request.type == FB_SHOW_DIALOG;
  const bool mayAsk = manners.asksAgain || !pending->requestedPermissions;
  if (needsPermissions && mayAsk && !hasPermissions(request.permissions)) {
    pending->requestedPermissions = true;
    return SocialClient::login({.permissions = request.permissions, .callback = submitAfterLogin(pending)});
  }
  if (request.type != FB_SHOW_DIALOG || manners.dialogsTimeOut) startTimeout(*pending);
  send(pending);
}

void SocialClient::wait(const Ref<Pending>& pending) {
  if (pending->request.queuePush) {
    requestQueue.push_back(pending);
  } else {
    requestQueue.push_front(pending);
  }
}

/// The time for an answer is that of the request which needs the session.
void SocialClient::openSessionFor(const Ref<Pending>& pending) {
  startTimeout(*pending);
  send(make<Pending>(
      SocialRequest{.type = FB_LOGIN, .permissions = manners.basicPermissions, .callback = submitAfterLogin(pending)}));
}

SocialCallback SocialClient::submitAfterLogin(const Ref<Pending>& pending) {
  return [this, pending](const SocialEvent& answer) {
    if (!hasLoggedIn(answer)) return failRequest(pending);
    pending->request.queuePush = true;
    submit(pending);
  };
}

void SocialClient::send(const Ref<Pending>& pending) {
  currentRequest = pending;
  const SocialRequest& request = pending->request;
  if (request.blockInterface && request.type != FB_LOGOUT) {
    shouldUnblockInterface = true;
    QVActivityIndicator->setActivityIndicator(true);
  }
  network.send(request, config.appId, [client = Weak<SocialClient>(this)](SocialEvent& event) {
    if (const auto living = client.lock()) living->fbListener(event);
  });
}

void SocialClient::startTimeout(Pending& pending) {
  pending.timeoutTimer = callAfter(config.timeoutTime.value_or(manners.timeoutTime), [this] { endWithoutAnswer(); });
}

Ref<PausableTimerHandle> SocialClient::callAfter(double delay, std::function<void()> function) {
  constexpr bool kIsCancelledWithAll = false;  // or the queue would stand still
  const auto call = [self = Weak<SocialClient>(this), function = std::move(function)] {
    if (const auto living = self.lock()) function();
  };
  return delayedCall(delay, call, kIsCancelledWithAll);
}

void SocialClient::endWithoutAnswer() {
  unblockInterface();
  if (currentRequest) finishCurrentRequest({.isError = true});
}

/// The callback usually runs while its request is still the current one: what it asks for waits, and comes after it.
void SocialClient::finishCurrentRequest(const SocialEvent& answer) {
  const Ref<Pending> finished = currentRequest;
  if (!finished->request.callsBackLast) call(*finished, answer);
  currentRequest = nullptr;
  if (!requestQueue.empty()) {
    const Ref<Pending> next = requestQueue.back();
    requestQueue.pop_back();
    submit(next);
  }
  if (finished->request.callsBackLast) call(*finished, answer);
}

/// For one that never went out.
void SocialClient::failRequest(const Ref<Pending>& pending) {
  const std::string& label = pending->request.analytics;
  if (!label.empty()) reportError("FB-Request Failed (Login Failure): " + label);
  call(*pending, {.isError = true});
}

/// An error in the callback must not hold up the others.
void SocialClient::call(Pending& pending, const SocialEvent& answer) const {
  if (pending.timeoutTimer) pending.timeoutTimer->cancel();
  const SocialCallback callback = std::exchange(pending.request.callback, {});
  try {
    callback(answer);
  } catch (...) {
    if (!configQV->debug && !manners.printsErrors) return;
    app().console.print(maskTokens("Failed on request callback: " + caughtError().message, userAuth.accessToken));
    if (configQV->debug) app().console.print("Requested started at: " + pending.debugTraceback);
  }
}

// --- what the network says -----------------------------------------------------------------------------------------

void SocialClient::fbListener(SocialEvent& event) {
  unblockInterface();
  if (network.isLate(event)) return;
  if (!currentRequest || !isAnswerTo(currentRequest->request, event)) return takeUnasked(event);
  if (event.type == "session") {
    changeSession(event);
    const bool isLogin = currentRequest->request.type == FB_LOGIN;
    event.isError = event.isError || (isLogin && hasClosedSession(event));  // not every platform says so
    finishCurrentRequest(event);
  } else {
    takeAnswer(event);
  }
}

void SocialClient::changeSession(const SocialEvent& event) {
  if (event.phase == "login") {
    fbLoggedIn = true;
    userAuth = {.accessToken = event.token, .expirationDate = event.expiration};
    QVSettings->write(kQVFBDidLogin, true);
    setCurrentPermissions();
  } else if (hasClosedSession(event)) {
    closeSession(event);
  }
}

/// Whoever waits has waited in vain. What is asked for meanwhile comes later, with a login of its own.
void SocialClient::closeSession(const SocialEvent& event) {
  fbLoggedIn = false;
  pictureAddresses.erase(kPlayer);  // the next one may be somebody else
  reportRefusal(event, {});
  for (const Ref<Pending>& waiting : std::exchange(requestQueue, {})) failRequest(waiting);
  QVSettings->write(kQVFBDidLogin, false);
}

/// Whoever logs in hears of it when the permissions are known.
void SocialClient::setCurrentPermissions() {
  const bool isLogin = currentRequest && currentRequest->request.type == FB_LOGIN;
  const SocialCallback callback = isLogin ? std::exchange(currentRequest->request.callback, {}) : nullptr;
  getPermissions({.invalidateCache = true, .queuePush = true, .callback = [this, callback](const SocialEvent& answer) {
                    currentPermissions =
                        extractPermissions(answer.isError ? Record() : answer.response["data"].get(Record()));
                    callback(answer);
                  }});
}

std::map<std::string, bool> SocialClient::extractPermissions(const Record& data) const {
  std::map<std::string, bool> permissions;
  for (const Value& entry : data.items()) {
    const std::string name = entry["permission"].get("");
    if (!name.empty()) permissions[name] = entry["status"].get("") == "granted";
  }
  return permissions;
}

void SocialClient::takeAnswer(SocialEvent& event) {
  const Ref<Pending> answered = currentRequest;
  const SocialRequest& request = answered->request;
  if (event.isError) {
    reportRefusal(event, request.analytics);
    if (configQV->debug) {
      app().console.print(maskTokens("Request failed: " + textOf(event) + ". " + answered->debugTraceback + ": ",
                                     userAuth.accessToken));
    }
    return finishCurrentRequest(event);
  }
  const bool isFinished = !request.processResponse || request.processResponse(event);
  if (!request.analytics.empty() && !event.isError) {
    QVAnalytics->sendSocialHit({.network = kNetwork, .action = request.analytics});
  }
  if (isFinished) finishCurrentRequest(event);
}

void SocialClient::unblockInterface() {
  if (std::exchange(shouldUnblockInterface, false)) QVActivityIndicator->setActivityIndicator(false);
}

void SocialClient::reportRefusal(const SocialEvent& event, const std::string& label) const {
  const bool isSession = event.type == "session";
  const std::string name = isSession ? "Login" : label.empty() ? "Unk" : label;
  reportError("FB-Error (" + name + "): " + (isSession ? event.phase : textOf(event)));
}

void SocialClient::reportError(const std::string& description) const {
  QVAnalytics->sendErrorHit(maskTokens(description, userAuth.accessToken));
}

// --- what answers mean ---------------------------------------------------------------------------------------------

bool SocialClient::processResponse(SocialEvent& answer) {
  answer.response = decodeJson(answer.response.get("")).value_or(Value());
  return true;
}

std::function<bool(SocialEvent&)> SocialClient::processResponseData(const Record& filters) {
  return [this, filters](SocialEvent& answer) { return processResponseDataWithFilters(answer, filters); };
}

bool SocialClient::processResponseDataWithFilters(SocialEvent& answer, const Record& filters) {
  Record document = decodeJson(answer.response.get("")).value_or(Value()).get(Record());
  const std::string next = gatherPage(document, filters, config.graphAddress, responseDataBuffer);
  if (!next.empty()) {
    askForNextPage(next + "&");
    return false;
  }
  document.set("data", responseDataBuffer);
  answer.response = document;
  return true;
}

/// It goes on before anything else.
void SocialClient::askForNextPage(const std::string& path) {
  const Ref<Pending> continued = std::exchange(currentRequest, {});
  continued->request.path = path;
  continued->request.cleanbuffer = false;
  submit(continued);
}

bool SocialClient::processPostToWallResponse(SocialEvent& answer) {
  if (answer.response.get("").find("success?post_id") != std::string::npos) return processResponse(answer);
  answer.isError = true;
  answer.response = "User cancelled";
  return true;
}
