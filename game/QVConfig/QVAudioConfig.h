#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <utility>

#include "Places.h"
#include "SoundInfo.h"

// All sounds of the game. `QVAudio->playSound(kSFXExplosion)` plays one of a list by chance, `kSFXExplosion[0]` its
// first.

namespace catalogue {

constexpr SoundInfo music(std::string_view name) {
  return {.file = {soundsResourcesFolder, name, ".ogg"},
          .loops = -1,
          .isBackground = true,
          .mediaAPIType = MediaAPIType::kSound};
}

constexpr SoundInfo effect(std::string_view name) { return {.file = {soundsResourcesFolder, name, ".ogg"}}; }

constexpr SoundInfo numberedEffect(std::string_view name, std::size_t number) {
  const char digits[] = {static_cast<char>('0' + number / 10), static_cast<char>('0' + number % 10)};
  return {.file = {soundsResourcesFolder, name, std::string_view(digits, 2), ".ogg"}};
}

/// Files whose names end in 01, 02 ...
template <std::size_t count>
constexpr std::array<SoundInfo, count> effects(std::string_view name) {
  return [name]<std::size_t... i>(std::index_sequence<i...>) {
    return std::array<SoundInfo, count>{{numberedEffect(name, i + 1)...}};
  }
  (std::make_index_sequence<count>());
}

}  // namespace catalogue

// --- music ---------------------------------------------------------------------------------------------------------

inline constexpr SoundInfo kBGMMenu = catalogue::music("mus_vizorurezov_menu_theme_loop");
inline constexpr SoundInfo kBGMGame = catalogue::music("mus_vizorurezov_gameplay_theme_loop");

// --- buttons -------------------------------------------------------------------------------------------------------

inline constexpr SoundInfo kSFXButton = catalogue::effect("snd_menu_button_generic");
inline constexpr SoundInfo kSFXButtonIn = catalogue::effect("snd_menu_button_menu_in");    // opens, or switches on
inline constexpr SoundInfo kSFXButtonOut = catalogue::effect("snd_menu_button_menu_out");  // closes, or switches off
inline constexpr SoundInfo kSFXButtonBuy = catalogue::effect("snd_menu_button_buy");
inline constexpr SoundInfo kSFXButtonPlay = catalogue::effect("snd_menu_button_play");

// --- the board -----------------------------------------------------------------------------------------------------

// By the number of blocks that are linked; more than 12 sound like 12.
inline constexpr auto kSFXAddBlockToPath = catalogue::effects<12>("snd_ingame_link_combination_");
inline constexpr auto kSFXReachCombineSingleBlock = catalogue::effects<4>("snd_ingame_comb_create_white_var_");
inline constexpr auto kSFXReachCombineDoubleBlock = catalogue::effects<3>("snd_ingame_comb_white_clear_var_");
inline constexpr auto kSFXReachCombineShape = catalogue::effects<4>("snd_ingame_objectives_shape_var_");
inline constexpr auto kSFXExplosion = catalogue::effects<4>("snd_ingame_explosion_var_");
inline constexpr auto kSFXCrystal = catalogue::effects<4>("snd_ingame_nursepill_cleared_var_");
inline constexpr auto kSFXLumpDamage = catalogue::effects<3>("snd_ingame_lump_lose_life_var_");
inline constexpr auto kSFXLumpClear = catalogue::effects<3>("snd_ingame_lump_cleared_var_");
inline constexpr SoundInfo kSFXRemoveOoze = catalogue::effect("snd_ingame_destroy_ooze");

// A long chain makes a power-up, in three steps.
inline constexpr SoundInfo kSFXReachPowerUpTrigger = catalogue::effect("snd_ingame_comb_create_enchantement");
inline constexpr std::array kSFXPowerUp = {
    catalogue::effect("snd_ingame_enchantement_to_random_zibb_ready"),
    catalogue::effect("snd_ingame_enchantement_move_to_random_zibb"),
    catalogue::effect("snd_ingame_enchantement_create_blaster"),
};
inline constexpr auto kSFXPowerUpBlaster = catalogue::effects<3>("snd_ingame_item_use_color_magic_");
inline constexpr auto kSFXPowerUpWiper = catalogue::effects<4>("snd_item_wiper_explode_var_");
inline constexpr SoundInfo kSFXPowerUpType2 = catalogue::effect("snd_ingame_item_use_bomb");

// --- the end of a level --------------------------------------------------------------------------------------------

inline constexpr SoundInfo kSFXReachGoal = catalogue::effect("snd_ingame_reach_goal");
inline constexpr auto kSFXLevelClear = catalogue::effects<2>("snd_ingame_anim_level_cleared_var_");
inline constexpr SoundInfo kSFXLevelFail = catalogue::effect("snd_ingame_level_failed");
inline constexpr SoundInfo kSFXExtraMovesTally = catalogue::effect("snd_ingame_extra_moves_countdown");
inline constexpr std::array kSFXGameOverStars = {
    // one for each star as it appears
    catalogue::effect("snd_results_one_star"),
    catalogue::effect("snd_results_two_stars"),
    catalogue::effect("snd_results_three_stars"),
};
inline constexpr SoundInfo kSFXGameOverWin = catalogue::effect("snd_results_level_cleared_mus_theme");
inline constexpr SoundInfo kSFXGameOverFail = catalogue::effect("snd_results_level_failed_mus_theme");

// --- the map -------------------------------------------------------------------------------------------------------

inline constexpr std::array kSFXMapSwipe = {
    catalogue::effect("snd_menu_level_swipe_pick"),
    catalogue::effect("snd_menu_level_swipe_drop"),
};
inline constexpr SoundInfo kSFXMapLevelSelect = catalogue::effect("snd_menu_select_level_popup");
inline constexpr SoundInfo kSFXMapLevelClear = catalogue::effect("snd_menu_level_map_anim_level_clear");
inline constexpr SoundInfo kSFXMapLevelUnlock = catalogue::effect("snd_menu_level_map_anim_unlock_new");

// --- what is loaded before the first screen ------------------------------------------------------------------------
// Every other sound is loaded when it is played for the first time.

inline constexpr GroupedSound kGeneralSoundGroup[] = {
    kSFXButton, kSFXButtonIn, kSFXButtonOut, kBGMMenu, kSFXButtonBuy, kSFXMapSwipe[0], kSFXMapSwipe[1], kSFXButtonPlay,
};

inline constexpr GroupedSound kGameSoundGroup[] = {
    kSFXExplosion[0],
    kSFXExplosion[1],
    kSFXExplosion[2],
    kSFXExplosion[3],
    kSFXReachCombineSingleBlock[0],
    kSFXReachCombineSingleBlock[1],
    kSFXReachCombineSingleBlock[2],
    kSFXReachCombineSingleBlock[3],
    kSFXCrystal[0],
    kSFXCrystal[1],
    kSFXCrystal[2],
    kSFXButtonIn,
    kSFXButtonOut,
    kSFXPowerUpType2,
    kSFXReachGoal,
    kBGMGame,
    kSFXLevelFail,
    kSFXPowerUpWiper,
    kSFXLevelClear,
};
