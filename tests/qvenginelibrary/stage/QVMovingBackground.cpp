#include "QVMovingBackground.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

class MovingBackgrounds : public TestApplication {
 protected:
  MovingBackgrounds() { addLibraryModules(); }

  static GridImage box(double size, double gap = 0) {
    return {.image = [size] { return make<Rect>(0, 0, size, size); }, .offsetX = gap, .offsetY = gap};
  }
  static Ref<QVMovingBackground> strip(std::vector<GridImage> images, Point sense, double velocity) {
    return app().stage.insert(make<QVMovingBackground>({std::move(images), sense, velocity}));
  }
  static std::vector<double> places(const Group& strip, double DisplayObject::*axis = &DisplayObject::y) {
    std::vector<double> found;
    for (std::size_t i = 1; i <= strip.numChildren(); ++i) found.push_back(strip.child(i)->*axis);
    std::ranges::sort(found, std::greater());
    return found;
  }
  /// Whether the pictures cover the whole height of the screen.
  static bool isWhole(const Group& strip) {
    double covered = 480;
    for (const double y : places(strip)) {
      if (y + strip.y + 100 >= covered) covered = y + strip.y - 100;
    }
    return covered <= 0;
  }
};

TEST_F(MovingBackgrounds, BringInWhatIsMissing) {
  const auto moved = strip({box(200)}, {0, 5}, 2);
  EXPECT_EQ(places(*moved), (std::vector<double>{380, 180, -20, -220}));
  moved->moveBackground();
  EXPECT_EQ(places(*moved), (std::vector<double>{382, 182, -18}));
  for (int step = 0; step < 59; ++step) moved->moveBackground();
  EXPECT_EQ(places(*moved), (std::vector<double>{500, 300, 100}));
  moved->moveBackground();
  EXPECT_EQ(places(*moved), (std::vector<double>{502, 302, 102, -96})) << "the new one covers the seam";
}

TEST_F(MovingBackgrounds, NeverShowAHole) {
  const auto moved = strip({box(200), box(200), box(200)}, {0, 1}, 0);
  for (const double velocity : {7, 0, -7, 90, -130, 350, -1000, 0, 1}) {
    moved->setVelocity(velocity);
    for (int step = 0; step < 200; ++step) {
      moved->moveBackground();
      ASSERT_TRUE(isWhole(*moved)) << velocity << " at step " << step;
      ASSERT_LE(moved->numChildren(), 20U);
    }
  }
  for (const double elsewhere : {50, -70, 2000}) {
    moved->y = elsewhere;
    moved->moveBackground();
    EXPECT_TRUE(isWhole(*moved)) << elsewhere;
  }
  moved->moveBackground(std::numeric_limits<double>::infinity());
  EXPECT_TRUE(isWhole(*moved));
  moved->child(1)->destroy();
  for (int step = 0; step < 400; ++step) moved->moveBackground(5);
  EXPECT_TRUE(isWhole(*moved));
}

TEST_F(MovingBackgrounds, KeepTheirOrderAndTheirGaps) {
  const auto moved = strip({box(100, 20), box(40, 60)}, {-3, 0}, 1);
  EXPECT_EQ(places(*moved, &DisplayObject::x), (std::vector<double>{270, 180, 50, -40}));
  for (int step = 0; step < 70; ++step) moved->moveBackground(1);
  EXPECT_EQ(places(*moved, &DisplayObject::x), (std::vector<double>{289, 200, 110, -20}));

  const auto scattered = strip({{.image = box(30).image, .offsetX = 4, .offsetXVariation = 4}}, {0, 1}, 1);
  for (const double x : places(*scattered, &DisplayObject::x)) {
    EXPECT_GE(x, 164);
    EXPECT_LT(x, 168);
  }
  EXPECT_NE(scattered->child(1)->x, scattered->child(2)->x);
}

TEST_F(MovingBackgrounds, RefuseWhatCannotFillThem) {
  const std::string bad = "ERROR: QVMovingBackground - Images info not provided correctly";
  const struct {
    std::vector<GridImage> images;
    Point sense;
    std::string message;
  } kCases[] = {
      {{}, {0, 1}, "list of images is empty"},
      {{box(10)}, {1, 1}, "Sense must be either vertical or horizontal"},
      {{box(10)}, {0, 0}, "Sense must be either vertical or horizontal"},
      {{{}}, {0, 1}, bad},
      {{{.image = [] { return nullptr; }}}, {0, 1}, bad},
      {{box(0)}, {1, 0}, bad},
      {{box(10, -10)}, {0, 1}, bad},
  };
  for (const auto& [images, sense, message] : kCases) {
    try {
      strip(images, sense, 1);
      ADD_FAILURE() << message;
    } catch (const Error& error) {
      EXPECT_STREQ(error.what(), message.c_str());
    }
  }
}

TEST_F(MovingBackgrounds, MayEndWhileAPictureIsMade) {
  Ref<QVMovingBackground> moved;
  const auto image = [&] {
    if (moved) moved->destroy();
    return make<Rect>(0, 0, 200, 200);
  };
  moved = strip({{.image = image}}, {0, 1}, 150);
  for (int step = 0; step < 4; ++step) moved->moveBackground();
  EXPECT_TRUE(moved->isDestroyed());
}
