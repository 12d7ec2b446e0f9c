// The red land: levels 20 to 38.

#include "LevelDesign.h"

using enum GoalKind;

namespace {

// 20. A flock of birds in the sky, each a V of three.
constexpr GridLayout Grid20 = layout(
    "fffffff"
    "cfcfdfd"
    "fcfffdf"
    "ffcfcff"
    "fffcfff"
    "dfdfcfc"
    "fdfffcf"
    "ffdfdff"
    "fffdfff");
LevelRecord level20() {
  return {.moves = 27,
          .threeStarsScore = 20500,
          .gridConfiguration = &Grid20,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 13}}},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kAqua}}},
          .tutorial = explained("Link three zIbbs in a V, like the birds!", {kGoalArrow})};
}

// 21. Storm the castle: break the battlements and the towers' treasure comes free.
constexpr GridLayout Grid21 = layout(
    "_______"
    "_______"
    "_______"
    "l_l_l_l"
    "lllllll"
    "leblbel"
    "leblbel"
    "leblbel"
    "leblbel");
LevelRecord level21() {
  return {.moves = 28,
          .threeStarsScore = 21000,
          .gridConfiguration = &Grid21,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kPurple, 30}, {kGreen, 30}, {kRed, 20}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 22. A ghost of ooze: its body wipes off quickly, the tips of its gown are the trick.
constexpr GridLayout Grid22 = layout(
    "OO___OO"
    "O_____O"
    "_______"
    "__O_O__"
    "_______"
    "_______"
    "_______"
    "_______"
    "_O_O_O_");
constexpr GridLayout Ooze22 = layout(
    "__OOO__"
    "_OOOOO_"
    "OOOOOOO"
    "OO_O_OO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "__O_O__");
LevelRecord level22() {
  return {.moves = 29,
          .threeStarsScore = 19500,
          .gridConfiguration = &Grid22,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze22},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple, kAqua}}}};
}

// 23. A present: its lid is hard and takes two hits, the box is full of blue.
constexpr GridLayout Grid23 = layout(
    "eccdcce"
    "decccde"
    "LLLcLLL"
    "aaacaaa"
    "aaacaaa"
    "aaacaaa"
    "aaacaaa"
    "aaacaaa"
    "aaacaaa");
LevelRecord level23() {
  return {.moves = 18,
          .threeStarsScore = 24500,
          .gridConfiguration = &Grid23,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kBlue, 55}, {kRed, 35}}},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple}}},
          .tutorial = explained("This lump is hard! Link zIbbs beside it twice to break it."),
          .savedInfos = LevelProgress::closedGate(1000)};
}

// 24. A hamburger: every layer is one big bite.
constexpr GridLayout Grid24 = layout(
    "OdddddO"
    "ddgdgdd"
    "ddddddd"
    "bbbbbbb"
    "ccccccc"
    "ggggggg"
    "ccccccc"
    "ddddddd"
    "OdddddO");
LevelRecord level24() {
  return {.moves = 15,
          .threeStarsScore = 34500,
          .gridConfiguration = &Grid24,
          .goalParams = {.score = 28000},
          .waves = {{.blocks = {kGreen, kRed, kOrange}}}};
}

// 25. A rain cloud over a puddle of ooze: its whites blast lines through it, its drops wash the rest.
constexpr GridLayout Grid25 = layout(
    "eeggeee"
    "eggggge"
    "ggggggg"
    "aeaeaea"
    "eaeaeae"
    "bbabeab"
    "abeabba"
    "eababeb"
    "ObeabaO");
constexpr GridLayout Ooze25 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "_OOOOO_");
LevelRecord level25() {
  return {.moves = 14,
          .threeStarsScore = 21000,
          .gridConfiguration = &Grid25,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze25},
          .waves = {{.blocks = {kBlue, kGreen, kPurple}}}};
}

// 26. A Christmas tree: its star and its candles are white, so light new ones close to them.
constexpr GridLayout Grid26 = layout(
    "aaagaaa"
    "aaabaaa"
    "aabdbaa"
    "agbbbga"
    "aabcbaa"
    "abbbbba"
    "gbdbdbg"
    "aaacaaa"
    "aaacaaa");
LevelRecord level26() {
  return {.moves = 22,
          .threeStarsScore = 27500,
          .gridConfiguration = &Grid26,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kWhite, 15}, {kGreen, 45}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}},
          .tutorial =
              explained("White zIbbs count here! Make them close together, then link three or more.", {kGoalArrow})};
}

// 27. A balloon takes passengers: they get in at the top and out below, and its stripes are long ways down.
constexpr GridLayout Grid27 = layout(
    "aadcdaa"
    "acdcdca"
    "ecdcdce"
    "ecdcdce"
    "acdcdca"
    "aadcdaa"
    "aaeaeaa"
    "aaepeaa"
    "aaeeeaa");
LevelRecord level27() {
  return {.moves = 23,
          .threeStarsScore = 34000,
          .gridConfiguration = &Grid27,
          .type = kGoalCollect,
          .goalParams = {.amount = 8},
          .waves = {{.blocks = {kBlue, kRed, kOrange}, .blockLimits = {{kPill, {.minCount = 3}}}}}};
}

// 28. Four corners of wall show the form; find it in the zIbbs around them.
constexpr GridLayout Grid28 = layout(
    "_______"
    "_OO_OO_"
    "_O___O_"
    "_______"
    "_______"
    "_______"
    "_O___O_"
    "_OO_OO_"
    "_______");
LevelRecord level28() {
  return {.moves = 22,
          .threeStarsScore = 14500,
          .gridConfiguration = &Grid28,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeL, 12}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}},
          .tutorial = explained("Link three zIbbs around a corner: that is an L!", {kGoalArrow})};
}

// 29. A cheeky face: hard teeth hold back everything that falls on its purple tongue.
constexpr GridLayout Grid29 = layout(
    "_______"
    "_OO_OO_"
    "cggfggc"
    "edecede"
    "caeaeac"
    "clLLLlc"
    "aeeeeea"
    "aceeeca"
    "dceeecd");
LevelRecord level29() {
  return {.moves = 23,
          .threeStarsScore = 17500,
          .gridConfiguration = &Grid29,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kPurple, 30}, {kRed, 25}}},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple, kAqua}}}};
}

// 30. A house full of ooze: the roof lets new zIbbs in only from the sides.
constexpr GridLayout Grid30 = layout(
    "aabOaab"
    "abOcOab"
    "bOcccOb"
    "OccecbO"
    "ddddbdd"
    "daadaad"
    "dbbdbbd"
    "cdeeedc"
    "beeeeeb");
constexpr GridLayout Ooze30 = layout(
    "_______"
    "___O___"
    "__OOO__"
    "_OOOOO_"
    "_OOOOO_"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO");
LevelRecord level30() {
  return {.moves = 18,
          .threeStarsScore = 15000,
          .gridConfiguration = &Grid30,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze30},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}}};
}

// 31. A flower: petals, leaves and heart are long chains.
constexpr GridLayout Grid31 = layout(
    "fccfccf"
    "cccfccc"
    "ccgggcc"
    "ffgggff"
    "ccgggcc"
    "cccbccc"
    "fccbccf"
    "bbfbfbb"
    "fbbbbbf");
LevelRecord level31() {
  return {.moves = 17,
          .threeStarsScore = 29500,
          .gridConfiguration = &Grid31,
          .goalParams = {.score = 22000},
          .waves = {{.blocks = {kGreen, kRed, kPurple, kAqua}}}};
}

// 32. A paintbox with all six colours: empty the pots you need, then mix.
constexpr GridLayout Grid32 = layout(
    "_______"
    "_______"
    "_______"
    "bbbgaaa"
    "bbbgaaa"
    "dddgeee"
    "dddgeee"
    "cccgfff"
    "cccgfff");
LevelRecord level32() {
  return {.moves = 29,
          .threeStarsScore = 22500,
          .gridConfiguration = &Grid32,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kBlue, 20}, {kRed, 20}, {kOrange, 20}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple, kAqua}}},
          .tutorial = explained("Six colors! Look for the three that you need.")};
}

// 33. A bath with white foam, ooze everywhere and only three colours: wash it all.
constexpr GridLayout Grid33 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "OgggggO"
    "OgggggO"
    "OOgggOO");
constexpr GridLayout Ooze33 = layout(
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "OOOOOOO"
    "_OOOOO_"
    "_OOOOO_"
    "__OOO__");
LevelRecord level33() {
  return {.moves = 14,
          .threeStarsScore = 25000,
          .gridConfiguration = &Grid33,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze33},
          .waves = {{.blocks = {kBlue, kOrange, kAqua}}}};
}

// 34. Pills stand on shelves; break the boards under them. One of the five may stay.
constexpr GridLayout Grid34 = layout(
    "aeacaea"
    "ecbabce"
    "aacacaa"
    "bpbpbpb"
    "lllllll"
    "acacaca"
    "pcaeacp"
    "lllclll"
    "eeeceee");
LevelRecord level34() {
  return {.moves = 25,
          .threeStarsScore = 19500,
          .gridConfiguration = &Grid34,
          .type = kGoalCollect,
          .goalParams = {.amount = 4},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kPurple}}},
          .tutorial = explained("Nursepills can't fall through lumps. Break the shelf below them!")};
}

// 35. An ice cream: big scoops of Vs and Ls, and a cone that gets narrower.
constexpr GridLayout Grid35 = layout(
    "_______"
    "__eee__"
    "_eeeee_"
    "cccgbbb"
    "OccgbbO"
    "OdddddO"
    "OOdfdOO"
    "OOdddOO"
    "OOOdOOO");
LevelRecord level35() {
  return {.moves = 23,
          .threeStarsScore = 13500,
          .gridConfiguration = &Grid35,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kShapeV, 9}, {kShapeL, 9}}},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kPurple, kAqua}}}};
}

// 36. A camp fire: red outside, white where it is hottest, on two rows of hard logs.
constexpr GridLayout Grid36 = layout(
    "aaacaaa"
    "aacccaa"
    "accdcca"
    "acdddca"
    "cddgddc"
    "cdgggdc"
    "acdgdca"
    "LLaLaLL"
    "aLLLLLa");
LevelRecord level36() {
  return {.moves = 19,
          .threeStarsScore = 18500,
          .gridConfiguration = &Grid36,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kRed, 30}, {kWhite, 15}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kAqua}}}};
}

// 37. Pills lie in hard bowls; crack the bowls from below.
constexpr GridLayout Grid37 = layout(
    "ddbbbdd"
    "beabaeb"
    "LpLdLpL"
    "dLbabLd"
    "beeaeeb"
    "ddadadd"
    "deLpLed"
    "bebLbeb"
    "bbbebbb");
LevelRecord level37() {
  return {.moves = 27,
          .threeStarsScore = 25000,
          .gridConfiguration = &Grid37,
          .type = kGoalCollect,
          .goalParams = {.amount = 5},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple}, .blockLimits = {{kPill, {.minCount = 3}}}}}};
}

// 38. A chess board: both colours touch at their corners, so one chain can take half the board.
constexpr GridLayout Grid38 = layout(
    "gagagag"
    "agagaga"
    "gagagag"
    "agagaga"
    "gagagag"
    "agagaga"
    "gagagag"
    "agagaga"
    "gagagag");
LevelRecord level38() {
  return {.moves = 19,
          .threeStarsScore = 35500,
          .gridConfiguration = &Grid38,
          .goalParams = {.score = 28000},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kPurple}}}};
}

}  // namespace

std::vector<LevelRecord> redLand() {
  return {level20(), level21(), level22(), level23(), level24(), level25(), level26(), level27(), level28(), level29(),
          level30(), level31(), level32(), level33(), level34(), level35(), level36(), level37(), level38()};
}
