#include "HostServices.h"

#include "Application.h"
#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "WindowsPhoneHost.h"

Value newRateWrapper() {
  return Record{{"rate", [] { return askHost("WP8-rateApp"); }}};
}

Value newSystemInfoWrapper() {
  return Record{{"getAnonId", [] { return askHost("WP8-getAnonId"); }}};
}

Value newWPShareWrapper() {
  return Record{{"share", [](Value, Record options) {
                   return askHost("WP8-QVShare", {{"message", options["message"]},
                                                  {"url", options["url"]},
                                                  {"filename", options["image"]["filename"].get("")}});
                 }}};
}

// --- notifications ---------------------------------------------------------------------------------------------------

namespace {

Value scheduleNotification(Value time, Record options) {
  check(time.isNumber() || time.isRecord(),
        std::string("Invalid first argument to WPLocalNotifications.scheduleNotification: "
                    "expected either number or table, got ") +
            time.kind());
  return askHost("WP8-scheduleNotification", {{time.isNumber() ? "secondsFromNow" : "coordinatedUniversalTime", time},
                                              {"alert", options["alert"]},
                                              {"title", QVBuildSettingsInfo->appName}});
}

}  // namespace

Value newWPLocalNotifications() {
  return Record{{"scheduleNotification", scheduleNotification},
                {"cancelNotification", [](Value notification) {
                   return askHost("WP8-cancelNotification", {{"notificationId", notification}});
                 }}};
}

// --- the social network ----------------------------------------------------------------------------------------------

namespace {

constexpr char kLogin[] = "WP8-WPFacebookWrapper.login", kListener[] = "WP8-WPFacebookWrapper.listener";

/// Everything is answered to the listener of the last login.
class SocialHost : public Counted {
 public:
  Value login(const Value& appId, Callable listener, const Value& permissions) {
    app().events.removeListener(current);
    current = listenToHost(kListener, std::move(listener));
    if (!hostServes(kLogin)) {
      app().native.answerLater([] { askHost(kListener, {{"type", "session"}, {"phase", "loginFailed"}}); });
    }
    return askHost(kLogin, {{"appId", appId}, {"permissions", permissions}});
  }

 private:
  ListenerId current = ListenerId::kNone;
};

}  // namespace

Value newWPFacebookWrapper() {
  return Record{{"login",
                 [host = make<SocialHost>()](Value appId, Callable listener, Value permissions) {
                   return host->login(appId, std::move(listener), permissions);
                 }},
                {"logout", [] { return askHost("WP8-WPFacebookWrapper.logout"); }},
                {"request",
                 [](Value path, Value httpMethod, Value params) {
                   return askHost("WP8-WPFacebookWrapper.request",
                                  {{"path", path}, {"httpMethod", httpMethod}, {"params", params}});
                 }},
                {"showDialog", [](Value action, Value params) {
                   return askHost("WP8-WPFacebookWrapper.showDialog", {{"action", action}, {"params", params}});
                 }}};
}
