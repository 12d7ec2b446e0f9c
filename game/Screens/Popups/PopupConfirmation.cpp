#include "PopupConfirmation.h"

#include "PopupReports.h"
#include "QVAudio.h"
#include "QVAudioConfig.h"
#include "Sheets.h"

namespace {

constexpr char kQuestion[] = "If you exit the level now\nyou will lose one life.";
constexpr double kPictureY = -50, kQuestionY = 10;
constexpr double kExitX = -80, kCancelX = 80, kButtonsY = 110;

}  // namespace

/// Confirmed, it leaves with the level.
PopupConfirmation::PopupConfirmation(ContentStack& host, Params params) : Popup(host) {
  const auto exit = [onConfirm = std::move(params.onConfirm)] {
    QVAudio->playSound(kSFXButtonOut);
    reportOfLevel("quitLevel");
    onConfirm();
  };
  const auto cancel = [this] {
    QVAudio->playSound(kSFXButtonOut);
    finish();
  };
  insertShade();
  insertBox("EXIT LEVEL", {.width = 300, .height = 300, .titleStyle = "BoxTitleHolder2"});
  insert(QVStyle->newImage({.name = "icon_lifelost", .imageSheet = kPopupSheet, .y = kPictureY}));
  insert(QVStyle->newLineSpacedText("PopupDescription", {.label = kQuestion, .y = kQuestionY}));
  insert(QVStyle->newButton("exitLevelOk",
                            {.label = "EXIT", .x = kExitX, .y = kButtonsY, .id = "btExit", .onRelease = exit}));
  insert(QVStyle->newButton("popupGreenButton",
                            {.label = "CANCEL", .x = kCancelX, .y = kButtonsY, .id = "btClose", .onRelease = cancel}));
}
