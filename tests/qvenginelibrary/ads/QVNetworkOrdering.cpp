#include "QVNetworkOrdering.h"

#include "AdsTest.h"
#include "QVNetworkLoader.h"

namespace {

using testing::ElementsAre;

struct QVNetworkOrderingTest : AdsTest {
  static Ref<AdNetwork> network(const std::string& name, double weight, double priority) {
    const auto made = make<FakeAdNetwork>();
    made->name = name;
    made->addConfiguration(AdKind::kInterstitial, {.weight = weight, .backfillPriority = priority});
    return made;
  }
  static std::string draw(QVNetworkOrdering& ordering) {
    std::string names;
    for (const auto& next : ordering.generateNewOrderedNetworkList()) names += next->name;
    return names;
  }
};

TEST_F(QVNetworkOrderingTest, OneIsDrawnAndTheOthersFollowByPriority) {
  const auto a = network("a", 3, 2), b = network("b", 1, -1), c = network("c", 0, 1), d = network("d", 0, 0);
  QVNetworkOrdering ordering(AdKind::kInterstitial, "Home", {a, b, c, d});
  std::map<std::string, int> drawn;
  for (int i = 0; i < 4000; ++i) ++drawn[draw(ordering)];
  EXPECT_THAT(drawn, ElementsAre(testing::Pair("ac", testing::AllOf(testing::Gt(2850), testing::Lt(3150))),
                                 testing::Pair("bca", testing::_)));

  a->addExtraConfiguration(AdKind::kInterstitial, "Map", {.weight = 0});
  b->addExtraConfiguration(AdKind::kInterstitial, "Map", {.weight = 0});
  QVNetworkOrdering onMap(AdKind::kInterstitial, "Map", {a, b, c, d});
  EXPECT_EQ(draw(onMap), "ca") << "0 is a value, and the priority is that of all screens";
}

TEST_F(QVNetworkOrderingTest, NamesStandForUsesOfANetwork) {
  const struct {
    const char* name;
    bool exists;
  } kNames[] = {{"adx", true},   {"adx-1", true}, {"adx-12", true}, {"adx-1-2", false}, {"adx-", false},
                {"adx1", false}, {"-1", false},   {"", false},      {"7", false}};
  for (const auto& [name, exists] : kNames) {
    EXPECT_EQ(QVNetworkLoader->networkExists(name), exists) << name;
    EXPECT_EQ(QVNetworkLoader->serves(name, AdKind::kBanner), exists) << name;
  }
  EXPECT_FALSE(QVNetworkLoader->serves("adx", AdKind::kMoreGames));
  EXPECT_NE(QVNetworkLoader->getInstance("adx-1"), QVNetworkLoader->getInstance("adx-2"));
  EXPECT_EQ(QVNetworkLoader->getInstance("vmax-1"), QVNetworkLoader->getInstance("vmax-2"));
}

}  // namespace
