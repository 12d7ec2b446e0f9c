#include "QVContentWebview.h"

#include "ContentTest.h"
#include "FakeBrowser.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct QVContentWebviewTest : ContentTest {
  Ref<QVContentWebview> open() {
    const auto page = make<QVContentWebview>(
        {.title = "Help",
         .link = "http://help.test/",
         .urlRequestListener = [](QVContentWebview&, const WebRequestEvent& event) { return event.url != "no"; },
         .onClose = [this] { ++closed; }});
    page->gameObject_start();
    advance(100);
    return page;
  }
  const Ref<FakeView>& view = browser.view;
  FakeBrowser browser;
  int closed = 0;
};

TEST_F(QVContentWebviewTest, ShowsAPageUntilItIsClosed) {
  for (const auto& close : std::vector<std::function<void()>>{[] { tap(Point{298, 22}); }, [this] { pressBack(); }}) {
    const auto page = open();
    EXPECT_THAT(view->addresses, ElementsAre("http://help.test/"));
    EXPECT_EQ(view->place.yMin, 44);
    EXPECT_EQ(view->place.yMax, 480);
    EXPECT_TRUE(view->asks("yes"));
    EXPECT_FALSE(view->asks("no"));
    EXPECT_TRUE(view->asks("yes", -999));
    tap(Point{20, 20});
    EXPECT_EQ(std::exchange(closed, 0), 0);
    close();
    page->finish();
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(view->isRemoved);
    EXPECT_FALSE(isShown("Help"));
    EXPECT_FALSE(view->asks("yes"));
    closed = 0;
  }
}

TEST_F(QVContentWebviewTest, LeavesWhenAPageCannotBeLoaded) {
  const auto page = open();
  EXPECT_FALSE(view->asks("http://help.test/", -1));
  EXPECT_FALSE(view->asks("http://help.test/", -1));
  EXPECT_EQ(app().native.alert()->title, "Page not available");
  EXPECT_EQ(closed, 0);
  advance(50);
  EXPECT_EQ(closed, 1);
  EXPECT_NE(app().native.alert(), nullptr);

  app().native.fakeWebView = {};  // there is no browser
  open();
  advance(100);
  EXPECT_EQ(closed, 2);
}

}  // namespace
