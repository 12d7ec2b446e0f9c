#include "QVShare.h"

#include "Console.h"
#include "Modules.h"
#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVDevices.h"
#include "QVFB.h"
#include "QVI18n.h"
#include "QVTable.h"
#include "QVTimer.h"

namespace {

constexpr char kWindowsPhoneHost[] = "qvenginelibrary.QVWPWrappers.WPShareWrapper";
constexpr int kFirstWithShareSheet = 7;  // version of iOS

std::string homePage() { return gameConfiguration<QVShareConfig>("QVShareConfig").value_or(QVShareConfig()).homePage; }

std::string localisedMessage(const ShareParams& params) {
  if (params.message.empty()) return {};
  const Record options =
      insertDefaultKeys(copy(params.messageOptions), {{"store_name", QVI18n->t(SocialNetwork::getStoreName())}});
  return QVI18n->lt(kShareFormat, {{"message", params.message}, {"messageOptions", options}})["message"].get("");
}

/// Answers whether the system has a window for it.
bool showNatively(const SharedContent& content) {
  if (platform->ios && platform->majorVersion >= kFirstWithShareSheet) return NativeSharing::showShareSheet(content);
  if (platform->android) return NativeSharing::showSocialPopup(content);
  if (!platform->winphone || !app().modules.isKnown(kWindowsPhoneHost)) return false;
  const auto share = app().modules.require(kWindowsPhoneHost)["share"].as<Callable>();
  if (!share) return false;
  Record shared{{"message", content.message}, {"url", content.url}};
  if (content.image) shared.set("image", recordOf(*content.image));
  (*share)("WinPhone", shared);
  return true;
}

void tellPlayer(const SocialEvent& answer) {
  const bool hasFailed = answer.isError || answer.error;
  app().native.showAlert("Facebook Share", hasFailed ? "Error sharing on Facebook" : "Facebook shared sucessfully.",
                         {"Ok"});
}

void postOnNetwork(const ShareParams& params, const SharedContent& content) {
  if (content.image) {
    return QVFB->postPhotoToUserAlbum(
        {.requestParams = {{"source", recordOf(*content.image)}}, .callback = tellPlayer});
  }
  if (params.caption.empty()) {
    return app().console.print("Error :: QVShare :: postToWall is missing field 'caption'");
  }
  QVFB->postToWall(
      {.requestParams = {.name = params.appName.empty() ? QVBuildSettingsInfo->appName.value_or("") : params.appName,
                         .caption = params.caption,
                         .link = content.url,
                         .description = content.message},
       .callback = tellPlayer});
}

void shareNow(const ShareParams& params) {
  check(!params.message.empty() || params.image,
        "[ERROR - QVShare] Configure 'message' or 'image' on 'QVShare params'.");
  check(!params.image || !params.image->filename.empty(),
        "[ERROR - QVShare] Image table must have fields 'filename' and 'baseDir'.");
  SharedContent content{.service = params.serviceName,
                        .message = localisedMessage(params),
                        .url = params.url.empty() ? homePage() : params.url,
                        .image = params.image};
  for (const std::string& tag : params.hashtags) content.message += " #" + tag;
  if (!showNatively(content)) postOnNetwork(params, content);
}

}  // namespace

void Sharing::share(const ShareParams& params) const {
  delayedCall(0, [params] { shareNow(params); });
}
