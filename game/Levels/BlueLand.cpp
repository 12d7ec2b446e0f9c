// The blue land: levels 1 to 19.

#include "LevelDesign.h"

using enum GoalKind;

namespace {

// 1. Three colours inside thick walls: links are everywhere.
constexpr GridLayout Grid1 = layout(
    "OObbaOO"
    "OcaacbO"
    "ObabaaO"
    "ObcbcbO"
    "OcacacO"
    "OabbaaO"
    "ObcbbcO"
    "OaaaabO"
    "OOOOOOO");
LevelRecord level1() {
  return {.moves = 40,
          .threeStarsScore = 4000,
          .gridConfiguration = &Grid1,
          .goalParams = {.score = 4000},
          .waves = {{.blocks = {kBlue, kGreen, kRed}}},
          .tutorial = {{.text = "Make a line with 3 or more zIbbs of the same color to score points!",
                        .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                                   {.name = kShade, .y = -190, .xScale = 600, .yScale = -1.5},
                                   {.name = "tut_ingame1_5", .x = 15}}}}};
}

// 2. A diamond: the corners of its edge hold little, its middle much.
constexpr GridLayout Grid2 = layout(
    "OOObOOO"
    "OOdbdOO"
    "ObdcdcO"
    "ccbcbbd"
    "bggcdcc"
    "bdbbdbd"
    "OcdcccO"
    "OObbdOO"
    "OOOcOOO");
LevelRecord level2() {
  return {
      .moves = 40,
      .threeStarsScore = 5000,
      .gridConfiguration = &Grid2,
      .goalParams = {.score = 5000},
      .waves = {{.blocks = {kGreen, kRed, kOrange}}},
      .tutorial = {{.text = "Combining zIbbs will create a white zIbb. Combining white zIbbs will unleash a special "
                            "attack!",
                    .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                               {.name = kShade, .y = -170, .xScale = 600, .yScale = -1.5},
                               {.name = "tut_ingame2_3", .x = 16, .boardY = -22}}}}};
}

// 3. Three colours in open columns: chains of nine are easy to find.
constexpr GridLayout Grid3 = layout(
    "dOaOaOa"
    "abbdadd"
    "adaabba"
    "bdbdddb"
    "adddada"
    "bbababa"
    "daddbdd"
    "dbbaada"
    "bObObOa");
LevelRecord level3() {
  return {.moves = 20,
          .threeStarsScore = 8000,
          .gridConfiguration = &Grid3,
          .goalParams = {.score = 8000},
          .waves = {{.blocks = {kBlue, kGreen, kOrange}}},
          .tutorial = {{.text = "Combining 9 or more zIbbs will create a Blaster zIbb.",
                        .images = {{.name = kShade, .y = 100, .xScale = 600, .yScale = 1.3},
                                   {.name = kShade, .y = -170, .xScale = 600, .yScale = -1.5},
                                   {.name = "tut_ingame3_9", .x = 12, .boardY = -23}}}}};
}

// 4. An open field with cut corners: the first moves that count.
constexpr GridLayout Grid4 = layout(
    "OO___OO"
    "O_____O"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "O_____O"
    "OO___OO");
LevelRecord level4() {
  return {.moves = 24,
          .threeStarsScore = 19000,
          .gridConfiguration = &Grid4,
          .goalParams = {.score = 6000},
          .waves = {{.blocks = {kGreen, kRed, kOrange, kAqua}}},
          .tutorial = {{.text = "You have limited moves in each level! Complete this one in 24 moves.",
                        .images = {{.name = kShade, .y = 75, .xScale = 600, .yScale = 2},
                                   {.name = "tutorial_arrow", .x = 65, .y = -200, .rotation = 45}}}}};
}

// 5. A heart of one colour waits to be drawn in a single stroke.
constexpr GridLayout Grid5 = layout(
    "fffffff"
    "fccfccf"
    "caacaac"
    "caaaaac"
    "caaaaac"
    "fcaaacf"
    "ffcacff"
    "fffcfff"
    "fffffff");
LevelRecord level5() {
  return {.moves = 23,
          .threeStarsScore = 31500,
          .gridConfiguration = &Grid5,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kRed, 45}, {kBlue, 35}}},
          .waves = {{.blocks = {kBlue, kRed, kPurple, kAqua}}},
          .tutorial = explained("Link the zIbbs shown above. Can you draw the whole heart in one go?", {kGoalArrow})};
}

// 6. Lumps lock a treasure chest; every link beside them breaks it open, from outside or inside.
constexpr GridLayout Grid6 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_lllll_"
    "_lbcbl_"
    "_lcbcl_"
    "_lbcbl_"
    "_lllll_");
LevelRecord level6() {
  return {.moves = 20,
          .threeStarsScore = 22000,
          .gridConfiguration = &Grid6,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kGreen, 32}, {kRed, 32}, {kPurple, 25}}},
          .waves = {{.blocks = {kGreen, kRed, kPurple, kAqua}}},
          .tutorial = explained("Lumps are in the way! Link zIbbs right beside a lump to break it.")};
}

// 7. A ring of ooze on an open field: every link through it cleans.
constexpr GridLayout Grid7 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______");
constexpr GridLayout Ooze7 = layout(
    "_______"
    "_______"
    "_OOOOO_"
    "_O___O_"
    "_O___O_"
    "_O___O_"
    "_OOOOO_"
    "_______"
    "_______");
LevelRecord level7() {
  return {.moves = 11,
          .threeStarsScore = 14500,
          .gridConfiguration = &Grid7,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze7},
          .waves = {{.blocks = {kGreen, kRed, kPurple, kAqua}}},
          .tutorial = explained("Ooze lies under some zIbbs.\nLink the zIbbs on it to clean it up!", {kGoalArrow})};
}

// 8. An umbrella in a rain of pills: shut it, let the water off, and they all come down.
constexpr GridLayout Grid8 = layout(
    "apapapa"
    "paacaap"
    "aacccaa"
    "accccca"
    "ccccccc"
    "aaafaaa"
    "aaafaaa"
    "afafaaa"
    "afffaaa");
LevelRecord level8() {
  return {.moves = 24,
          .threeStarsScore = 39500,
          .gridConfiguration = &Grid8,
          .type = kGoalCollect,
          .goalParams = {.amount = 7},
          .waves = {{.blocks = {kBlue, kRed, kAqua}, .blockLimits = {{kPill, {.minCount = 2}}}}},
          .tutorial = explained("Nursepills can't be linked. Clear what lies below and they drop out!", {kGoalArrow})};
}

// 9. Ten pins stand in the way; links nibble at them, blasters knock them over.
constexpr GridLayout Grid9 = layout(
    "_______"
    "_______"
    "_______"
    "l_l_l_l"
    "_______"
    "_l_l_l_"
    "_______"
    "__l_l__"
    "___l___");
LevelRecord level9() {
  return {.moves = 19,
          .threeStarsScore = 27200,
          .gridConfiguration = &Grid9,
          .goalParams = {.score = 19000},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple}}},
          .boostTutorial = {{.message = "Start with three Blasters!\n"
                                        "Link one to clear all around it.\n"
                                        "Buy them here, before you play.",
                             .boostType = BoostType::kBoostType1}}};
}

// 10. A rainbow brings the fifth colour: four arcs to sweep up, then chains get shorter.
constexpr GridLayout Grid10 = layout(
    "eecccee"
    "ecdddce"
    "cdbbbdc"
    "cdbabdc"
    "cdbabdc"
    "bacacae"
    "ebbebbb"
    "cdcaeec"
    "eedaadb");
LevelRecord level10() {
  return {.moves = 27,
          .threeStarsScore = 25500,
          .gridConfiguration = &Grid10,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kRed, 28}, {kOrange, 28}, {kGreen, 28}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}},
          .tutorial = explained("Five colors now! Follow the rainbow.")};
}

// 11. A woven basket full of straight threes.
constexpr GridLayout Grid11 = layout(
    "bbbdfbe"
    "eeedfbe"
    "fffdfbe"
    "fbedbbb"
    "fbedeee"
    "fbedfff"
    "bbbdfbe"
    "eeedfbe"
    "fffdfbe");
LevelRecord level11() {
  return {.moves = 23,
          .threeStarsScore = 15500,
          .gridConfiguration = &Grid11,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfThree, 15}}},
          .waves = {{.blocks = {kGreen, kOrange, kPurple, kAqua}}},
          .tutorial = explained("Link exactly three in a straight line,\nacross or down!", {kGoalArrow})};
}

// 12. A monster hides a red tongue behind its teeth. Knock them out!
constexpr GridLayout Grid12 = layout(
    "O_____O"
    "_______"
    "_OO_OO_"
    "_______"
    "_______"
    "lllllll"
    "lcaaacl"
    "lacccal"
    "OlllllO");
LevelRecord level12() {
  return {.moves = 34,
          .threeStarsScore = 23500,
          .gridConfiguration = &Grid12,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kRed, 33}, {kBlue, 32}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kPurple}}}};
}

// 13. A ship full of pills on a blue sea: drain the sea, then sink the hull, and all come down.
constexpr GridLayout Grid13 = layout(
    "fffgfff"
    "pffcffp"
    "gffccfg"
    "fffcccf"
    "pfpppfp"
    "ddddddd"
    "addddda"
    "aaaaaaa"
    "OaaaaaO");
LevelRecord level13() {
  return {.moves = 26,
          .threeStarsScore = 31500,
          .gridConfiguration = &Grid13,
          .type = kGoalCollect,
          .goalParams = {.amount = 7},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kAqua}}},
          .boostTutorial = {{.message = "Start with a Wiper!\n"
                                        "Link it to clear every zIbb of its color.\n"
                                        "Buy it here, before you play.",
                             .boostType = BoostType::kBoostType2}}};
}

// 14. A red mushroom with white spots: its cap is one huge chain.
constexpr GridLayout Grid14 = layout(
    "aacccaa"
    "acgccca"
    "ccccgcc"
    "cgccccc"
    "cccccgc"
    "aadddaa"
    "aadddaa"
    "aadddaa"
    "bbbbbbb");
LevelRecord level14() {
  return {.moves = 18,
          .threeStarsScore = 31000,
          .gridConfiguration = &Grid14,
          .goalParams = {.score = 24000},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

// 15. A tree parts two gardens, each three wide: a line across always cuts at its trunk.
constexpr GridLayout Grid15 = layout(
    "_______"
    "___l___"
    "__lll__"
    "__lll__"
    "__lll__"
    "___l___"
    "___l___"
    "___l___"
    "___l___");
LevelRecord level15() {
  return {.moves = 30,
          .threeStarsScore = 18500,
          .gridConfiguration = &Grid15,
          .type = kGoalShape,
          .goalParams = {.shapes = {{kLineOfThree, 12}}},
          .waves = {{.blocks = {kBlue, kGreen, kOrange, kPurple, kAqua}}}};
}

// 16. A dragon's egg: one ring drawn inside cracks the whole shell and frees nine whites.
constexpr GridLayout Grid16 = layout(
    "_______"
    "_______"
    "__lll__"
    "_leeel_"
    "legggel"
    "legggel"
    "legggel"
    "OleeelO"
    "OOlllOO");
LevelRecord level16() {
  return {.moves = 19,
          .threeStarsScore = 28500,
          .gridConfiguration = &Grid16,
          .goalParams = {.score = 20000},
          .waves = {{.blocks = {kBlue, kRed, kOrange, kPurple}}},
          .tutorial = explained("Something sleeps in this egg.\nDraw a ring around it!")};
}

// 17. A carrot deep in red earth: pull it out in one go, and its leaves come after it.
constexpr GridLayout Grid17 = layout(
    "fbfbfbf"
    "ffbbbff"
    "cdddddc"
    "cdddddc"
    "ccdddcc"
    "ccdddcc"
    "cccdccc"
    "cccdccc"
    "ccccccc");
LevelRecord level17() {
  return {.moves = 28,
          .threeStarsScore = 30000,
          .gridConfiguration = &Grid17,
          .type = kGoalMatch,
          .goalParams = {.matches = {{kGreen, 30}, {kOrange, 35}, {kAqua, 30}}},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange, kAqua}}},
          .boostTutorial = {{.message = "Get Blasters sooner!\n"
                                        "Make one with 8 zIbbs instead of 9.\n"
                                        "Buy this here, before you play.",
                             .boostType = BoostType::kBoostType3}}};
}

// 18. A mountain in the rain: pills over the peak are home soon, those over the valleys have far to go.
constexpr GridLayout Grid18 = layout(
    "eefpfec"
    "eapcpea"
    "apecfpa"
    "acfcfee"
    "eefeaac"
    "aaaefcf"
    "ecfOace"
    "ecOOOef"
    "eOOOOOe");
LevelRecord level18() {
  return {.moves = 30,
          .threeStarsScore = 24500,
          .gridConfiguration = &Grid18,
          .type = kGoalCollect,
          .goalParams = {.amount = 5},
          .waves = {{.blocks = {kBlue, kRed, kPurple, kAqua}}}};
}

// 19. A long snake of ooze winds over the board; clean it from head to tail.
constexpr GridLayout Grid19 = layout(
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______"
    "_______");
constexpr GridLayout Ooze19 = layout(
    "OOOOOOO"
    "______O"
    "OOOOOOO"
    "O______"
    "OOOOOOO"
    "______O"
    "OOOOOOO"
    "O______"
    "OOOOOOO");
LevelRecord level19() {
  return {.moves = 23,
          .threeStarsScore = 26000,
          .gridConfiguration = &Grid19,
          .type = kGoalOoze,
          .goalParams = {.oozeConfiguration = &Ooze19},
          .waves = {{.blocks = {kBlue, kGreen, kRed, kOrange}}}};
}

}  // namespace

std::vector<LevelRecord> blueLand() {
  return {level1(),  level2(),  level3(),  level4(),  level5(),  level6(),  level7(),  level8(),  level9(), level10(),
          level11(), level12(), level13(), level14(), level15(), level16(), level17(), level18(), level19()};
}
