#include "QVI18n.h"

#include <gmock/gmock.h>

#include "LibraryModules.h"
#include "PluralRules.h"
#include "QVServiceHooks.h"
#include "QVStyle.h"
#include "TestApplication.h"

/// An application with tables of its own: the game's lie in "game/", those of the library where they always lie.
class Languages : public TestApplication {
 protected:
  void start(LocalisationConfig config, const std::string& systemLanguage = "en") {
    config.localesFolder = "game/";
    config.localesPath = "texts.";
    config.getLocaleData = [this](const std::string& owner, const std::string& locale) {
      asked.push_back(owner + locale);
      const auto found = tables.find(owner + locale);
      return found == tables.end() ? Record() : found->second;
    };
    restart();
    addLibraryModules();
    app().facts.language = systemLanguage;
    app().modules.add("QVConfig.QVI18nConfig", [config] { return Value(config); });
    asked.clear();
    static_cast<void>(*QVI18n);
  }

  static constexpr const char* kLibrary = "qvenginelibrary/localization/";
  std::map<std::string, Record> tables;
  std::vector<std::string> asked;
};

TEST_F(Languages, EverythingIsInEnglishUnlessOthersAreSupported) {
  start({}, "pt-BR");
  EXPECT_EQ(QVI18n->getLocale(), "en");
  EXPECT_EQ(asked, (std::vector<std::string>{"game/en", kLibrary + std::string("en")}));

  start({.supportedLocales = {"pt", "en"}}, "pt-BR");
  EXPECT_EQ(QVI18n->getLocale(), "pt");
  EXPECT_EQ(asked.size(), 4U);
  EXPECT_EQ(asked.front(), "game/pt");
}

TEST_F(Languages, FallBackFromTheNearestToTheLast) {
  start({.supportedLocales = {"pt"}});
  const auto chain = [](const char* locale, const char* lastResort) {
    return QVI18n->fallbackChain({locale, lastResort});
  };
  EXPECT_EQ(chain("pt_BR", "en"), (std::vector<std::string>{"pt-BR", "pt", "en"}));
  EXPECT_EQ(chain("en", "en"), (std::vector<std::string>{"en"}));
  EXPECT_EQ(chain("en", "en-US"), (std::vector<std::string>{"en-US", "en"}));
  EXPECT_EQ(chain("enx", "en"), (std::vector<std::string>{"enx", "en"}));
  EXPECT_EQ(QVI18n->fallbackChain(), std::vector<std::string>{"en"});
  EXPECT_EQ(QVI18n->getNearestSupportedLocale({"pt-BR"}), "pt");
  EXPECT_EQ(QVI18n->getNearestSupportedLocale(), std::nullopt);
}

TEST_F(Languages, TextsAreFoundByTheirKeys) {
  tables["game/pt"] = {{"hello", "ola"}};
  tables["game/en"] = {{"hello", "hello"}, {"bye", "bye"}, {"menu", Record{{"play", "PLAY"}}}, {"Not now.", "LATER"}};
  tables[kLibrary + std::string("en")] = {{"bye", "so long"}, {"menu", Record{{"quit", "QUIT"}}}, {"broken", 5}};
  start({.currentLocale = "pt", .supportedLocales = {"pt"}});
  EXPECT_THAT(takePrinted(), testing::HasSubstr("broken"));
  EXPECT_EQ(QVI18n->t("hello"), "ola");
  EXPECT_EQ(QVI18n->t("hello", {{"locale", "en"}}), "hello");
  EXPECT_EQ(QVI18n->t("bye"), "so long");  // the library's counts
  EXPECT_EQ(QVI18n->t("menu.play") + QVI18n->t("menu.quit"), "PLAYQUIT");
  EXPECT_EQ(QVI18n->getNode("menu")["quit"], Value("QUIT"));
  EXPECT_EQ(QVI18n->t("Not now"), "LATER");
  EXPECT_EQ(QVI18n->t("Lets do it!"), "Lets do it!");
  EXPECT_EQ(QVI18n->t("missing", {{"default", "%{as} it is"}}), "%{as} it is");
  EXPECT_THROW(QVI18n->t(""), Error);
}

TEST_F(Languages, PlacesInATextAreFilled) {
  start({});
  Record options = Record::list({7, "lives"});
  options.set("name", "100%d");
  options.set("coins", 12.5);
  const std::pair<const char*, const char*> kCases[] = {
      {"%{name}, %{ name }!", "100%d, 100%d!"},  // a value is never read as a format
      {"%{nobody}", "nil"},
      {"%<coins>.d or %<coins>.f", "12 or 12.500000"},
      {"%<coins>.x", "c"},
      {"%d %s", "7 lives"},
      {"%%{name} %%<name>.s", "%{name} %<name>.s"},
      {"50% off, 50%% off", "50% off, 50% off"},
      {"%{open %<open", "%{open %<open"},
      {"%<coins>. %<coins>.", "%<coins>. %<coins>."},
      {"%d %s %d", "7 lives %d"},
  };
  for (const auto& [text, expected] : kCases) EXPECT_EQ(QVI18n->t(text, options), expected) << text;
}

TEST_F(Languages, CountsChooseTheForm) {
  tables["game/en"] = {{"lives", Record{{"one", "%{count} life"}, {"other", "%{count} lives"}}}};
  start({});
  EXPECT_EQ(QVI18n->t("lives", {{"count", 1}}), "1 life");
  EXPECT_EQ(QVI18n->t("lives", {{"count", -1}}), "-1 life");
  EXPECT_EQ(QVI18n->t("lives", {{"count", 0}}), "0 lives");

  const std::tuple<const char*, double, const char*> kCases[] = {
      {"fr", 0, "one"}, {"fr", 2, "other"}, {"ja", 1, "other"}, {"ru", 21, "one"},  {"ru", 12, "many"},
      {"ru", 3, "few"}, {"pl", 21, "many"}, {"ar", 0, "zero"},  {"ar", 103, "few"}, {"cs", 1.5, "many"},
      {"xx", 1, "one"}, {"iw", 2, "two"},   {"fil", 2, "one"},
  };
  for (const auto& [language, count, form] : kCases) EXPECT_EQ(pluralForm(language, count), form) << language << count;
}

TEST_F(Languages, SheetsWithWordsInThemAreTranslatedWhole) {
  start({});
  constexpr char kSheet[] = "assets/General/General-sheet.png";
  const auto info =
      make<SheetInfo>(SheetInfo::Sheet(), std::unordered_map<std::string, int>{{"released", 1}, {"off", 2}});
  app().modules.bind("texts.en.assets.General.General-sheet", info);
  EXPECT_EQ(lt(ImageParams{.name = "off", .imageSheet = kSheet}).imageSheet.path,
            "game/en/assets/General/General-sheet.png");
  const ButtonStyle button = lt(ButtonStyle{.imageSheet = kSheet, .defaultImage = "released", .overImage = "pressed"});
  EXPECT_EQ(button.imageSheet.path, kSheet) << "the other sheet has only one of its frames";
  EXPECT_NE(lt(ButtonStyle{.imageSheet = kSheet, .defaultImage = "released"}).imageSheet.path, kSheet);
  EXPECT_NE(lt(ButtonStyle{.imageSheet = kSheet, .middleImage = "middle"}).imageSheet.path, kSheet);
  const StateImageParams states{.imageSheet = kSheet, .states = {{true, "released"}, {false, "off"}}};
  EXPECT_EQ(lt(states).imageSheet.sheetInfo(), "texts.en.assets.General.General-sheet");
  EXPECT_EQ(lt(states, {.locale = "pt", .fallbackLocale = "pt"}).imageSheet.path, kSheet);
}

TEST_F(Languages, StylesMayBeOfALanguage) {
  start({.currentLocale = "pt", .supportedLocales = {"pt"}});
  const ImageParams ribbon{.name = "ribbon", .imageSheet = "General.png"};
  app().modules.bind(
      "Popup", StyleSheet{.text = {{"title", {.font = "gamefont", .size = 30, .color = Colour(1, 0, 0)}},
                                   {"text", {.color = Colour(0)}}},
                          .buttons = {{"ok", {.defaultImage = "ok", .labelColor = {Colour(1, 0, 0), Colour(0, 1, 0)}}},
                                      {"no", {.labelColor = {Colour(1, 0, 0)}}}},
                          .holder = {{"plate", {.image = ribbon, .text = "title", .xOffset = 5}}},
                          .tutorial = {ribbon, ribbon}});
  app().modules.bind("texts.en.Popup", StyleSheet{.text = {{"title", {.size = 28}}, {"text", {.size = 18}}}});
  app().modules.bind("texts.pt.Popup",
                     StyleSheet{.text = {{"title", {.size = 24}}, {"text", {.color = Colour(1)}}},
                                .buttons = {{"ok", {.labelColor = {Colour(0, 0, 1)}}}, {"no", {.fontSize = 12}}},
                                .holder = {{"plate", {.image = {.name = "fita"}}}},
                                .tutorial = {{.name = "fita"}}});
  StyleSheet sheet = localizeStylesheet("Popup");
  EXPECT_EQ(sheet.text["title"].size, 24);
  EXPECT_EQ(sheet.text["title"].font, "gamefont");
  EXPECT_EQ(sheet.text["title"].color, Colour(1, 0, 0));
  EXPECT_EQ(sheet.text["text"].size, 18);
  EXPECT_EQ(sheet.text["text"].color, Colour(1));
  EXPECT_EQ(sheet.buttons["ok"].defaultImage, "ok");
  EXPECT_EQ(sheet.buttons["ok"].labelColor.default_, Colour(0, 0, 1));
  EXPECT_EQ(sheet.buttons["ok"].labelColor.over, Colour(0, 1, 0));
  EXPECT_EQ(sheet.buttons["no"].labelColor.during(true), Colour(1, 0, 0));
  const HolderStyle& plate = sheet.holder["plate"];
  EXPECT_EQ(plate.image.name + " " + plate.image.imageSheet.path, "fita General.png");
  EXPECT_EQ(plate.text.id, Key("title"));
  EXPECT_EQ(plate.xOffset, 5);
  EXPECT_EQ(sheet.tutorial.at(0).name + " " + sheet.tutorial.at(1).name, "fita ribbon");
  EXPECT_EQ(localizeStylesheet("Popup", {.locale = "en"}).text["title"].size, 28);
}

TEST_F(Languages, MessagesAreTranslatedByTheirFormat) {
  tables["game/en"] = {{"beaten", "%{score} points in %{game}!"}};
  start({});
  const Record message{{"message", "beaten"}, {"messageOptions", Record{{"score", 1250}}}, {"picture", "win.png"}};
  const Record shown = QVI18n->lt(kShareFormat, message, {{"score", 0}, {"game", "Wendrel"}});
  EXPECT_EQ(shown["message"], "1250 points in Wendrel!");
  EXPECT_TRUE(shown["messageOptions"].isAbsent());
  EXPECT_EQ(shown["picture"], "win.png");
  EXPECT_EQ(message["message"], "beaten");
  EXPECT_TRUE(message["messageOptions"]["game"].isAbsent());
  QVI18n->reset();
  EXPECT_EQ(QVI18n->t("beaten"), "beaten");
}

TEST_F(Languages, ThePlayersChoiceIsKept) {
  const LocalisationConfig config{.supportedLocales = {"en", "pt"}};
  start(config);
  QVI18n->setLocale("pt-PT");
  EXPECT_EQ(QVI18n->getLocale(), "pt");
  start(config);
  EXPECT_EQ(QVI18n->getLocale(), "pt");
  QVI18n->setLocale("fr");
  EXPECT_EQ(QVI18n->getLocale(), "en");
  QVI18n->setLocale({});
  EXPECT_EQ(QVI18n->getLocale(), "en");
}

TEST_F(Languages, TheShippedTableAnswers) {
  restart();
  addLibraryModules();
  EXPECT_EQ(QVI18n->t("QV Generic Confirm"), "OK");
  EXPECT_EQ(QVI18n->li("Strings.json"), "localization/en/Strings.json");  // any file will do
  EXPECT_EQ(QVI18n->li("Icon.png"), "Icon.png");
  EXPECT_THAT(QVI18n->t("QVFeedback Default Thanks Dialogue Message", {{"appName", "Wendrel"}}),
              testing::HasSubstr("make Wendrel better"));
}
