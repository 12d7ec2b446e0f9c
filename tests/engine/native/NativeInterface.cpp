// What the system does for the program: opening addresses, web pages, reminders, and the desktop's stand-ins for
// plug-ins.
#include "NativeInterface.h"

#include <cstdlib>
#include <filesystem>

#include "DesktopPlugIns.h"
#include "LocalNotifier.h"
#include "PlugIns.h"
#include "TestApplication.h"
#include "Waiting.h"

namespace {

using Strings = std::vector<std::string>;
using Services = TestApplication;

class Store : public TestApplication {
 protected:
  Store() {
    // Notes each transaction as its state and product, with the error's number added only if the
    // record has an "isError" entry, as in "failed coins1 -1005".
    call("init", [this](Record event) {
      const Value transaction = event["transaction"];
      std::string line = transaction["state"].get("") + " " + transaction["productIdentifier"].get("");
      if (transaction["isError"].holds()) line += " " + transaction["errorType"].toText();
      answers.push_back(line);
    });
  }
  // Looks the plug-in up by name and calls the operation found in its record, the way a program
  // would, with the given values as arguments.
  template <class... Given>
  void call(const std::string& operation, const Given&... given) {
    const Value store = application->plugIns.find(kBillingPlugIn);
    (*store[operation].as<Callable>())(given...);
  }
  // Lets time pass first, because the store answers later and not during the call.
  Strings takeAnswers() {
    advance(50);
    return std::exchange(answers, {});
  }
  Strings answers;
};

}  // namespace

TEST_F(Services, OpenOnlyAddressesWithAScheme) {
  Strings opened;
  // Takes the place of the real opener and notes what gets through to it.
  application->native.fakeOpenUrl = [&](const std::string& url) {
    opened.push_back(url);
    return true;
  };
  // Nothing, no scheme, something that looks like an option, an empty scheme, and a space inside
  // the scheme. A space after the scheme is fine, as the first good address shows.
  for (const char* url : {"", "www.example.com", "--help", ":x", "a b:c"}) {
    EXPECT_FALSE(application->native.openUrl(url)) << url;
  }
  EXPECT_TRUE(application->native.openUrl("https://example.com/?a=b c"));
  EXPECT_TRUE(application->native.openUrl("market://details?id=x"));
  EXPECT_EQ(opened.size(), 2u);
}

TEST_F(Services, HandAnAddressToTheSystemAsOneArgument) {
  // An opener that makes a file of each argument. It is a link, because scripts can't run everywhere.
  std::filesystem::create_symlink("/bin/touch", documents + "/xdg-open");
  const std::filesystem::path folder = std::filesystem::current_path();
  // The linked program makes its file in the current folder, so this has to be the one that is
  // searched below.
  std::filesystem::current_path(documents);
  const std::string path = std::getenv("PATH");
  // Put in front, so the link is found before any real opener, while the rest of the path stays
  // usable.
  setenv("PATH", (documents + ":" + path).c_str(), 1);
  NativeInterface native(false);
  // A shell would change or split this text, so a file with exactly this name proves that none
  // touched it. It has no slash, because it must serve as one file name.
  const std::string address = "web:$(id)?a=1&b=' \"; c";
  EXPECT_TRUE(native.openUrl(address));
  // openUrl() doesn't wait for the opener to finish, so the file may appear a little later.
  EXPECT_TRUE(waitFor([&] { return std::filesystem::exists(documents + "/" + address); }));

  setenv("PATH", "/nowhere", 1);
  EXPECT_FALSE(native.openUrl(address));
  // The path and the current folder belong to the whole process, so they are put back for the
  // tests that follow.
  setenv("PATH", path.c_str(), 1);
  std::filesystem::current_path(folder);
}

TEST_F(Services, WebViewsAnnouncePagesAndFailToLoadThem) {
  Strings heard;
  const auto listener = [&](WebRequestEvent& event) -> Value {
    heard.push_back(event.url + " " + std::to_string(event.errorCode));
    return event.url != "https://refused";
  };
  auto view = application->native.newWebView({0, 44, 320, 480}, listener);
  view->request("https://refused");
  view->request("https://page");
  EXPECT_EQ(heard, Strings());
  advance(16);
  // The listener is asked first, with code 0. Refusing ends the matter, while a page that is let
  // through is reported again with -1, as nothing can load it here.
  EXPECT_EQ(heard, (Strings{"https://refused 0", "https://page 0", "https://page -1"}));
  view->request("https://late");
  // Removing the view drops the request that was still waiting.
  view->remove();
  advance(16);
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(Services, RemindersComeWhenTheyFallDue) {
  Strings heard;
  app().events.addListener("notification", [&](NotificationEvent& event) {
    heard.push_back(event.type + " " + event.alert + " " + event.custom["pretty"].get(""));
  });
  LocalNotifier& notifier = application->notifier;
  CalendarTime soon = universalTime(application->clock.wall());
  // The seconds may now exceed 59, and the notifier must still find the right moment.
  soon.second += 70;
  notifier.schedule(soon, {.alert = "second"});
  notifier.schedule(60, {.alert = "first", .custom = {{"pretty", "Gift"}}});
  const auto cancelled = notifier.schedule(65, {.alert = "never"});
  notifier.schedule(100, {.alert = "away"});
  notifier.schedule(1000, {.alert = "later"});
  notifier.cancel(cancelled);
  EXPECT_EQ(notifier.pending().size(), 4u);
  // Pending reminders are sorted by when they fall due: 60 seconds comes before 70, although it
  // was scheduled later.
  EXPECT_EQ(notifier.pending()[0].content.alert, "first");
  advance(59'000, 1000);
  EXPECT_EQ(heard, Strings());
  // The clock now stands 80 seconds on, past the reminders at 60 and 70 but before the one at 100.
  advance(21'000, 1000);
  EXPECT_EQ(heard, (Strings{"local first Gift", "local second "}));

  // The system itself shows what falls due while the program is away.
  application->suspend();
  advance(60'000, 1000);
  application->resume();
  advance(1000);
  // The reminder at 100 seconds fell due during the pause. It is no longer pending, but the
  // program isn't told of it afterwards, so only the one at 1000 is left.
  EXPECT_EQ(heard.size(), 2u);
  EXPECT_EQ(notifier.pending().size(), 1u);
  notifier.cancelAll();
  EXPECT_TRUE(notifier.pending().empty());
}

TEST_F(Store, ListsTheProductsThatWereAskedFor) {
  Record products;
  call("loadProducts", Record::list({"coins1", "noads"}),
       [&](Record event) { products = *event["products"].as<Record>(); });
  EXPECT_TRUE(products.isEmpty());
  advance(16);
  ASSERT_EQ(products.length(), 2u);
  // Products come in the order in which they were asked for.
  EXPECT_EQ(products[2]["productIdentifier"].get(""), "noads");
  // The same price twice, once in millionths of the currency's unit.
  EXPECT_EQ(products[2]["priceAmountMicros"].get(0.0) / 1'000'000, products[2]["price"].get(0.0));
  for (const char* field : {"title", "description", "localizedPrice", "priceCurrencyCode"}) {
    EXPECT_TRUE(products[1][field].isText()) << field;
  }
}

TEST_F(Store, AnswersEveryPurchaseOnce) {
  call("purchase", "coins1");
  ASSERT_NE(application->native.alert(), nullptr);
  EXPECT_EQ(application->native.alert()->buttons, (Strings{"Buy", "Cancel"}));
  EXPECT_EQ(takeAnswers(), Strings());
  application->native.answerAlert(2);
  EXPECT_EQ(takeAnswers(), Strings{"failed coins1 -1005"});
  call("purchase", "coins1");
  // Dismissing the question gives the same answer as its "Cancel" button.
  application->native.answerAlert(0);
  EXPECT_EQ(takeAnswers(), Strings{"failed coins1 -1005"});
  call("purchase", "coins1");
  application->native.answerAlert(1);
  EXPECT_EQ(takeAnswers(), Strings{"purchased coins1"});

  // The product is owned by now, so no question appears, but the call still gets its answer, and
  // again only later.
  call("purchase", "coins1");
  EXPECT_EQ(application->native.alert(), nullptr);
  EXPECT_EQ(answers, Strings());
  EXPECT_EQ(takeAnswers(), Strings{"failed coins1 7"});
  call("restore");
  EXPECT_EQ(takeAnswers(), Strings{"restored coins1"});
  // Using the product up ends the ownership, so the next "restore" has nothing to report.
  call("consumePurchase", Record::list({"coins1"}));
  EXPECT_EQ(takeAnswers(), Strings{"consumed coins1"});
  call("restore");
  EXPECT_EQ(takeAnswers(), Strings());
  // No answer is expected here, only that the call is accepted.
  call("finishTransaction", Record{{"state", "consumed"}});
}

TEST_F(Services, OnlyTheStandInsAreThere) {
  const Value button = application->plugIns.find("QVNGooglePlus");
  for (const char* operation : {"init", "createPlusOneButton", "removePlusOneButton"}) {
    EXPECT_TRUE(button[operation].isCallable()) << operation;
  }
  EXPECT_FALSE(application->plugIns.has("QVNNativeInfo"));
  // Looking for an unknown plug-in gives an absent value instead of an error.
  EXPECT_TRUE(application->plugIns.find("QVNNativeInfo").isAbsent());
}
