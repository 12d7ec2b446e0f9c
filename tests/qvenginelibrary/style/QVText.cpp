#include "QVText.h"

#include "LibraryModules.h"
#include "TestApplication.h"

class Texts : public TestApplication {
 protected:
  Texts() { addLibraryModules(); }

  /// What the text shows at each change while the time passes.
  std::vector<std::string> follow(const UpdatableText& text, double milliseconds) {
    std::vector<std::string> shown{text.text()};
    for (double time = 0; time < milliseconds; time += 5) {
      advance(5, 5);
      if (text.text() != shown.back()) shown.push_back(text.text());
    }
    return shown;
  }
};

TEST_F(Texts, HaveTheirShadowsBehindThem) {
  const auto text = make<TextObject>({.text = "HI", .shadowOffset = {{2, 3}, {0, 1}}});
  ASSERT_EQ(text->textShadows.size(), 2U);
  EXPECT_EQ(text->child(3), text->main.get());
  EXPECT_EQ(text->child(1), text->textShadows[1].get());
  EXPECT_EQ(text->textShadows[0]->x, 2);
  text->setText("HELLO");
  text->setFillColor({1, 0, 0});
  text->setShadowTextColor(0);
  EXPECT_EQ(text->textShadows[1]->text(), "HELLO");
  EXPECT_EQ(text->main->fill, Colour(1, 0, 0));
  EXPECT_EQ(text->textShadows[0]->fill, Colour(0));

  text->anchorX = 0;
  text->x = 50;
  EXPECT_DOUBLE_EQ(text->contentBounds().xMin, 50);
  EXPECT_DOUBLE_EQ(text->contentBounds().width(), text->main->width() + 2);
}

TEST_F(Texts, CountToANewValue) {
  const auto text = make<UpdatableText>(0, "%d", TextObject::Params());
  int completed = 0;
  const auto complete = [&] { ++completed; };
  EXPECT_EQ(text->text(), "0");
  text->setValue(250, 0, 20, complete);
  EXPECT_EQ(text->text(), "250");
  EXPECT_EQ(completed, 1);
  text->setValue(250, 100, 20, complete);
  EXPECT_EQ(completed, 1);

  text->setValue(0);
  text->setValue(10, 100, 30, complete);
  EXPECT_EQ(follow(*text, 85), (std::vector<std::string>{"3", "6", "9"}));
  advance(10, 5);
  EXPECT_EQ(text->text(), "10");
  EXPECT_EQ(completed, 2);

  text->setValue(0);
  text->setValue(100, 1000);
  EXPECT_EQ(follow(*text, 970).size(), 49U);
  advance(15, 5);
  EXPECT_EQ(text->text(), "100");
}

TEST_F(Texts, CountAsLongAsAskedWhateverTheFrames) {
  constexpr double kFrame = 1000.0 / 60;
  for (const double tick : {5, 10, 20, 50}) {
    const auto text = make<UpdatableText>(0, "%d", TextObject::Params());
    text->setValue(100, 1000, tick);
    advance(400);
    text->pause();
    advance(300);
    text->resume();
    double time = 400;
    for (; text->text() != "100" && time < 2000; time += kFrame) advance(kFrame);
    EXPECT_NEAR(time, 1000 - tick, 2 * kFrame) << tick;
  }
}

TEST_F(Texts, StopCountingWhenToldToAndAtTheirEnd) {
  auto text = make<UpdatableText>(0, "%d", TextObject::Params());
  int completed = 0;
  text->setValue(100, 1000, 20, [&] { ++completed; });
  advance(100, 5);
  text->pause();
  const std::string held = text->text();
  advance(100, 5);
  EXPECT_EQ(text->text(), held);
  text->resume();
  advance(100, 5);
  EXPECT_NE(text->text(), held);
  text->setValue(0, 40);  // from where it is
  EXPECT_GT(text->value(), 0);
  text->stop();
  advance(2000);
  EXPECT_GT(text->value(), 0);

  text->setValue(100, 1000, 20, [&] { ++completed; });
  app().stage.insert(text);
  text->destroy();
  advance(2000);
  EXPECT_EQ(completed, 0);
}
