/*
 * Feeds level documents to the reader and checks how it joins their items: each link names two
 * ids, and the items found get each other in linksTo and linksFrom. The texts made by links() show
 * the result in short form.
 */
#include "QVDameReader.h"

#include "Json.h"
#include "LibraryModules.h"
#include "TestApplication.h"

class Exports : public TestApplication {
 protected:
  Exports() { addLibraryModules(); }

  Value read(const std::string& document) {
    // The loader keeps its own copy of the document, because it runs only when the module is read.
    // The text has to be valid JSON.
    app().modules.add("level", [document] { return decodeJson(document).value(); });
    return QVDameReader->readFile("level");
  }
  /// Who the items of the first layer lead to, and who leads to them.
  static std::string links(const Value& level) {
    std::string text;
    // Lists count from 1. Anything that is not a record is taken as an empty one, so odd documents
    // give an empty text.
    for (const Value& item : level["layers"][1]["items"].get(Record()).items()) {
      text += item["name"].get("?");
      for (const auto& [list, sign] : {std::pair("linksTo", '>'), std::pair("linksFrom", '<')}) {
        if (item[list].isRecord()) text += sign;
        for (const Value& other : item[list].get(Record()).items()) text += other["name"].get("?");
      }
      text += ' ';
    }
    return text;
  }
};

TEST_F(Exports, LinkTheirItemsOnce) {
  // The number 1 and the text "1" are different ids: a leads to b and c, and b leads to c.
  const Value level = read(R"({"layers": [{"items": [
      {"linkId": 1, "name": "a"}, {"linkId": 2, "name": "b"}, {"linkId": "1", "name": "c"}, {"name": "d"}]}],
      "links": [{"from": 1, "to": 2}, {"from": 1, "to": "1"}, {"from": 2, "to": "1"}], "title": "Meadow"})");
  EXPECT_EQ(links(level), "a>bc b>c<a c<ab d ");
  EXPECT_EQ(level["title"], "Meadow");
  // Reading again must not join the items a second time, which would show as "a>bcbc".
  EXPECT_EQ(QVDameReader->readFile("level"), level);
  EXPECT_EQ(links(level), "a>bc b>c<a c<ab d ");
}

TEST_F(Exports, MayHoldAnything) {
  // Links with a missing, unknown or unusable end are dropped. Of two items with the same id the
  // later one gets the links, and a linksTo that is no list gives way to one only when a link
  // needs it.
  const struct {
    const char *document, *links;
  } kCases[] = {
      {R"({"layers": [{"items": [{"name": "a", "linkId": 1}]}]})", "a "},
      {R"({"links": [{"from": 1, "to": 2}]})", ""},
      {R"({"layers": 5, "links": "none"})", ""},
      {R"({"layers": [{"items": [null, 7, "text", {"name": "a", "linkId": 1}, {"name": "b", "linkId": {}}]}, null, 3, {}],
           "links": [null, 4, {}, {"from": 1}, {"to": 1}, {"from": 1, "to": 9}, {"from": 9, "to": 1}, {"from": {}, "to": 1}]})",
       "? ? ? a b "},
      {R"({"layers": [{"items": [{"name": "a", "linkId": 1, "linksTo": "b"}, {"name": "b", "linkId": 1}]}],
           "links": [{"from": 1, "to": 1}]})",
       "a b>b<b "},
      {R"({"layers": [{"items": [{"name": "a", "linkId": 1, "linksTo": 3}]}], "links": [{"from": 1, "to": 1}]})",
       "a>a<a "},
  };
  for (const auto& [document, expected] : kCases) {
    restart();
    addLibraryModules();
    EXPECT_EQ(links(read(document)), expected) << document;
  }
  EXPECT_EQ(printed, "");
}

TEST_F(Exports, AreDocumentsAmongTheResources) {
  EXPECT_TRUE(QVDameReader->readFile("QVBuildSettings").isRecord());
  EXPECT_TRUE(QVDameReader->readFile("levels.missing").isAbsent());
  EXPECT_TRUE(QVDameReader->readFile("qvenginelibrary.QVTimer").isAbsent()) << "it is no document";
}
