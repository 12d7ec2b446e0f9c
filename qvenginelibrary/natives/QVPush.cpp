#include "QVPush.h"

#include <regex>

#include "Digest.h"
#include "Http.h"
#include "NativeInterface.h"
#include "QVConfiguration.h"

namespace {

constexpr char kWebAddress[] = R"((http://\S+))";
constexpr std::size_t kLongestMessage = 4096;  // as services send them; patterns are not tried on more
constexpr int kViewButton = 2;

/// What the first brackets of the pattern hold; empty when the text has no such thing.
std::string findIn(const std::string& text, const std::string& pattern) {
  std::smatch found;
  return std::regex_search(text, found, std::regex(pattern)) && found.size() > 1 ? found[1].str() : std::string();
}

std::string linkWord(std::string words) {
  for (char& c : words) {
    const auto byte = static_cast<unsigned char>(c);
    c = std::isspace(byte) ? '-' : static_cast<char>(std::tolower(byte));
  }
  return words;
}

}  // namespace

PushMessages::PushMessages() : config(gameConfiguration<QVPushConfig>("QVPushConfig").value_or(QVPushConfig())) {
  check(!config.appKey.empty() && !config.appSecret.empty(), "QVPush needs the keys of an account");
  app().events.addListener("notification", *this, &PushMessages::hear);
}

void PushMessages::hear(const NotificationEvent& notification) {
  if (notification.type == "remoteRegistration" && !notification.token.empty()) registerDevice(notification.token);
  if (notification.type == "remote") receivedNotification(notification);
}

/// The keys never travel in the clear.
void PushMessages::registerDevice(const std::string& token) const {
  if (!config.service.starts_with("https://")) return;
  app().http.request({.url = config.service + "/api/device_tokens/" + escapeUrl(token),
                      .method = "PUT",
                      .headers = {{"Authorization", "Basic " + base64Text(config.appKey + ":" + config.appSecret)}}},
                     {});
}

void PushMessages::receivedNotification(const NotificationEvent& notification) const {
  if (notification.applicationState != "active") return follow(notification.alert);
  app().native.showAlert(
      "Push Alert", notification.alert, {"Close", "View"},
      [self = Ref<const PushMessages>(this), message = notification.alert](const AlertEvent& answer) {
        if (answer.index == kViewButton) self->follow(message);
      });
}

void PushMessages::follow(const std::string& message) const {
  const std::string text = message.substr(0, kLongestMessage);
  std::string address = findIn(text, kWebAddress);
  if (address.empty()) {
    const std::string words = findIn(text, config.linkRegex);
    if (words.empty()) return;
    address = config.linkBaseURL + linkWord(words);
  }
  if (!withoutWebScheme(address).empty()) app().native.openUrl(address);
}
