#include <gmock/gmock.h>

#include "Http.h"
#include "NativeInterface.h"
#include "QVAlert.h"
#include "QVInteractionManager.h"
#include "QVMail.h"
#include "QVPromo.h"
#include "QVShop.h"
#include "Stored.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct AlertsTest : Stored {
  AlertsTest() { start("simulator"); }

  /// The title of the alert that shows now, which is answered; empty when there is none.
  std::string answer(int button = 0) {
    const auto* shown = app().native.alert();
    const std::string title = shown ? shown->title : "";
    app().native.answerAlert(button);
    advance(20);
    return title;
  }
  static void pass(double minutes) {
    app().suspend();
    app().advance(minutes * 60000, 1e7);
    app().resume();
  }
};

TEST_F(AlertsTest, ShowsNoOftenerThanAllowedOverAllRuns) {
  const auto shows = [&](const std::string& title) {
    QVAlert->displayAlert(title);
    return answer() == title;
  };
  const std::string title = "It's time";
  int shown = 0;
  for (int run = 0; run < 5; ++run) {
    start("simulator");
    EXPECT_FALSE(shows(title));  // nobody knows it yet
    QVAlert->addAlert({.title = title, .timesToDisplay = 3});
    shown += shows(title);
    EXPECT_FALSE(shows(title));
  }
  EXPECT_EQ(shown, 3);
  QVAlert->resetAlert(title);
  QVAlert->addAlert({.title = title, .timesToDisplay = 3, .timesPerSession = 0});
  EXPECT_TRUE(shows(title) && shows(title) && shows(title));
  EXPECT_FALSE(shows(title));
  QVAlert->resetAlert(title);
  QVAlert->dontShowAgain(title);
  EXPECT_FALSE(shows(title));
}

TEST_F(AlertsTest, WaitsForItsTime) {
  const double known = app().clock.wallSeconds();
  // Each start begins at the same time of the calendar.
  for (const auto& [minutes, isDue] : {std::pair(59, false), {61, true}, {120, false}, {122, true}}) {
    start("simulator");
    QVAlert->addTimeControledAlert({.title = "Hourly"}, 60);
    pass(minutes);
    QVAlert->displayAlert("Hourly");
    EXPECT_EQ(answer() == "Hourly", isDue) << minutes;
  }
  EXPECT_GT(*QVAlert->getLastTimeDisplayed("Hourly"), known);
  EXPECT_FALSE(QVAlert->getLastTimeDisplayed("Other"));
}

TEST_F(AlertsTest, MailIsOfferedAndTheAnswerTold) {
  std::vector<std::string> told;
  for (const Signal& signal : {Signal(kAcceptedMail), Signal(kRefusedMail), Signal(kDisplayedMailDialogue)}) {
    QVInteractionManager->notificationCenter->register_(
        signal, Callable([&told, name = std::string(signal.text())](Arguments) { told.push_back(name); }));
  }
  QVServiceHooks->sendEventHit.replace([&](const EventHit& hit) { told.push_back(hit.action + *hit.label); });
  std::vector<Record> mails;
  const Record dialogue{{"mailAlert", Record{{"title", "Write"}, {"mailCancelButton", "Never"}, {"mail", Record()}}},
                        {"errorAlert", Record{{"title", "No mail"}}}};

  EXPECT_FALSE(QVMailDialogue->run(dialogue));
  EXPECT_EQ(answer(1), "No mail");
  app().native.fakeMail = [&](const Record& mail) { return mails.push_back(mail), true; };
  EXPECT_THAT(std::exchange(told, {}), ElementsAre("displayedMailDialogue"));

  const std::vector<std::string> expected[] = {
      {"Mail Later"}, {"refusedMail", "Mail Never"}, {"Mail Later"}, {"acceptedMail", "Mail Ok"}};
  for (int button = 0; button < 4; ++button) {
    EXPECT_TRUE(QVMailDialogue->run(dialogue));
    told.clear();
    EXPECT_EQ(answer(button), "Write");
    EXPECT_EQ(told, expected[button]) << button;
  }
  EXPECT_EQ(mails.size(), 1u);

  const Record mail;
  for (int i = 1; i <= 3; ++i) QVMail->insertAttachment(mail, {{"number", i}});
  EXPECT_EQ(mail["attachment"].get(Record()).length(), 3u);
  EXPECT_EQ(mail["attachment"][3]["number"], Value(3));
}

TEST_F(AlertsTest, PromotionsThatCanBeReadAreOfferedUpToTheirLimit) {
  const std::string document = R"({"InitPromotion": {"id": 1, "limit": 2, "product":
      {"name": "gift", "purchaseCredits": [{"name": "coins", "quantity": 5}], "chargeCredits": [], "consumable": true}},
      "unknown": {"id": "u", "product": "nobody's"}, "off": {"id": "o", "active": false, "product": "gift"},
      "odd": {"id": "d", "product": {"name": "bad", "purchaseCredits": [{"name": "coins", "quantity": -1e99}]}},
      "text": "?", "nameless": {}})";
  const auto startWith = [&](const std::string& response) {
    start("simulator");
    QVStore.bind(StoreFlags{.google = true});
    configure("QVProductsConfig", QVProductsConfig());
    configure("QVPromoConfig", QVPromoConfig{"https://promotions.test"});
    app().http.fake = [response](const HttpRequest&) { return HttpReply{.status = 200, .response = response}; };
    QVPromo.load();
    advance(50);
  };
  startWith(document);
  EXPECT_THAT(takePrinted(), testing::AllOf(HasSubstr("\"odd\" is left out"), HasSubstr("\"text\" is left out"),
                                            HasSubstr("\"nameless\" is left out")));
  for (const char* tag : {"unknown", "off", "odd", "text", "nobody"}) QVPromo->displayPromo(tag);
  std::string bought;
  QVNotification->register_(kNotificationDidBuy, [&](Ref<Product> product) { bought += product->name; });
  EXPECT_EQ(answer(2), "Special Offer");
  EXPECT_EQ(bought, "gift");
  EXPECT_EQ(answer(), "");
  startWith(document);
  EXPECT_EQ(answer(1), "Special Offer");
  startWith(document);
  EXPECT_EQ(answer(), "");
  startWith("[broken");
  EXPECT_EQ(answer(), "");
}

}  // namespace
