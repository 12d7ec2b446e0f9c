#include "Persistent.h"

#include "QVDB.h"
#include "Stored.h"

namespace {

struct Pack : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<std::string> name;
  Attribute<bool> consumable;
  Attribute<Record> credits;
  Attribute<Value> anything;
  Attribute<std::int64_t> shop_id;
};
struct Shop : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<std::string> place;
};
/// The same table as other code knows it.
struct ForeignPack : PersistentObject {
  Attribute<std::int64_t> id;
  Attribute<std::string> name;
  Attribute<double> price;
};
struct Word : PersistentObject {
  Attribute<std::string> text;
  Attribute<std::int64_t> uses;
};

struct PersistentTest : Stored {
  PersistentTest() {
    start("device");
    for (PersistentTable* table : {static_cast<PersistentTable*>(&packs), static_cast<PersistentTable*>(&shops),
                                   static_cast<PersistentTable*>(&words)}) {
      table->establish_connection(QVDB->path);
      table->createTable();
    }
  }
  Ref<Pack> add(const char* name) {
    auto pack = make<Pack>();
    pack->name = name;
    packs.save(*pack);
    return pack;
  }
  std::string rowText(std::int64_t id) {
    const Value key[] = {id};
    const Record row = *packs.nrows("SELECT * FROM pack WHERE id = ?", key)();
    return row["consumable"].toText() + " " + row["credits"].toText() + " " + row["anything"].toText();
  }

  PersistentClass<Pack> packs{"Pack",
                              {{"id", &Pack::id, "INTEGER PRIMARY KEY"},
                               {"name", &Pack::name, "CHAR"},
                               {"consumable", &Pack::consumable, "CHAR"},
                               {"credits", &Pack::credits, "CHAR"},
                               {"anything", &Pack::anything, ""},
                               {"shop_id", &Pack::shop_id, "INTEGER"}}};
  PersistentClass<Shop> shops{"Old.Shop", {{"id", &Shop::id, "INTEGER PRIMARY KEY"}, {"place", &Shop::place, "CHAR"}}};
  PersistentClass<Word> words{"Word", {{"text", &Word::text, "CHAR PRIMARY KEY"}, {"uses", &Word::uses, "INTEGER"}}};
};

TEST_F(PersistentTest, ObjectsComeBackAsTheyWere) {
  const Ref<Pack> pack = add("it's; DROP TABLE pack --");
  EXPECT_EQ(*pack->id, 1);
  pack->consumable = true;
  pack->credits = Record{{"coins", 5}};
  pack->anything = 2.5;
  packs.save(*pack);
  EXPECT_EQ(rowText(1), "true {\"coins\":5} 2.5");

  const Ref<Pack> read = packs.find_by(&Pack::name, "it's; DROP TABLE pack --")();
  ASSERT_TRUE(read);
  EXPECT_TRUE(*read->consumable);
  EXPECT_EQ((*read->credits)["coins"].get(0), 5);

  // An absent attribute leaves the column alone, the null value empties it.
  read->credits = {};
  read->anything = nullValue;
  packs.save(*read);
  EXPECT_EQ(rowText(1), "true {\"coins\":5} nil");
  EXPECT_EQ(packs.getNumberOfRow(), 1);
}

TEST_F(PersistentTest, FindsByKeyByConditionAndByAttribute) {
  for (const char* name : {"a", "", "c"}) add(name);
  EXPECT_EQ(packs.getNumberOfRow("name <> ''"), 2);
  EXPECT_EQ(*packs.find(3)()->name, "c");
  EXPECT_FALSE(packs.find(4)());
  auto next = packs.find("name <> ''");
  EXPECT_EQ(*next()->name, "a");
  EXPECT_EQ(*next()->name, "c");
  EXPECT_FALSE(next());
  EXPECT_FALSE(next());
  EXPECT_FALSE(packs.find_by(&Pack::name, nullValue)());
  EXPECT_THROW(packs.find_by(&Pack::name, {}), Error);
  // Only a text that stands in the program can be a condition.
  EXPECT_THROW(packs.find(std::string("1 = 1")), Error);

  auto word = make<Word>();
  word->text = "1 = 1";
  words.save(*word);
  word->uses = 2;
  words.save(*word);
  EXPECT_EQ(*words.find("1 = 1")()->uses, 2);
  EXPECT_FALSE(words.find("text <> ''")());
  EXPECT_EQ(words.getNumberOfRow("text <> ''"), 1);
}

TEST_F(PersistentTest, ADeletedRowIsNotBroughtBack) {
  const Ref<Pack> pack = add("a");
  packs.delete_(*pack);
  packs.save(*pack);
  EXPECT_EQ(packs.getNumberOfRow(), 0);
}

TEST_F(PersistentTest, FailuresAreErrorsAndLeaveTheObjectNew) {
  auto first = make<Word>(), second = make<Word>();
  first->text = second->text = "same";
  words.save(*first);
  try {
    words.save(*second);
    FAIL();
  } catch (const Error& error) {
    EXPECT_STREQ(error.what(), "exec failed: 19 - Abort due to constraint violation");
  }
  second->text = "other";
  words.save(*second);
  EXPECT_EQ(words.getNumberOfRow(), 2);

  EXPECT_THROW(packs.nrows("SELECT * FROM nowhere"), Error);
  packs.execute("INSERT INTO pack (credits, consumable) VALUES ('no JSON', 'TRUE')");
  auto rows = packs.find();
  EXPECT_THROW(rows(), Error);
  packs.execute("UPDATE pack SET credits = NULL");
  EXPECT_TRUE(*packs.find()()->consumable);
  PersistentClass<Pack> homeless("Homeless", {{"id", &Pack::id, "INTEGER PRIMARY KEY"}});
  EXPECT_THROW(homeless.find(), Error);
}

TEST_F(PersistentTest, TwoClassesCanShareATable) {
  add("a");
  PersistentClass<ForeignPack> others("ForeignPack",
                                      {{"id", &ForeignPack::id, "INTEGER PRIMARY KEY"},
                                       {"name", &ForeignPack::name, "CHAR"},
                                       {"price", &ForeignPack::price, "REAL"}},
                                      {.table_name = "Pack"});
  others.establish_connection(QVDB->path);
  others.createTable();
  const Ref<ForeignPack> other = others.find(1)();
  other->price = 0.5;
  others.save(*other);
  EXPECT_EQ(*others.find(1)()->price, 0.5);
  EXPECT_EQ(*packs.find(1)()->name, "a");

  // One connection serves all, and opens again after it was closed.
  EXPECT_EQ(others.connection(), packs.connection());
  auto open = packs.find();
  EXPECT_EQ(others.close_connection(), DatabaseCode::kOk);
  EXPECT_FALSE(packs.connection());
  EXPECT_THROW(open(), Error);
  EXPECT_EQ(packs.getNumberOfRow(), 1);
}

TEST_F(PersistentTest, APreparedDatabaseCountsAtOnce) {
  add("a");
  packs.close_connection();
  std::filesystem::copy(QVDB->path, pathOf("prepared.db"));
  add("b");
  QVDB->copyDefaultDB(Directory::kDocuments, "prepared.db");
  EXPECT_EQ(packs.getNumberOfRow(), 1);
  add("c");
  EXPECT_EQ(make<Database>(QVDB->path)->run("SELECT * FROM pack").size(), 2u);
}

TEST_F(PersistentTest, ObjectsBelongToOthers) {
  const HasOne shopOf(shops, &Pack::shop_id);
  const HasMany packsOf(shops, packs, &Pack::shop_id);
  auto shop = make<Shop>();
  packsOf.set(*shop, {make<Pack>(), make<Pack>()});
  EXPECT_EQ(packs.getNumberOfRow(), 0);
  shops.save(*shop);
  const auto owned = packsOf.get(*shop);
  ASSERT_EQ(owned.size(), 2);
  EXPECT_EQ(*shopOf.get(*owned[1])->id, *shop->id);
  EXPECT_FALSE(shopOf.get(*make<Pack>()));
  EXPECT_EQ(shops.table_name, "old_shop");
}

}  // namespace
