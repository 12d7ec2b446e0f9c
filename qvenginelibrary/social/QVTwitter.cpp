#include "QVTwitter.h"

#include "Http.h"
#include "NativeInterface.h"
#include "NativeSharing.h"
#include "QVAnalytics.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVShare.h"

namespace {

constexpr char kService[] = "twitter", kIntentPath[] = "/intent/tweet";

std::string intentOf(const TweetParams& params) {
  std::string hashtags;
  for (const std::string& tag : params.hashtags) hashtags += (hashtags.empty() ? "" : ",") + escapeUrl(tag);
  const std::pair<const char*, std::string> kParameters[] = {
      {"text=", escapeUrl(params.message)}, {"url=", escapeUrl(params.url)}, {"hashtags=", hashtags}};
  std::string intent = kIntentPath;
  char separator = '?';
  for (const auto& [name, value] : kParameters) {
    if (!value.empty()) intent += std::exchange(separator, '&') + (name + value);
  }
  return intent;
}

}  // namespace

bool Microblog::canTraceTweet() const { return platform->ios && NativeSharing::hasSocialPopup(); }

void Microblog::tweet(const TweetParams& params) const {
  QVAnalytics->sendSocialHit({.network = "Twitter", .action = "QV-Post Tweet"});
  if (canTraceTweet()) {
    NativeSharing::showSocialPopup({.service = kService,
                                    .message = params.message,
                                    .url = params.url,
                                    .hashtags = params.hashtags,
                                    .listener = [callback = params.callback](const std::string& action) {
                                      callback({.isError = action != "sent", .traceable = true});
                                    }});
    return;
  }
  const auto configuration = gameConfiguration<QVShareConfig>("QVShareConfig");
  if (configuration && !configuration->microblog.empty()) {
    app().native.openUrl(configuration->microblog + intentOf(params));
  }
  params.callback({});
}
