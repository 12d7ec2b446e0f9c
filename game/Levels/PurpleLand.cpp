// The purple land: levels 39 to 57.

#include "LevelDesign.h"

using enum GoalKind;

namespace {

// 39. A fence of straight fours: take the boards, then build new ones.
constexpr GridLayout Grid39 = layout(
    "bcdfdcb"
    "bcdfdcb"
    "bcdfdcb"
    "bcdfdcb"
    "ggggggg"
    "dfbcbfd"
    "dfbcbfd"
    "dfbcbfd"
    "dfbcbfd");
LevelRecord level39() {
  return {.moves = 16,
          .threeStarsScore = 11500,
          .gridConfiguration = &Grid39,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfFour, 9}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}},
          .tutorial = explained("Link four zIbbs in a straight line,\nacross or down!", {kGoalArrow})};
}

// 40. Two notes with a beam, written in ooze: warm colours on the song, cold ones around it.
constexpr GridLayout Grid40 = layout(
    "aecdcdc"
    "eadcdcd"
    "aecaeac"
    "eadeaed"
    "aecaeac"
    "dcdacdc"
    "cdcedcd"
    "aeaeaea"
    "eaeaeae");
constexpr GridLayout Ooze40 = layout(
    "__OOOOO"
    "__OOOOO"
    "__O___O"
    "__O___O"
    "__O___O"
    "OOO_OOO"
    "OOO_OOO"
    "_______"
    "_______");
LevelRecord level40() {
  return {.moves = 17,
          .threeStarsScore = 13500,
          .gridConfiguration = &Grid40,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze40},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple, kAqua}}}};
}

// 41. The castle gate: whites behind hard bars; every chain inside cracks them, then more falls in.
constexpr GridLayout Grid41 = layout(
    "O_O_O_O"
    "_______"
    "cedbdec"
    "edLLLde"
    "bLgLgLb"
    "dLgLgLd"
    "bLgLgLb"
    "bLgLgLb"
    "eLgLgLe");
LevelRecord level41() {
  return {.moves = 28,
          .threeStarsScore = 20000,
          .gridConfiguration = &Grid41,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kWhite, 20}, {kBlue, 25}, {kOrange, 25}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}}};
}

// 42. The gate is open, and there is cake: three candles, then a layer for every chain.
constexpr GridLayout Grid42 = layout(
    "OgOgOgO"
    "OaOaOaO"
    "eeeeeee"
    "ececece"
    "ccccccc"
    "ggggggg"
    "fffffff"
    "fffffff"
    "OfffffO");
LevelRecord level42() {
  return {.moves = 17,
          .threeStarsScore = 27500,
          .gridConfiguration = &Grid42,
          .goalParams = {.score = 20000},
          .waves = {{.blocks = {kBlue, kRed, kPurple, kAqua}}},
          .savedInfos = LevelProgress::closedGate(1000)};
}

// 43. The cellar is full of ooze: break its floor of lumps and go down.
constexpr GridLayout Grid43 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "lLlLlLl"
    "aededea"
    "aeabaea"
    "ObababO");
constexpr GridLayout Ooze43 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "OOOOOOO"
    "OOOOOOO"
    "_OOOOO_");
LevelRecord level43() {
  return {.moves = 20,
          .threeStarsScore = 20000,
          .gridConfiguration = &Grid43,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze43},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple}}},
          .tutorial = explained("Ooze hides behind the lumps. Break in, then link the zIbbs on it!",
                                {{.name = "tutorial_arrow", .rotation = 180}})};
}

// 44. Ten oranges hang in a tree and none fall from above: take the leaves between them, and pick nine.
constexpr GridLayout Grid44 = layout(
    "ffbbbff"
    "fbdbdbf"
    "dbbbbbd"
    "bbdbdbb"
    "dbbbbbd"
    "bbdbdbb"
    "ffbebff"
    "ffeeeff"
    "ffeeeff");
LevelRecord level44() {
  return {.moves = 23,
          .threeStarsScore = 26000,
          .gridConfiguration = &Grid44,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kOrange, 9}}},
          .waves = {{.blocks = {kBlue, kGreen, kPurple, kAqua}}}};
}

// 45. A cat: pills come in at its ears only, and its eyes and nose are lumps in their way.
constexpr GridLayout Grid45 = layout(
    "dOOOOOd"
    "ddOOOdd"
    "dcdOdcd"
    "dcdcdcd"
    "cLcdcLc"
    "ddbbbdd"
    "cbbLbbc"
    "dalalad"
    "OcdddcO");
LevelRecord level45() {
  return {.moves = 28,
          .threeStarsScore = 29000,
          .gridConfiguration = &Grid45,
          .type = kGoalCollect,
          .goalParams = {.amount = 5},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange},
                     .blockChances = {{.number = {kPill}, .freq = 4}},
                     .blockLimits = {{kPill, {.minCount = 1}}}}}};
}

// 46. A fish: its scales are Vs, its spine a line of four.
constexpr GridLayout Grid46 = layout(
    "OObcOOe"
    "ObcdfOb"
    "bcdfeOc"
    "cOfebcd"
    "dfebcdf"
    "cdfebcd"
    "bcdfeOc"
    "ObcdfOb"
    "OObcOOe");
LevelRecord level46() {
  return {.moves = 20,
          .threeStarsScore = 13500,
          .gridConfiguration = &Grid46,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 9}, {kLineOfFour, 1}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 47. It snows on the snowman: he is all white, and whites fall from above, so gather them and fire.
constexpr GridLayout Grid47 = layout(
    "OOeeeOO"
    "OeeeeeO"
    "OgagagO"
    "OggdggO"
    "OcccccO"
    "OgggggO"
    "gggaggg"
    "gggaggg"
    "OgggggO");
LevelRecord level47() {
  return {
      .moves = 21,
      .threeStarsScore = 18500,
      .gridConfiguration = &Grid47,
      .type = kGoalMatch,
      .goalParams = {.matches = {{kWhite, 45}, {kAqua, 14}, {kPurple, 14}}},
      .waves = {{.blocks = {kBlue, kGreen, kRed, kPurple, kAqua}, .blockChances = {{.number = {kWhite}, .freq = 8}}}},
      .tutorial = explained("It's snowing! White zIbbs fall from above now. Link three and fire!")};
}

// 48. A fortress with ooze in its storeys: white zIbbs are your cannons, shoot its floors and walls open.
constexpr GridLayout Grid48 = layout(
    "_______"
    "_______"
    "_______"
    "L_____L"
    "LLLLLLL"
    "LacbdaL"
    "LLLLLLL"
    "LbadbcL"
    "LdcbadL");
constexpr GridLayout Ooze48 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_OOOOO_"
    "_______"
    "_OOOOO_"
    "_OOOOO_");
LevelRecord level48() {
  return {.moves = 21,
          .threeStarsScore = 16500,
          .gridConfiguration = &Grid48,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze48},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}, .blockChances = {{.number = {kWhite}, .freq = 8}}}}};
}

// 49. A big drop of water washes the pills down: its rim is one long chain.
constexpr GridLayout Grid49 = layout(
    "OOOaOOO"
    "OOafaOO"
    "OOafaOO"
    "OafefaO"
    "afebefa"
    "afebefa"
    "afeeefa"
    "OafffaO"
    "OOaaaOO");
LevelRecord level49() {
  return {.moves = 25,
          .threeStarsScore = 29000,
          .gridConfiguration = &Grid49,
          .type = kGoalCollect,
          .goalParams = {.amount = 5},
          .waves = {{.blocks = {kBlue, kGreen, kPurple, kAqua},
                     .blockChances = {{.number = {kPill}, .freq = 6}},
                     .blockLimits = {{kPill, {.minCount = 2}}}}}};
}

// 50. Organ pipes: a chain of nine runs down one pipe, under the wall and up the next.
constexpr GridLayout Grid50 = layout(
    "_______"
    "_______"
    "bObOeOe"
    "bObOeOe"
    "bObOeOe"
    "bObOeOe"
    "dbddced"
    "ececcdc"
    "ddeddbe");
LevelRecord level50() {
  return {.moves = 26,
          .threeStarsScore = 21500,
          .gridConfiguration = &Grid50,
          .goalParams = {.score = 16000},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple}}},
          .tutorial = explained("Nothing falls under a wall, but zIbbs slide in from the side!")};
}

// 51. A robot: its aerials let zIbbs in one by one, its face has room for corners, its feet for a line of four.
constexpr GridLayout Grid51 = layout(
    "OcOOOcO"
    "OffOffO"
    "fffffff"
    "fgafagf"
    "fffffff"
    "facccaf"
    "fffffff"
    "OOfffOO"
    "OeeeeeO");
LevelRecord level51() {
  return {.moves = 28,
          .threeStarsScore = 18500,
          .gridConfiguration = &Grid51,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 7}, {kShapeL, 7}, {kLineOfFour, 3}}},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple, kAqua}}}};
}

// 52. A leaking stair: the ooze below it gets only what seeps through between the steps.
constexpr GridLayout Grid52 = layout(
    "_______"
    "O______"
    "_O_____"
    "__O____"
    "___O___"
    "____O__"
    "_____O_"
    "_______"
    "_______");
constexpr GridLayout Ooze52 = layout(
    "_______"
    "_______"
    "O______"
    "OO_____"
    "OOO____"
    "OOOO___"
    "OOOOO__"
    "OOOOOO_"
    "OOOOOOO");
LevelRecord level52() {
  return {.moves = 27,
          .threeStarsScore = 20500,
          .gridConfiguration = &Grid52,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze52},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kAqua}}}};
}

// 53. A strawberry: leaves, flesh and seeds all count, and its tip gets only what you let through.
constexpr GridLayout Grid53 = layout(
    "bbbbbbb"
    "cbcbcbc"
    "ccccccc"
    "cgcgcgc"
    "ccccccc"
    "OcgcgcO"
    "OcccccO"
    "OOcgcOO"
    "OOOcOOO");
LevelRecord level53() {
  return {.moves = 19,
          .threeStarsScore = 25500,
          .gridConfiguration = &Grid53,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kGreen, 40}, {kRed, 50}, {kWhite, 15}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}}};
}

// 54. Nine red zIbbs boil inside a volcano: link them all and it erupts. Seven pills must get out of its crater and
// past the ridges.
constexpr GridLayout Grid54 = layout(
    "OOOcOOO"
    "OOcccOO"
    "ObbLbbO"
    "bbLcLbb"
    "bLcccLb"
    "dcccccd"
    "bbabbab"
    "ddbddbd"
    "aadaada");
LevelRecord level54() {
  return {.moves = 28,
          .threeStarsScore = 29000,
          .gridConfiguration = &Grid54,
          .type = kGoalCollect,
          .goalParams = {.amount = 7},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange},
                     .blockChances = {{.number = {kPill}, .freq = 4}, {.number = {kWhite}, .freq = 4}},
                     .blockLimits = {{kPill, {.minCount = 1}}}}}};
}

// 55. A rocket with a tail of fire; whites fall into it like fireworks, as a reward.
constexpr GridLayout Grid55 = layout(
    "OOOcOOO"
    "OOcccOO"
    "OOfffOO"
    "OOfgfOO"
    "OcfffcO"
    "OcfgfcO"
    "ccfffcc"
    "ccfffcc"
    "cOdddOc");
LevelRecord level55() {
  return {.moves = 21,
          .threeStarsScore = 24500,
          .gridConfiguration = &Grid55,
          .goalParams = {.score = 18000},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kAqua}, .blockChances = {{.number = {kWhite}, .freq = 10}}}}};
}

// 56. A necklace: the outer pearls hang by diagonal links only; thread them, or shoot through the walls.
constexpr GridLayout Grid56 = layout(
    "_______"
    "O_____O"
    "_O___O_"
    "O_____O"
    "_O___O_"
    "O_____O"
    "_O___O_"
    "O_____O"
    "_______");
constexpr GridLayout Ooze56 = layout(
    "_______"
    "_______"
    "O_____O"
    "_O___O_"
    "O_____O"
    "_O___O_"
    "O_____O"
    "_O___O_"
    "O_O_O_O");
LevelRecord level56() {
  return {.moves = 26,
          .threeStarsScore = 21000,
          .gridConfiguration = &Grid56,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze56},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}, .blockChances = {{.number = {kWhite}, .freq = 5}}}}};
}

// 57. Traffic lights: red, orange and green are lines of three, and the straight edge holds lines of four.
constexpr GridLayout Grid57 = layout(
    "OaaaaaO"
    "OacccaO"
    "OacccaO"
    "OaaaaaO"
    "OadddaO"
    "OadddaO"
    "OaaaaaO"
    "OabbbaO"
    "OabbbaO");
LevelRecord level57() {
  return {.moves = 29,
          .threeStarsScore = 23000,
          .gridConfiguration = &Grid57,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfThree, 8}, {kLineOfFour, 3}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

}  // namespace

std::vector<LevelRecord> purpleLand() {
  return {level39(), level40(), level41(), level42(), level43(), level44(), level45(), level46(), level47(), level48(),
          level49(), level50(), level51(), level52(), level53(), level54(), level55(), level56(), level57()};
}
