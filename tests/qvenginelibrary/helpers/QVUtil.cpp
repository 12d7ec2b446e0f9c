#include "QVUtil.h"

#include <cmath>

#include "LibraryModules.h"
#include "QVTable.h"
#include "QVTableProxy.h"
#include "Shapes.h"
#include "TestApplication.h"

class UtilitiesTest : public TestApplication {
 protected:
  UtilitiesTest() { addLibraryModules(); }

  /// What one dump printed, with the identities of records as "#".
  std::string dumped(const Value& value, const PrintOptions& options) {
    printTable(value, options);
    std::string text = takePrinted();
    for (std::size_t at; (at = text.find("table: ")) != std::string::npos;) {
      text.replace(at, text.find_first_of(" \n", at + 7) - at, "#");
    }
    return text;
  }
};

TEST_F(UtilitiesTest, SafeCallsTurnErrorsIntoEvents) {
  std::vector<std::string> errors;
  app().events.addListener("unhandledError", [&](UnhandledErrorEvent& event) {
    errors.push_back(event.errorMessage);
    EXPECT_TRUE(event.safeCall);
    EXPECT_TRUE(event.stackTrace.starts_with(event.errorMessage));
  });
  EXPECT_EQ(safeCall([](int a, int b) { return a + b; }, 1, 2), 3);
  EXPECT_TRUE(safeCall([] {}));
  EXPECT_TRUE(errors.empty());
  EXPECT_FALSE(safeCall([] { throw Error("first"); }));
  EXPECT_EQ(safeCall([]() -> int { throw std::runtime_error("second"); }), std::nullopt);
  EXPECT_EQ(errors, (std::vector<std::string>{"first", "second"}));
}

TEST_F(UtilitiesTest, DumpsShowAllButWhatWasShown) {
  Record inner{{1, "1"}};
  const Record record{{"inner", inner}, {"n", 1}, {"secret", 5}};
  inner.set("self", record);
  EXPECT_EQ(dumped(record, {.skipKeys = {"secret"}, .indentSize = 1}),
            "printTable call :\n"
            " # {\n"
            "  [\"inner\"] = # {\n"
            "   [1] = \"1\",\n"
            "   [\"self\"] = # {\n"
            "    *#\n"
            "   },\n"
            "  },\n"
            "  [\"n\"] = 1,\n"
            "  [\"secret\"] = (skipped),\n"
            " }\n");
  EXPECT_EQ(dumped(Record{{"a", inner}, {"b", Record{}}}, {.maxDepth = 1, .skipValues = {inner}, .customIndent = ">"}),
            "printTable call :\n"
            "># {\n"
            ">>[\"a\"] = # { (skipped) },\n"
            ">>[\"b\"] = # {\n"
            ">>>(max depth limit reached)\n"
            ">>},\n"
            ">}\n");
  inner.set("self", {});
}

TEST_F(UtilitiesTest, DumpsTellTheViewsInAViewApart) {
  Record source;
  for (int i = 0; i < 10; ++i) source.append(Record{{"a", Record{}}, {"b", Record{}}, {"c", Record{}}});
  EXPECT_EQ(dumped(TableProxy::newReadOnly(source), {}).find('*'), std::string::npos);
}

TEST_F(UtilitiesTest, LongDumpsArePrintedInParts) {
  printTable(Record::list(std::vector<Value>(6998, 0)));
  EXPECT_EQ(takePrinted().find("(cont.)"), std::string::npos);
  printTable(Record::list(std::vector<Value>(6999, 0)));
  EXPECT_TRUE(takePrinted().ends_with("printTable call (cont.) :\n    }\n"));
}

TEST_F(UtilitiesTest, RelativeModuleNames) {
  const std::string origin = "library.Contents.Rating.Rating";
  EXPECT_EQ(relativePath("Data", origin), "library.Contents.Rating.Data");
  EXPECT_EQ(relativePath("../Feedback.Sheet", origin), "library.Contents.Feedback.Sheet");
  EXPECT_EQ(relativePath("../../../../../x", origin), "x");
  EXPECT_EQ(relativePath("x", "alone"), "x");
}

TEST_F(UtilitiesTest, CopiesOfFiles) {
  const auto copy = [](bool overwrite) {
    return copyFile("from.txt", Directory::kDocuments, "to.txt", Directory::kTemporary, overwrite);
  };
  EXPECT_EQ(copy(false), CopyResult::kNoSource);
  const std::string content("a\0b\n", 4);
  app().files.write("from.txt", Directory::kDocuments, content);
  EXPECT_EQ(copy(false), CopyResult::kCopied);
  EXPECT_EQ(app().files.read("to.txt", Directory::kTemporary), content);
  app().files.write("from.txt", Directory::kDocuments, "new");
  EXPECT_EQ(copy(false), CopyResult::kTargetExists);
  EXPECT_EQ(app().files.read("to.txt", Directory::kTemporary), content);
  EXPECT_EQ(copy(true), CopyResult::kCopied);
  EXPECT_EQ(app().files.read("to.txt", Directory::kTemporary), "new");
  EXPECT_EQ(copyFile("from.txt", Directory::kDocuments, "no/folder/to.txt", Directory::kResource), CopyResult::kFailed);
  EXPECT_TRUE(takePrinted().ends_with("error!\n"));
}

TEST_F(UtilitiesTest, TimeStamps) {
  EXPECT_EQ(makeTimeStamp("1970-01-02T00:00:01Z"), 86401);
  EXPECT_EQ(makeTimeStamp("1970-01-02T00:00:01.5"), 86401);
  EXPECT_EQ(makeTimeStamp("1970-01-02T01:30:00+01:30"), 86400);
  EXPECT_EQ(makeTimeStamp("1970-01-01T22:30:00-0130"), 86400);
  EXPECT_EQ(makeTimeStamp("yesterday"), std::nullopt);
  EXPECT_EQ(minElement({3, 1, 2}), 1);
  EXPECT_EQ(minElement({20000}), 20000);
  EXPECT_EQ(minElement({}), 10000);
}

TEST_F(UtilitiesTest, ObjectsSpreadAlongAnAxis) {
  const auto one = make<Rect>(0, 0, 20, 10), two = make<Rect>(0, 0, 20, 10);
  distributeAlongAxis({.objects = {one, two}, .segmentSize = 100});
  EXPECT_EQ(one->x, -20);
  EXPECT_EQ(two->x, 20);
  distributeAlongAxis({.objects = {one, two},
                       .coordinate = Axis::kY,
                       .segmentSize = 100,
                       .leftSpaceSizeFactor = 0,
                       .rightSpaceSizeFactor = 0});
  EXPECT_EQ(one->y, -45);
  EXPECT_EQ(two->y, 45);
  distributeAlongAxis({.objects = {one}, .segmentSize = 100, .leftSpaceSizeFactor = 0, .rightSpaceSizeFactor = 0});
  EXPECT_EQ(one->x, 0);
  EXPECT_EQ(convertReferencePointConstantsToAnchor(ReferencePoint::kBottomLeft), (Point{0, 1}));
  EXPECT_TRUE(isDisplayObject(one));
  one->destroy();
  EXPECT_FALSE(isDisplayObject(one));
}

TEST_F(UtilitiesTest, FingersThatMoveFarScrollTheList) {
  const Ref<Rect> list = app().stage.insert(make<Rect>(50, 50, 100, 100));
  const Ref<Rect> button = app().stage.insert(make<Rect>(50, 50, 20, 20));
  std::string log;
  list->addListener("touch", [&](TouchEvent& event) { log += std::string("list ") + nameOf(event.phase) + ", "; });
  const std::function<Value(TouchEvent&)> listener = [&](TouchEvent& event) {
    log += std::string("button ") + nameOf(event.phase) + ", ";
    return true;
  };
  button->addListener("touch", newTouchEventListenerForScrollListObjects(*list, listener));
  app().touches.feed(TouchPhase::kBegan, {50, 50});
  app().touches.feed(TouchPhase::kMoved, {57, 57});
  EXPECT_EQ(std::exchange(log, {}), "button began, button moved, ");
  app().touches.feed(TouchPhase::kMoved, {50, 42});
  EXPECT_EQ(log, "button cancelled, list moved, ");
}
