// Modules by name, and the global names that stand for them.
#include "Modules.h"

#include <gmock/gmock.h>

#include "Handle.h"
#include "TestApplication.h"

namespace {

std::string* diary = nullptr;

struct Shelf : Counted {
  explicit Shelf(std::string given) : name(std::move(given)) { *diary += "+" + name + " "; }
  ~Shelf() override { *diary += "-" + name + " "; }
  std::string name;
  int books = 0;
};

constexpr Handle<Shelf> Upper{"shelves.upper"};
constexpr Handle<Shelf> Lower{"shelves.lower"};
constexpr Handle<Shelf> Broken{"shelves.broken"};

constexpr ModuleEntry kShelves[] = {
    {"shelves.upper",
     []() -> Value {
       Lower->books = 3;
       return make<Shelf>("upper");
     }},
    {"shelves.lower", []() -> Value { return make<Shelf>("lower"); }},
    {"shelves.circle", []() -> Value { return app().modules.load("shelves.circle"); }},
    {"shelves.broken", []() -> Value { throw Error("no wood"); }},
    {"shelves.silent", []() -> Value { return {}; }},
};

class ModulesByName : public TestApplication {
 protected:
  ModulesByName() {
    diary = &written;
    application->modules.add(kShelves);
  }
  ~ModulesByName() override { application.reset(); }

  static std::string errorOf(const std::function<void()>& call) {
    try {
      call();
    } catch (const Error& error) {
      return error.what();
    }
    return "none";
  }
  std::string written;
};

}  // namespace

TEST_F(ModulesByName, LoadAtTheirFirstUseAndEndInReverse) {
  EXPECT_FALSE(Upper.isLoaded());
  EXPECT_TRUE(Upper.isKnown());
  EXPECT_EQ(written, "");
  EXPECT_EQ(Upper->name, "upper");
  EXPECT_EQ(Lower->books, 3);
  EXPECT_TRUE(Upper.isLoaded());
  EXPECT_EQ(written, "+lower +upper ");
  application->end();
  EXPECT_EQ(written, "+lower +upper -upper -lower ");
  EXPECT_FALSE(Upper.isLoaded());
  EXPECT_THAT(errorOf([] { Upper->books = 1; }), testing::HasSubstr("'shelves.upper' has ended"));
}

TEST_F(ModulesByName, NameWhatWentWrong) {
  const auto load = [](const char* name) { return [name] { app().modules.load(name); }; };
  EXPECT_EQ(errorOf(load("shelves.none")), "module 'shelves.none' not found");
  EXPECT_THAT(errorOf(load("shelves.circle")),
              testing::HasSubstr("'shelves.circle' is used while it is still loading"));
  EXPECT_EQ(errorOf(load("shelves.broken")), "no wood");
  EXPECT_EQ(errorOf(load("shelves.broken")), "no wood");  // and not "is still loading"
  EXPECT_THAT(errorOf([] { Broken->books = 1; }), testing::StartsWith("no wood"));
  EXPECT_EQ(application->modules.load("shelves.silent"), Value(true));
}

TEST_F(ModulesByName, StandForAnotherObjectOnceBound) {
  Upper->books = 1;
  const auto other = make<Shelf>("other");
  Upper.bind(other);
  EXPECT_EQ(&*Upper, other.get());
  EXPECT_EQ(application->modules.load("shelves.upper"), Value(other));
}

TEST_F(ModulesByName, AreFoundByTheLastResort) {
  application->modules.addFinder([](const std::string& name) { return name == "found" ? Value(7) : Value(); });
  EXPECT_EQ(application->modules.load("found"), Value(7));
  EXPECT_TRUE(application->modules.isLoaded("found"));
  EXPECT_THROW(application->modules.load("lost"), Error);
}

TEST_F(ModulesByName, AreAskedForThroughWhatTheProgramPutInPlace) {
  EntryPoint<Value(const std::string&)>& require = application->modules.require;
  const auto earlier = require.replace({});
  require.replace([earlier](const std::string& name) { return earlier("shelves." + name); });
  EXPECT_EQ(require("upper").peek<Shelf>(), &*Upper);
}
