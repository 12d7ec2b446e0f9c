#include "QVContentYearPicker.h"

#include "ButtonOld.h"
#include "QVBackKeyListeners.h"
#include "QVI18n.h"
#include "QVLegalLinks.h"

namespace {

constexpr char kModule[] = "QVContentYearPicker";
constexpr double kSubTitleWidth = 0;  // on one line

}  // namespace

YearPickerStylesheet yearPickerStylesheet() {
  YearPickerStylesheet sheet{boxedStylesheet(kModule)};
  sheet.boxDimensions = {220, 310};
  sheet.text["SubTitle"] = {.font = kBoxedFont, .size = 22, .color = Colour(0)};
  sheet.text["Years"] = {.font = kBoxedFont, .size = 18, .color = Colour(0)};
  sheet.text["ExternalLink"] = {.font = kBoxedFont, .size = 14};
  sheet.buttons = {{"ArrowButton", boxedButton(kModule, "bt_miniarrow")},
                   {"ConfirmButton", boxedButton(kModule, "bt_qarvellong")}};
  sheet.positions["SubTitle"] = {0, -112};
  sheet.positions["YearPicker"] = {0, -10};
  sheet.positions["ConfirmButton"] = {0, 100};
  sheet.positions["ExternalLinks"] = {0, 140};
  sheet.scrollPicker = {.background = boxedImage(kModule, "wheel_base"),
                        .top = boxedImage(kModule, "wheel_top"),
                        .mask = "qvenginelibrary/QVAssets/QVContentYearPicker/wheel_mask.png"};
  return sheet;
}

QVContentYearPicker::QVContentYearPicker(QVContentStack& host, const Params& wanted)
    : BoxedDialogue(host, wanted.stylesheet ? *wanted.stylesheet : *QVContentYearPickerStylesheet), params(wanted) {
  backKeyWaits = true;
  const YearPickerStylesheet& sheet = params.stylesheet ? *params.stylesheet : *QVContentYearPickerStylesheet;
  yearPicker = boxGroup->insert(make<YearWheel>(sheet, sheet.scrollPicker, params.targetAge));
  yearPicker->x = positionOf("YearPicker").x;
  yearPicker->y = positionOf("YearPicker").y;
  insertTitle(QVI18n->t("QVContentYearPicker Title"));
  insertText("SubTitle", QVI18n->t("QVContentYearPicker Subtitle"), kSubTitleWidth);
  insertConfirmButton();
  insertLegalLinks();
}

void QVContentYearPicker::insertConfirmButton() {
  const Point place = positionOf("ConfirmButton");
  boxGroup->insert(make<ButtonOld>({.label = QVI18n->t("QVContentYearPicker Confirm"),
                                    .x = place.x,
                                    .y = place.y,
                                    .style = "ConfirmButton",
                                    .styleSheet = stylesheet,
                                    .id = "btConfirm",
                                    .onRelease = [this] { confirm(); }}));
}

void QVContentYearPicker::insertLegalLinks() {
  const auto links = boxGroup->insert(QVLegalLinks->newPrivacyPolicyAndTermsOfService(
      {.style = stylesheet.text.at("ExternalLink"), .buttonSound = stylesheet.buttonSound}));
  links->x = positionOf("ExternalLinks").x;
  links->y = positionOf("ExternalLinks").y;
}

void QVContentYearPicker::confirm() {
  const std::optional<int> year = yearPicker->getYear();
  if (!year || !isActive()) return;
  const Ref<Counted> alive(this);  // who hears of the year may leave the screen
  playButtonSound();
  params.onConfirm(*year);
  finish();
}

void QVContentYearPicker::takeBackKey() { QVBackKeyListeners->addConfirmExit(); }
void QVContentYearPicker::leaveBackKey() { QVBackKeyListeners->removeConfirmExit(); }
