#include "QVInteractionManager.h"

#include <gmock/gmock.h>

#include "ActionModule.h"
#include "Json.h"
#include "NativeInterface.h"
#include "QVBuildSettingsInfo.h"
#include "QVContentStack.h"
#include "QVInteractionGTMParser.h"
#include "QVRateDialogue.h"
#include "Stored.h"

using testing::HasSubstr;

namespace {

constexpr char kAction[] = "aGame.Action";

struct Noting : ActionModule {
  explicit Noting(std::vector<std::string>& log) : runs(log) {}
  bool run(const Record& params) override {
    runs.push_back(encodeJson(params));
    return true;
  }
  std::vector<std::string>& runs;
};

struct InteractionsTest : Stored {
  InteractionsTest() { startBuild(8); }
  void startBuild(int version) {
    start("simulator");
    QVBuildSettingsInfo->versionCode = version;
    app().modules.add(kAction, [this] { return Value(make<Noting>(runs)); });
  }
  /// Adds a rule as the maker would describe it.
  static void add(const std::string& id, const std::string& rule) {
    const auto read = QVInteractionGTMParser->newInteractionsConfig({{id, *decodeJson(rule)}});
    QVInteractionManager->addInteraction(id, read.at(id));
  }
  static void tell(const char* event, const Value& value = true, int times = 1) {
    while (times-- > 0) QVInteractionManager->notificationCenter->notify(std::string(event), value);
  }
  static bool perform(const std::string& id) { return QVInteractionManager->perform(id); }
  std::vector<std::string> runs;
};

TEST_F(InteractionsTest, CriteriaCountFlagAndTimeEvents) {
  add("count", R"({"criteria": {"win": {"update": "incremental", "condition": "multiple", "target": 5}}})");
  add("least", R"({"criteria": {"win": {"update": "incremental", "condition": "greater", "target": 3}}})");
  add("flag", R"({"criteria": {"rated": {"update": "flag", "condition": "flag", "target": false, "reset": "flag"}}})");
  add("days", R"({"criteria": {"shown": {"update": "timestamp", "condition": "timeDiffInDays", "target": 3}}})");

  EXPECT_FALSE(perform("count"));
  tell("win", true, 2);
  EXPECT_FALSE(perform("least"));
  tell("win", true, 3);
  EXPECT_TRUE(perform("least") && perform("count"));
  tell("win");
  EXPECT_FALSE(perform("count"));

  EXPECT_TRUE(perform("flag"));
  tell("rated", false);
  EXPECT_TRUE(perform("flag"));
  tell("rated");
  EXPECT_FALSE(perform("flag"));
  QVInteractionManager->reset("flag");
  EXPECT_TRUE(perform("flag"));

  EXPECT_TRUE(perform("days"));
  tell("shown");
  EXPECT_FALSE(perform("days"));
  application->suspend();
  advance(3.1 * 24 * 3600 * 1000, 1e8);
  application->resume();
  EXPECT_TRUE(perform("days"));
}

TEST_F(InteractionsTest, VersionsCountByTheirNumber) {
  const char* const flag =
      R"({"criteria": {"rated": {"update": "flagVersion", "condition": "flagVersion", "target": false}}})";
  const char* const update = R"({"criteria": {"any": {"condition": "versionUpdate", "target": "7"}},
                                 "action": {"config": "aGame.Action"}, "afterAction": "updateVersion"})";
  add("flag", flag);
  add("update", update);
  EXPECT_FALSE(perform("flag"));  // never rated at all
  tell("rated");
  EXPECT_FALSE(perform("flag"));
  EXPECT_TRUE(perform("update"));
  EXPECT_FALSE(perform("update"));

  for (const int version : {9, 10}) {
    application->suspend();
    startBuild(version);
    add("flag", flag);
    add("update", update);
    EXPECT_TRUE(perform("flag")) << version;
    EXPECT_TRUE(perform("update")) << version;
    tell("rated");
    EXPECT_FALSE(perform("flag")) << version;
  }
}

TEST_F(InteractionsTest, ActionsGetTheirOwnParametersWhereNoOthersAreGiven) {
  add("act", R"({"action": {"config": "aGame.Action", "params": {"a": 1, "b": {"c": 2, "d": 3}}}})");
  EXPECT_TRUE(QVInteractionManager->perform("act", {{"b", Record{{"c", 5}}}}));
  EXPECT_THAT(runs, testing::ElementsAre(R"({"a":1,"b":{"c":5,"d":3}})"));

  EXPECT_FALSE(perform("none"));
  EXPECT_THAT(takePrinted(), HasSubstr("QVInteractionManager :: WARNING :: no such interaction \"none\".\n"));
}

TEST_F(InteractionsTest, RulesShowTheLibrarysOwnDialogues) {
  app().native.hasFakeRatingPopup = true;
  const auto isShown = [](const char* text) { return app().stage.describe().find(text) != std::string::npos; };
  add("content", R"({"action": {"config": "qvenginelibrary.QVContents.QVContentRating.QVContentRating",
                                "params": {"rateAlert": {"message": "New levels?"}}}})");
  add("rate", R"({"action": {"config": "qvenginelibrary.QVRateDialogue"}})");
  add("thank", R"({"action": {"config": "qvenginelibrary.QVFeedbackDialogue",
                              "params": {"title": "Thanks", "actions": [{"buttonLabel": "Bye"},
                                         {"buttonLabel": "Go", "config": "aGame.Action", "params": {"to": "sea"}}]}}})");
  add("none", R"({"action": {"config": "aGame.Missing"}})");
  const auto stack = make<QVContentStack>();
  stack->gameObject_start();
  EXPECT_TRUE(QVInteractionManager->perform("content", {}, stack.get()));
  EXPECT_TRUE(isShown("New levels?"));
  EXPECT_TRUE(perform("rate"));
  EXPECT_EQ(QVRateDialogue->contentStack->getAmountContents(), 1u);
  EXPECT_TRUE(perform("thank"));
  ASSERT_NE(app().native.alert(), nullptr);
  EXPECT_EQ(app().native.alert()->title, "Thanks");
  app().native.answerAlert(2);
  advance(50);
  EXPECT_THAT(runs, testing::ElementsAre(R"({"to":"sea"})"));
  EXPECT_FALSE(perform("none"));
}

TEST_F(InteractionsTest, RulesThatCannotBeReadAreLeftOut) {
  const Value document = *decodeJson(R"({"remote": "a tag that nobody has", "odd": {"criteria": 5, "action": "x"},
      "unknown": {"criteria": {"win": {"update": "nothing", "condition": 7}}}})");
  const auto rules = QVInteractionGTMParser->newInteractionsConfig(document.get(Record()));
  EXPECT_THAT(takePrinted(), HasSubstr("\"remote\" is left out"));
  EXPECT_EQ(rules.size(), 2u);
  QVInteractionManager->addInteraction("unknown", rules.at("unknown"));
  tell("win");
  EXPECT_TRUE(perform("unknown"));
}

}  // namespace
