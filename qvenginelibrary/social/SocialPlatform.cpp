#include "SocialPlatform.h"

#include <algorithm>
#include <cctype>

#include "Modules.h"
#include "NativeInterface.h"
#include "PlugIns.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVFBConfig.h"

namespace {

using enum SocialRequestType;

constexpr std::string_view kMask = "***";
constexpr const char* kTokenNames[] = {"access_token", "oauth_token", "oauth_token_secret", "oauth_verifier"};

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

bool matches(const Value& entry, const Record& filters) {
  return std::ranges::all_of(filters.entries(),
                             [&](const auto& filter) { return entry[filter.first] == filter.second; });
}

/// The path that the next page has in the graph; empty for an address that leads elsewhere.
std::string pathOfPage(const std::string& address, std::string graph) {
  if (graph.empty()) return {};
  if (graph.back() != '/') graph += '/';
  if (!address.starts_with(graph)) return {};
  std::string path = address.substr(graph.size());
  const bool hasVersion = path.size() > 1 && path[0] == 'v' && std::isdigit(static_cast<unsigned char>(path[1]));
  if (hasVersion) path.erase(0, std::min(path.find('/'), path.size() - 1) + 1);
  return path;
}

/// The value that follows each mention of the name.
void maskValuesOf(std::string_view name, std::string& text) {
  constexpr std::string_view kBetween = "\"'\\ =:", kAfter = "\"'\\ &,;}\r\n\t";
  for (std::size_t at = 0; (at = text.find(name, at)) != std::string::npos;) {
    const std::size_t nameEnd = at + name.size();
    at = std::min(text.find_first_not_of(kBetween, nameEnd), text.size());
    if (text.find_first_of("=:", nameEnd) >= at) continue;  // no value follows
    text.replace(at, std::min(text.find_first_of(kAfter, at), text.size()) - at, kMask);
    at += kMask.size();
  }
}

}  // namespace

QVFBConfig socialNetworkConfiguration() {
  if (const auto configured = gameConfiguration<QVFBConfig>("QVFBConfig")) return *configured;
  const QVFBConfig* const common = configQVFB.find();
  return common ? *common : QVFBConfig();
}

// --- requests and their answers ------------------------------------------------------------------------------------

std::string textOf(const SocialEvent& event) { return event.response.isAbsent() ? "" : event.response.toText(); }

bool isAnswerTo(const SocialRequest& request, const SocialEvent& event) {
  const SocialRequestType type = request.type;
  return event.type == (type == FB_REQUEST ? "request" : type == FB_SHOW_DIALOG ? "dialog" : "session");
}

bool hasClosedSession(const SocialEvent& event) {
  return event.phase == "logout" || event.phase == "loginFailed" || event.phase == "loginCancelled";
}

Record recordOf(const SocialRequest& request) {
  return {{"type", static_cast<int>(request.type)},
          {"path", maskTokens(request.path)},
          {"httpMethod", request.httpMethod},
          {"action", request.action},
          {"params", request.params},
          {"permissions", Record::list(std::vector<Value>(request.permissions.begin(), request.permissions.end()))},
          {"analytics", request.analytics},
          {"blockInterface", request.blockInterface},
          {"queuePush", request.queuePush},
          {"cleanbuffer", request.cleanbuffer}};
}

std::string gatherPage(const Record& page, const Record& filters, const std::string& graphAddress, Record gathered) {
  const Record data = page["data"].get(Record());
  const bool isList = data.length() > 0;
  for (const auto& [key, entry] : data.entries()) {
    if (!isList) {
      gathered.set(key, entry);
    } else if (matches(entry, filters)) {
      gathered.append(entry);
    }
  }
  return pathOfPage(page["paging"]["next"].get(""), graphAddress);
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
  call("login", {.type = "session", .phase = "loginFailed", .request = number}, appId.empty() ? Value() : Value(appId),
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

void SocialPlatform::send(const SocialRequest& asked, const std::string& appId, Listener listener) {
  const double number = ++lastNumber;
  switch (asked.type) {
    case FB_LOGIN:
      return login(appId, std::move(listener), asked.permissions, number);
    case FB_LOGOUT:
      return logout(number);
    case FB_REQUEST:
      return request(asked.path, asked.httpMethod, asked.params, number);
    case FB_SHOW_DIALOG:
      return showDialog(asked.action, asked.params, number);
  }
}

// --- secrets -------------------------------------------------------------------------------------------------------

std::string maskTokens(std::string text, const std::string& knownToken) {
  for (std::size_t at = 0; !knownToken.empty() && (at = text.find(knownToken, at)) != std::string::npos;) {
    text.replace(at, knownToken.size(), kMask);
    at += kMask.size();
  }
  for (const char* name : kTokenNames) maskValuesOf(name, text);
  return text;
}
