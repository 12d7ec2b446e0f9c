#include "QVRequire.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "QVConfiguration.h"
#include "TestApplication.h"

using testing::HasSubstr;

class QVRequireTest : public TestApplication {
 protected:
  QVRequireTest() {
    addLibraryModules();
    app().modules.load(QVRequire.moduleName());
    add("games.Board", "board");
    add("games.Board-old", "never");  // the older versions have a folder of their own
    add("qvenginelibrary.old.Style-v1", "old style");
    add("qvenginelibrary.Style", "style");
    add("elsewhere.Button", "button");
    add("games.Switch", "switch");
  }

  void add(const std::string& name, Value value) {
    app().modules.add(name, [this, name, value] {
      ++loads[name];
      return value;
    });
  }
  std::string require(const std::string& name) { return app().modules.require(name).get("absent"); }

  std::map<std::string, int> loads;
};

TEST_F(QVRequireTest, FindsModulesOlderVersionsAndRedirections) {
  QVRequireConfig->insert({{"widget", "elsewhere.Button"}, {"toggle", "Switch"}});
  const std::pair<const char*, const char*> kCases[] = {
      {"games.Board", "board"},
      {"qvenginelibrary.Style-v1", "old style"},
      {"qvenginelibrary.Style-v7", "style"},  // there is no such version, so the current one serves
      {"widget", "button"},
      {"any.folder.widget", "button"},
      {"games.toggle", "switch"},  // a bare redirection stays in the folder
  };
  for (const auto& [name, value] : kCases) {
    EXPECT_EQ(require(name), value) << name;
    EXPECT_EQ(require(name), value) << name;
  }
  EXPECT_EQ(loads["games.Board"], 1);
  EXPECT_EQ(loads["qvenginelibrary.old.Style-v1"], 1);
}

TEST_F(QVRequireTest, ReportsWhatIsMissingOrFailsAndGoesOn) {
  EXPECT_EQ(require("games.Nothing"), "absent");
  EXPECT_EQ(takePrinted(), "module 'games.Nothing' not found\nmodule 'games.Nothing' not found\n");
  require("games.Nothing");
  EXPECT_NE(takePrinted(), "");

  app().modules.add("games.Broken", [this]() -> Value {
    if (++loads["games.Broken"] < 3) throw Error("a wire is loose");
    return "mended";
  });
  EXPECT_EQ(require("games.Broken"), "absent");
  EXPECT_THAT(takePrinted(), HasSubstr("a wire is loose"));
  EXPECT_EQ(require("games.Broken"), "mended");
}

TEST_F(QVRequireTest, RemembersWhatAnswersNothingOrFalse) {
  add("games.Quiet", {});
  add("games.No", false);
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(app().modules.require("games.Quiet"), Value(true));
    EXPECT_EQ(app().modules.require("games.No"), Value(false));
  }
  EXPECT_EQ(loads["games.Quiet"], 1);
  EXPECT_EQ(loads["games.No"], 1);
}
