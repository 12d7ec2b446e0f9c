#include "QVLegalLinks.h"

#include "ContentTest.h"
#include "FakeBrowser.h"
#include "QVBuildSettingsInfo.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct LegalLinksTest : ContentTest {
  LegalLinksTest() { QVBuildSettingsInfo->bundleId = "a game&co"; }
  void show(const LegalLinksParams& params = {}) {
    const auto links = app().stage.insert(QVLegalLinks->newPrivacyPolicyAndTermsOfService(params));
    links->x = 160;
    links->y = 240;
    between = links->child(1)->contentBounds();
    policy = links->child(2)->contentBounds();
    terms = links->child(3)->contentBounds();
  }
  static Point middleOf(const Bounds& box) { return {(box.xMin + box.xMax) / 2, (box.yMin + box.yMax) / 2}; }

  Bounds between{}, policy{}, terms{};
  FakeBrowser browser;
};

TEST_F(LegalLinksTest, EachOpensItsPage) {
  configure("QVLegalLinksConfig",
            QVLegalLinksConfig{.termsOfServiceHost = "terms.test", .privacyPolicyHost = "privacy.test"});
  show();
  const std::pair<Bounds, const char*> kPages[] = {{terms, "http://terms.test/?app=a%20game%26co&locale=en"},
                                                   {policy, "http://privacy.test/?app=a%20game%26co&locale=en"}};
  for (const auto& [link, address] : kPages) {
    const Point place = middleOf(link);
    app().touches.feed(TouchPhase::kBegan, place);
    app().touches.feed(TouchPhase::kMoved, {place.x, 20});
    app().touches.feed(TouchPhase::kEnded, {place.x, 20});
    EXPECT_EQ(browser.view, nullptr) << "the finger had left the link";
    tap(place);
    ASSERT_NE(browser.view, nullptr);
    EXPECT_THAT(browser.view->addresses, ElementsAre(address));
    pressBack();
    browser.view = {};
  }
}

TEST_F(LegalLinksTest, WithoutAHostThePlayerIsToldThatThePageCannotBeShown) {
  show();
  for (const Bounds& link : {terms, policy}) {
    tap(middleOf(link));
    EXPECT_THAT(browser.view->addresses, IsEmpty());
    EXPECT_NE(app().native.alert(), nullptr);
    app().native.answerAlert(1);
    advance(50);
    EXPECT_TRUE(browser.view->isRemoved);
  }
  EXPECT_EQ(QVLegalLinks->getTermsOfServiceUrl(), "");
}

TEST_F(LegalLinksTest, StandInOneLineOrTwo) {
  show();
  EXPECT_EQ(policy.xMax, between.xMin);
  EXPECT_EQ(terms.xMin, between.xMax);
  show({.breakLine = true, .alignPolicy = LinkAlignment::kLeft});
  EXPECT_LT(middleOf(policy).y, between.yMin);
  EXPECT_EQ(policy.xMin, between.xMin);
  show({.breakLine = true, .alignPolicy = LinkAlignment::kRight});
  EXPECT_NEAR(policy.xMax, terms.xMax, 1e-9);
  show({.breakLine = true, .alignPolicy = LinkAlignment::kCentre});
  EXPECT_NEAR(middleOf(policy).x, middleOf(between).x, 1e-9);
}

}  // namespace
