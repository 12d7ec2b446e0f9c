#include "SocialPlatform.h"

#include "Modules.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVFBConfig.h"

namespace {

constexpr char kWindowsPhoneHost[] = "qvenginelibrary.QVWPWrappers.WPFacebookWrapper";

Value findOperations() {
  if (!platform->winphone) return app().plugIns.find(SocialPlatform::kPlugIn);
  return app().modules.isKnown(kWindowsPhoneHost) ? app().modules.require(kWindowsPhoneHost) : Value();
}

SocialEvent eventOf(const Value& sent) {
  SocialEvent event{.type = sent["type"].get(""),
                    .phase = sent["phase"].get(""),
                    .isError = sent["isError"].holds(),
                    .response = sent["response"],
                    .token = sent["token"].get(""),
                    .expiration = sent["expiration"],
                    .request = sent["request"].as<double>()};
  if (const Value& error = sent["error"]; error.isRecord()) {
    event.error = {.code = error["code"].isAbsent() ? "" : error["code"].toText(), .message = error["message"].get("")};
  }
  return event;
}

}  // namespace

QVFBConfig socialNetworkConfiguration() {
  if (const auto configured = gameConfiguration<QVFBConfig>("QVFBConfig")) return *configured;
  const QVFBConfig* const common = configQVFB.find();
  return common ? *common : QVFBConfig();
}

// --- the four operations -------------------------------------------------------------------------------------------

SocialPlatform::SocialPlatform() : operations(findOperations()) {}

/// What the platform lacks is refused in its place.
template <class... Given>
void SocialPlatform::call(const char* operation, const SocialEvent& refusal, const Given&... arguments) const {
  if (const auto called = operations[operation].as<Callable>()) {
    (*called)(arguments...);
  } else {
    app().native.answerLater([listener = listening, refusal = SocialEvent(refusal)]() mutable { listener(refusal); });
  }
}

void SocialPlatform::login(const std::string& appId, Listener listener, const std::vector<std::string>& permissions,
                           double number) {
  listening = std::move(listener);
  Record names;
  for (const std::string& permission : permissions) names.append(permission);
  call("login", {.type = "session", .phase = "loginFailed", .request = number}, appId,
       Callable([heard = listening](const Value& sent) {
         SocialEvent event = eventOf(sent);
         heard(event);
       }),
       names, number);
}

void SocialPlatform::logout(double number) const {
  call("logout", {.type = "session", .phase = "logout", .request = number}, number);
}

void SocialPlatform::request(const std::string& path, const std::string& httpMethod, const Record& params,
                             double number) const {
  const Value method = httpMethod.empty() ? Value() : Value(httpMethod);
  call("request", {.type = "request", .isError = true, .request = number}, path, method, params, number);
}

void SocialPlatform::showDialog(const std::string& action, const Record& params, double number) const {
  // Platforms also take a function to call. The listener hears the same, and twice would be once too often.
  const Callable unheard([] {});
  call("showDialog", {.type = "dialog", .isError = true, .request = number}, action, params, unheard, number);
}

// --- secrets -------------------------------------------------------------------------------------------------------

std::string maskTokens(std::string text, const std::string& knownToken) {
  constexpr std::string_view kMask = "***", kName = "access_token";
  constexpr std::string_view kBetween = "\"'\\ =:", kAfter = "\"'\\ &,;}\r\n\t";
  for (std::size_t at = 0; !knownToken.empty() && (at = text.find(knownToken, at)) != std::string::npos;) {
    text.replace(at, knownToken.size(), kMask);
    at += kMask.size();
  }
  for (std::size_t at = 0; (at = text.find(kName, at)) != std::string::npos;) {
    const std::size_t nameEnd = at + kName.size();
    at = std::min(text.find_first_not_of(kBetween, nameEnd), text.size());
    if (text.find_first_of("=:", nameEnd) >= at) continue;  // no value follows
    text.replace(at, std::min(text.find_first_of(kAfter, at), text.size()) - at, kMask);
    at += kMask.size();
  }
  return text;
}
