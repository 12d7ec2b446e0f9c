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
  return {.moves = 20,
          .threeStarsScore = 15000,
          .gridConfiguration = &Grid39,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfFour, 10}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}},
          .tutorial = explained("Link four zIbbs in a straight line, across or down!", {kGoalArrow})};
}

// 40. A river of ooze winds between the banks.
constexpr GridLayout Grid40 = layout(
    "_______"
    "_______"
    "___OO__"
    "_______"
    "_______"
    "_______"
    "__OO___"
    "_______"
    "_______");
constexpr GridLayout Ooze40 = layout(
    "_OOOOO_"
    "OOOOOOO"
    "OO_____"
    "OOOOOO_"
    "_OOOOOO"
    "_____OO"
    "_____OO"
    "OOOOOOO"
    "_OOOOO_");
LevelRecord level40() {
  return {.moves = 20,
          .threeStarsScore = 17000,
          .gridConfiguration = &Grid40,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze40},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple}}}};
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
  return {.moves = 26,
          .threeStarsScore = 18500,
          .gridConfiguration = &Grid41,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kWhite, 20}, {kBlue, 25}, {kOrange, 25}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}}};
}

// 42. The gate is open and a red heart waits: trace it in one chain of twenty, then keep the blasters busy.
constexpr GridLayout Grid42 = layout(
    "OccOccO"
    "cfecafc"
    "cafefec"
    "ceafafc"
    "cfeaeac"
    "cafeafc"
    "OcafecO"
    "OOcacOO"
    "OOOcOOO");
LevelRecord level42() {
  return {.moves = 18,
          .threeStarsScore = 27500,
          .gridConfiguration = &Grid42,
          .goalParams = {.score = 20000},
          .waves = {{.blocks = {kBlue, kRed, kPurple, kAqua}}},
          .savedInfos = {{"lockedWithGate", true}, {"gatePrice", 1000}}};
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
          .tutorial = explained("Ooze hides behind the lumps. Break in, then link the zIbbs on it!")};
}

// 44. Ten oranges hang in a tree and none fall from above: shake the trunk, lower them until they touch, pick nine.
constexpr GridLayout Grid44 = layout(
    "OaeeeaO"
    "bdbebdb"
    "ebbdbbe"
    "dabebad"
    "fadadaf"
    "bbbebbb"
    "bdbdbdb"
    "OOeeeOO"
    "OOeeeOO");
LevelRecord level44() {
  return {.moves = 24,
          .threeStarsScore = 21000,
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
  return {.moves = 29,
          .threeStarsScore = 30000,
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
  return {.moves = 22,
          .threeStarsScore = 15500,
          .gridConfiguration = &Grid46,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 9}, {kLineOfFour, 1}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 47. It snows on the snowman: whites fall from above, gather them and fire.
constexpr GridLayout Grid47 = layout(
    "OO___OO"
    "O_____O"
    "OO___OO"
    "O_____O"
    "___g___"
    "___g___"
    "___g___"
    "___f___"
    "O__e__O");
LevelRecord level47() {
  return {
      .moves = 18,
      .threeStarsScore = 13500,
      .gridConfiguration = &Grid47,
      .type = kGoalMatch,
      .goalParams = {.matches = {{kWhite, 18}, {kAqua, 14}, {kPurple, 14}}},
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
  return {.moves = 19,
          .threeStarsScore = 15000,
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
  return {.moves = 27,
          .threeStarsScore = 31000,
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
          .threeStarsScore = 22500,
          .gridConfiguration = &Grid50,
          .goalParams = {.score = 16000},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple}}},
          .tutorial = explained("Nothing falls under a wall, but zIbbs slide in from the side!")};
}

// 51. A butterfly: the pockets under its wings fill by slides only; bends fit them, and its body is a line of four.
constexpr GridLayout Grid51 = layout(
    "afOOOfa"
    "fdaOadf"
    "afdcdfa"
    "OafcfaO"
    "OOacaOO"
    "OfecefO"
    "edfcfde"
    "fedOdef"
    "efOOOfe");
LevelRecord level51() {
  return {.moves = 29,
          .threeStarsScore = 20000,
          .gridConfiguration = &Grid51,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 6}, {kShapeL, 6}, {kLineOfFour, 2}}},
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
  return {.moves = 26,
          .threeStarsScore = 20500,
          .gridConfiguration = &Grid52,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze52},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kAqua}}}};
}

// 53. An hourglass: the lower half gets only what you let through its neck.
constexpr GridLayout Grid53 = layout(
    "_______"
    "_______"
    "O_____O"
    "OO___OO"
    "OOO_OOO"
    "OO___OO"
    "O_____O"
    "_______"
    "_______");
LevelRecord level53() {
  return {.moves = 20,
          .threeStarsScore = 14000,
          .gridConfiguration = &Grid53,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kGreen, 22}, {kRed, 22}, {kWhite, 12}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}}};
}

// 54. Nine red zIbbs boil inside a volcano: link them all and it erupts. Seven pills must get out of its crater and
// past the ridges.
constexpr GridLayout Grid54 = layout(
    "OOOaOOO"
    "OOadaOO"
    "OabLbaO"
    "abLcLba"
    "bLcccLb"
    "dcccccd"
    "bbabbab"
    "ddbddbd"
    "aadaada");
LevelRecord level54() {
  return {.moves = 25,
          .threeStarsScore = 27700,
          .gridConfiguration = &Grid54,
          .type = kGoalCollect,
          .goalParams = {.amount = 7},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange},
                     .blockChances = {{.number = {kPill}, .freq = 4}, {.number = {kWhite}, .freq = 4}},
                     .blockLimits = {{kPill, {.minCount = 1}}}}}};
}

// 55. A rocket full of whites: fireworks as a reward.
constexpr GridLayout Grid55 = layout(
    "OOO_OOO"
    "OO___OO"
    "OO___OO"
    "OO___OO"
    "O_____O"
    "O_____O"
    "_______"
    "___g___"
    "_OgggO_");
LevelRecord level55() {
  return {.moves = 21,
          .threeStarsScore = 21500,
          .gridConfiguration = &Grid55,
          .goalParams = {.score = 14000},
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

// 57. A river behind a dam: break it, and the lower bends flow again; lines fit only where it runs straight.
constexpr GridLayout Grid57 = layout(
    "OO_____"
    "O_____O"
    "_____OO"
    "_____OO"
    "OlllllO"
    "OObdaeb"
    "OOdbead"
    "OdaedbO"
    "ebbadOO");
LevelRecord level57() {
  return {.moves = 28,
          .threeStarsScore = 18500,
          .gridConfiguration = &Grid57,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfThree, 6}, {kLineOfFour, 2}}},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple}}}};
}

}  // namespace

std::vector<LevelRecord> purpleLand() {
  return {level39(), level40(), level41(), level42(), level43(), level44(), level45(), level46(), level47(), level48(),
          level49(), level50(), level51(), level52(), level53(), level54(), level55(), level56(), level57()};
}
