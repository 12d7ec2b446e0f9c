#include "QVVibrate.h"

#include "PlugIns.h"
#include "Stored.h"

namespace {

TEST_F(Stored, WhoeverWantsNoVibrationHasNone) {
  int count = 0;
  const auto start = [&] {
    addLibraryModules();
    app().plugIns.add("vibrator", {{"vibrate", [&] { ++count; }}});
  };
  start();
  QVVibrate->vibrate();
  EXPECT_EQ(count, 1);
  QVVibrate->setEnabled(false);
  restart();
  start();
  QVVibrate->vibrate();
  EXPECT_FALSE(QVVibrate->getEnabled());
  EXPECT_EQ(count, 1);
}

}  // namespace
