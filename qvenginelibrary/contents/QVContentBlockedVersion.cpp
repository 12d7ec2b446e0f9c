#include "QVContentBlockedVersion.h"

#include "QVConfiguration.h"
#include "QVContentFeedbackStylesheet.h"
#include "QVContentStack.h"
#include "QVStoreRedirector.h"

namespace {

constexpr double kTitleWidth = 240;
constexpr double kRaiseTime = 150;  // milliseconds

ContentStylesheet usualStylesheet() {
  ContentStylesheet sheet = *QVContentFeedbackStylesheet;
  sheet.text["Title"].size = 15;
  sheet.buttons["Confirm"] = sheet.buttons["ConfirmEnabled"];
  sheet.positions["ConfirmButton"] = {0, 18};
  sheet.positions["LaterButton"] = {0, 62};
  sheet.scales = {{"ConfirmButton", {1.25, 1.25}}, {"LaterButton", {0.75, 0.75}}};
  return sheet;
}

QVContentBlockedVersionConfig configuration() {
  return gameConfiguration<QVContentBlockedVersionConfig>("QVContentBlockedVersionConfig")
      .value_or(QVContentBlockedVersionConfig());
}

ContentStylesheet stylesheetOf(const QVContentBlockedVersionParams& params) {
  return params.stylesheet ? *params.stylesheet : completed(configuration().stylesheet, usualStylesheet());
}

}  // namespace

void QVContentBlockedVersionParams::read(const Record& described) {
  title = described["title"].get(title);
  canClose = described["canClose"].get(canClose);
  finishStack = described["finishStack"].get(finishStack);
  stylesheet = namedStylesheet(described["stylesheet"]);
}

QVContentBlockedVersion::QVContentBlockedVersion(QVContentStack& host, const Params& params)
    : DialogueContent(host, stylesheetOf(params)), params(params) {
  boxGroup->insert(QVStyle->newImage(stylesheet.images.at("BoxImage")));
  insertText("Title", params.title.empty() ? configuration().title : params.title, kTitleWidth);
  if (params.canClose) insertButton("Later", "Later", [this] { close("later"); });
  insertButton("Confirm", "Update", [this] { update(); });
}

/// Screens that are shown later lie above it for a moment.
void QVContentBlockedVersion::onGrow() {
  startTimer(
      "raise", kRaiseTime, [this] { contentStack.toFront(); }, 0);
}

void QVContentBlockedVersion::onBackKey() {
  if (!params.canClose) return;
  playButtonSound();
  close("later");
}

void QVContentBlockedVersion::update() {
  QVStoreRedirector->redirect({.appleID = configQV->appstoreID,
                               .bundleID = configQV->androidBundle,
                               .nookAppEAN = configQV->nookAppEAN.value_or("")});
  if (params.canClose) close("update");
}

void QVContentBlockedVersion::close(const char* button) {
  finish([stack = Ref<QVContentStack>(&contentStack), params = params, button] {
    if (params.finishStack) stack->destroy();
    params.callback(button);
  });
}
