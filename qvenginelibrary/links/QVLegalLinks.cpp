#include "QVLegalLinks.h"

#include "Http.h"
#include "QVAudio.h"
#include "QVBuildSettingsInfo.h"
#include "QVConfiguration.h"
#include "QVContentWebview.h"
#include "QVI18n.h"
#include "QVStyle.h"
#include "Shapes.h"
#include "Touches.h"

namespace {

constexpr double kTouchMargin = 5;  // above and below the text together
constexpr double kLineWidth = 1.5;

Ref<Group> newLink(const std::string& label, const std::string& url, const LegalLinksParams& params) {
  const auto link = make<Group>();
  const auto text = link->insert(QVStyle->newText(params.style, {.label = label}));
  const double width = text->width(), height = text->height();
  const auto line = link->insert(make<Rect>(0, height / 2, width, kLineWidth));
  line->fill = text->main->fill;
  const auto surface = link->insert(make<Rect>(0, 0, width, height + kTouchMargin));
  surface->isVisible = false;
  surface->isHitTestable = true;
  surface->addListener("touch", [url, label, sound = params.buttonSound](TouchEvent& event) {
    if (event.phase == TouchPhase::kEnded) {
      if (sound) QVAudio->playSound(*sound);
      make<QVContentWebview>({.title = label, .link = url})->gameObject_start();
    }
    return true;
  });
  return link;
}

}  // namespace

LegalLinks::LegalLinks()
    : config(gameConfiguration<QVLegalLinksConfig>("QVLegalLinksConfig").value_or(QVLegalLinksConfig())) {}

std::string LegalLinks::urlAt(const std::string& host) const {
  if (host.empty()) return {};
  return "http://" + host + "/?app=" + escapeUrl(QVBuildSettingsInfo->bundleId.value_or("")) +
         "&locale=" + QVI18n->getLocale();
}

Ref<Group> LegalLinks::newTermsOfService(const LegalLinksParams& params) const {
  return newLink(QVI18n->t("QVLegalLinks Terms of Service"), getTermsOfServiceUrl(), params);
}
Ref<Group> LegalLinks::newPrivacyPolicy(const LegalLinksParams& params) const {
  return newLink(QVI18n->t("QVLegalLinks Privacy Policy"), getPrivacyPolicyUrl(), params);
}

Ref<Group> LegalLinks::newPrivacyPolicyAndTermsOfService(const LegalLinksParams& params) const {
  const auto both = make<Group>();
  const auto between =
      both->insert(QVStyle->newText(params.style, {.label = " " + QVI18n->t("QVLegalLinks and") + " "}));
  const auto policy = both->insert(newPrivacyPolicy(params)), terms = both->insert(newTermsOfService(params));
  const double half = between->width() / 2;
  terms->x = half + terms->width() / 2;
  if (!params.breakLine) {
    policy->x = -half - policy->width() / 2;
  } else {
    policy->y = -between->height();
    if (params.alignPolicy == LinkAlignment::kLeft) policy->x = policy->width() / 2 - half;
    if (params.alignPolicy == LinkAlignment::kRight) policy->x = half + terms->width() - policy->width() / 2;
  }
  both->anchorChildren = true;
  return both;
}
