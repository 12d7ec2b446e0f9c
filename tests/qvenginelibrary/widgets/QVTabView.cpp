#include "QVTabView.h"

#include "LibraryModules.h"
#include "Shapes.h"
#include "TestApplication.h"

class TabViews : public TestApplication {
 protected:
  TabViews() { addLibraryModules(); }

  static ButtonStyle look(double width, double height = 30) {
    return {.width = width, .height = height, .shape = ButtonShape::kRectangle, .fillColor = {Colour()}};
  }
  /// Tabs of these widths, the first at the top left of the screen.
  Ref<QVTabView> add(std::initializer_list<double> widths, QVTabView::Params params = {}) {
    for (const double width : widths) {
      params.buttons.push_back({.defaultStyle = look(width), .selectedStyle = look(width)});
    }
    params.contentCallback = [this](std::size_t number) -> Ref<DisplayObject> {
      log += "make " + std::to_string(number) + " ";
      return number < 9 ? made = make<Rect>(0, 0, 100, 60 + static_cast<double>(number)) : nullptr;
    };
    params.onInsert = logs("insert");
    params.onRemove = logs("remove");
    return app().stage.insert(make<QVTabView>(std::move(params)));
  }
  Callback<QVTabView&, DisplayObject&> logs(const char* word) {
    return [this, word](QVTabView& view, DisplayObject& content) {
      EXPECT_EQ(view.getContent().get(), &content);
      log += word + std::string(" ") + std::to_string(static_cast<int>(content.height()) - 60) + " ";
    };
  }
  std::string takeLog() { return std::exchange(log, {}); }
  static std::string selected(const QVTabView& view) {
    std::string marks;
    for (const auto& button : view.getButtons()) marks += button->currentState() == true ? "x" : "-";
    return marks;
  }

  std::string log;
  Ref<DisplayObject> made;
};

TEST_F(TabViews, PutTheirTabsInARowOrAColumn) {
  using enum QVTabView::Direction;
  const struct {
    QVTabView::Direction orientation;
    Point offset;
    std::vector<Point> corners;
  } kCases[] = {{kHorizontal, {5, 0}, {{0, 0}, {85, 0}, {180, 0}}}, {kVertical, {3, 5}, {{0, 0}, {3, 35}, {6, 70}}}};
  for (const auto& [orientation, offset, corners] : kCases) {
    const auto view = add({80, 90, 100}, {.buttonViewParams = {.orientation = orientation}, .buttonOffset = offset});
    for (std::size_t i = 0; i < corners.size(); ++i) {
      const Bounds box = view->getButtons()[i]->contentBounds();
      EXPECT_EQ((Point{box.xMin, box.yMin}), corners[i]);
    }
    view->destroy();
  }
}

TEST_F(TabViews, LeaveToTheirLooksWhatATabDoesNotSay) {
  const auto view =
      add({}, {.buttons = {{.defaultParams = {.style = look(70)}, .selectedParams = {.style = look(90)}}}});
  EXPECT_EQ(view->getButtons()[0]->currentStateButton()->contentWidth(), 90);
  view->deselectAllButtons();
  EXPECT_EQ(view->getButtons()[0]->currentStateButton()->contentWidth(), 70);
}

TEST_F(TabViews, ShowTheContentOfTheTabThatIsPressed) {
  const auto view = add({100, 100, 100}, {.contentViewParams = {.x = 10, .y = 50}, .initialContentIndex = 2});
  EXPECT_EQ(takeLog(), "make 2 insert 2 ");
  EXPECT_EQ(selected(*view), "-x-");
  EXPECT_EQ(view->getContent()->contentBounds(), (Bounds{10, 50, 110, 112}));

  const Ref<DisplayObject> second = view->getContent();
  const auto tap = [](double x) {
    app().touches.feed(TouchPhase::kBegan, {x, 10});
    app().touches.feed(TouchPhase::kEnded, {x, 10});
  };
  tap(50);
  EXPECT_EQ(takeLog(), "make 1 remove 2 insert 1 ");
  EXPECT_EQ(selected(*view), "x--");
  EXPECT_TRUE(second->isDestroyed());
  EXPECT_EQ(view->getButtons()[0]->parent()->positionOf(*view->getButtons()[0]), 3U);
  tap(50);  // it is open already
  EXPECT_EQ(takeLog(), "");

  view->setContentIndex(9);  // there is none
  EXPECT_EQ(takeLog(), "make 9 ");
  EXPECT_EQ(selected(*view), "x--");
  view->selectButton(3);
  EXPECT_EQ(selected(*view), "--x");
  view->removeTabViewContent();
  view->removeTabViewContent();
  EXPECT_EQ(takeLog(), "remove 1 ");
  EXPECT_FALSE(view->getContent());
  view->insertTabViewContent(made = make<Rect>(0, 0, 100, 67));
  view->insertTabViewContent(made);  // the same again stays
  EXPECT_EQ(takeLog(), "insert 7 insert 7 ");
  EXPECT_TRUE(made->isOnStage());
}

TEST_F(TabViews, LetTheLastRequestWin) {
  Ref<QVTabView> view;
  const auto page = [] { return Ref<DisplayObject>(make<Rect>(0, 0, 10, 10)); };
  const Ref<DisplayObject> other = page();
  view = app().stage.insert(
      make<QVTabView>({.contentCallback = [&](std::size_t) { return page(); },
                       .onRemove = [&](QVTabView& tabs, DisplayObject&) { tabs.insertTabViewContent(other); }}));
  view->setContentIndex(1);
  EXPECT_EQ(view->getContent(), other);
  EXPECT_EQ(other->parent()->numChildren(), 1U);
  view->setContentIndex(1);  // it leaves, however much it is asked for
  EXPECT_TRUE(view->getContent() && view->getContent()->isOnStage());
}
