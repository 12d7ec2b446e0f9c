#include "QVBackKeyListeners.h"

#include "Keys.h"
#include "LibraryModules.h"
#include "NativeInterface.h"
#include "TestApplication.h"

class BackKey : public TestApplication {
 protected:
  BackKey() {
    addLibraryModules();
    static_cast<void>(*QVBackKeyListeners);
  }

  auto writes(std::string what) {
    return [this, what] { ran += what; };
  }
  /// What ran when the key was pressed.
  std::string press(const std::string& key = "back") {
    ran.clear();
    app().keys.press(key);
    return ran;
  }

  Ref<Group> map = make<Group>(), popup = make<Group>();
  std::string ran;
};

TEST_F(BackKey, OnlyTheTopmostActionRuns) {
  QVBackKeyListeners->addBackKeyListener(*map, writes("map"));
  QVBackKeyListeners->insertBackKeyListener(*popup, writes("popup"));
  EXPECT_EQ(press(), "popup");
  EXPECT_EQ(press("b"), "popup");  // a desktop has no such key
  EXPECT_FALSE(app().keys.feed("back", "down"));
  QVBackKeyListeners->removeBackKeyListener(*popup);
  EXPECT_EQ(press(), "map");
  QVBackKeyListeners->insertBackKeyListener(*popup, writes("popup"), 2);
  EXPECT_EQ(press(), "map");
  map = {};  // its action goes with it
  EXPECT_EQ(press(), "popup");
  QVBackKeyListeners->insertBackKeyListener(*popup, [] { throw Error("no way back"); });
  EXPECT_TRUE(app().keys.feed("back", "up")) << "the system would leave the game";
  QVBackKeyListeners->removeBackKeyListener();
  EXPECT_EQ(press(), "");
  EXPECT_TRUE(app().keys.feed("back", "up"));
}

TEST_F(BackKey, DoesNothingWhileItIsLocked) {
  QVBackKeyListeners->addBackKeyListener(*map, writes("map"));
  QVBackKeyListeners->lock(*popup);
  QVBackKeyListeners->lock("advert");
  QVBackKeyListeners->unlock(*popup);
  EXPECT_EQ(press(), "");
  QVBackKeyListeners->unlock("advert");
  EXPECT_EQ(press(), "map");
  QVBackKeyListeners->addBackKeyBlocker();
  EXPECT_EQ(press(), "");
  EXPECT_FALSE(QVBackKeyListeners->isLocked()) << "it is no lock of a popup or a button";
  QVBackKeyListeners->removeBackKeyBlocker();
  QVBackKeyListeners->lock(*popup);
  popup = {};  // and its lock with it
  EXPECT_EQ(press(), "map");
}

TEST_F(BackKey, AsksBeforeTheGameIsLeft) {
  QVBackKeyListeners->addHomeBackKeyListener();
  QVBackKeyListeners->insertBackKeyListener(*popup, writes("popup"));
  EXPECT_EQ(press(), "popup");
  QVBackKeyListeners->removeBackKeyListener(*popup);
  press();
  ASSERT_TRUE(app().native.alert());
  EXPECT_EQ(app().native.alert()->buttons.size(), 2U);
  app().native.answerAlert(2);
  advance(50);
  EXPECT_FALSE(app().isExitRequested());

  press();
  ASSERT_TRUE(app().native.alert());
  app().native.answerAlert(1);
  advance(50);
  EXPECT_TRUE(app().isExitRequested());
}
