#include "QVCredits.h"

#include "LibraryModules.h"
#include "QVTableToDisk.h"
#include "TestApplication.h"

namespace {

constexpr char kCoins[] = "kCreditCoins", kGifts[] = "kCreditGifts";

struct QVCreditsTest : TestApplication {
  QVCreditsTest() { startAgain(); }
  void startAgain() {
    restart();
    addLibraryModules();
    app().modules.add("QVConfig.QVCreditsConfig", [] {
      return Value(QVCreditsConfig{.initialCredits = {{kCoins, 1000}, {kGifts, 5}}});
    });
  }
};

TEST_F(QVCreditsTest, StartAsConfiguredAndAreKept) {
  EXPECT_EQ(QVCredits->getCredits(kCoins), 1000);
  EXPECT_EQ(QVCredits->getCredits("never set"), 0);
  EXPECT_EQ(QVCredits->removeCredits(kCoins, 1500), -500);
  EXPECT_EQ(QVCredits->addCredits("never set"), 1);
  EXPECT_EQ(QVTableToDisk->read("QVCreditsFile.json").value()[kCoins].get(0), -500);
  QVCredits->setCredits(kGifts, 2, true);
  EXPECT_EQ(QVTableToDisk->read("QVCreditsFile.json").value()[kGifts].get(0), 5);
  application->suspend();
  EXPECT_EQ(QVTableToDisk->read("QVCreditsFile.json").value()[kGifts].get(0), 2);

  QVCredits->deleteCredits(kCoins);
  EXPECT_EQ(QVCredits->getCredits(kCoins), 0);
  startAgain();
  EXPECT_EQ(QVCredits->getCredits(kCoins), 1000);
  EXPECT_EQ(QVCredits->getCredits(kGifts), 2);
}

TEST_F(QVCreditsTest, ADamagedCreditStartsAnew) {
  QVTableToDisk->write(Record{{kCoins, "many"}, {kGifts, 3.5}, {"other", Record()}}, "QVCreditsFile.json");
  EXPECT_EQ(QVCredits->getCredits(kCoins), 1000);
  EXPECT_EQ(QVCredits->getCredits(kGifts), 3);
  EXPECT_EQ(QVCredits->addCredits("other", 2), 2);
}

TEST_F(QVCreditsTest, StopAtTheLargestNumber) {
  constexpr std::int64_t kHighest = std::numeric_limits<std::int64_t>::max();
  constexpr std::int64_t kLowest = std::numeric_limits<std::int64_t>::min();
  QVCredits->setCredits(kCoins, kHighest);
  const std::int64_t most = QVCredits->getCredits(kCoins);
  EXPECT_GT(most, kHighest / 2);
  EXPECT_EQ(QVCredits->addCredits(kCoins, kHighest), most);
  EXPECT_EQ(QVCredits->removeCredits(kCoins, kLowest), most);
  EXPECT_EQ(QVCredits->removeCredits(kGifts, kHighest), -most);
  QVTableToDisk->write(Record{{kCoins, 1e300}}, "QVCreditsFile.json");
  startAgain();
  EXPECT_EQ(QVCredits->getCredits(kCoins), most);
}

}  // namespace
