#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <functional>
#include <optional>
#include <span>
#include <string_view>
#include <variant>

#include "Error.h"

/// The path of a sound file among the resources, put together from its parts. It holds its text itself, so that a sound
/// can be a constant.
class SoundFile {
 public:
  template <std::convertible_to<std::string_view>... Parts>
  constexpr SoundFile(const Parts&... parts) {
    (append(parts), ...);
  }
  constexpr std::string_view path() const { return {text.data(), length}; }

 private:
  constexpr void append(std::string_view part) {
    if (part.size() > text.size() - length) throw Error("the path of a sound file is too long");
    std::ranges::copy(part, text.begin() + length);
    length += part.size();
  }

  std::array<char, 112> text{};
  std::size_t length = 0;
};

/// How a sound is loaded. A `kSound` never is on the first play: it has to be in a group that is loaded before.
enum class MediaAPIType { kSfx, kSound };

/// What is known by its place in memory: it can't be copied.
struct Unique {
  constexpr Unique() = default;
  Unique(const Unique&) = delete;
};

/// A sound and the way it plays. It lives as long as the application, and two that are alike are still two sounds.
struct SoundInfo {
  SoundFile file{};
  int loops = 0;              ///< repeats after the first time; -1 without end
  bool isBackground = false;  ///< music: played from its file bit by bit, and switched as music
  MediaAPIType mediaAPIType = MediaAPIType::kSfx;
  std::span<const int> channel{};           ///< tried one after the other; none is any that is free
  std::optional<double> duration{};         ///< milliseconds after which it stops
  double fadein = 0, fadeout = 0;           ///< milliseconds; the latter when it is stopped
  std::optional<double> minimumInterval{};  ///< a play no more than so many milliseconds after the last is dropped
  bool dontStopSoundWhenDisablingSfx = false;
  [[no_unique_address]] Unique identity{};
};

/// Several sounds of which each play takes one. An array of sounds is such a list.
struct SoundVariants {
  enum class Mode {
    kRandom,          ///< never the same twice in a row
    kSequentialLoop,  ///< the next in turn
  };

  template <std::size_t N>
  constexpr SoundVariants(const std::array<SoundInfo, N>& sounds, Mode mode = Mode::kRandom,
                          std::optional<double> interval = {})
      : members(sounds), mode(mode), minimumInterval(interval) {}
  /// A list of one, which only keeps its plays apart.
  constexpr SoundVariants(const SoundInfo& sound, double interval)
      : members(&sound, 1), mode(Mode::kRandom), minimumInterval(interval) {}

  std::span<const SoundInfo> members;
  Mode mode;
  std::optional<double> minimumInterval;
};

/// Sounds that are loaded, paused, stopped or muted together: an array that lives as long as the application.
using GroupedSound = std::variant<std::reference_wrapper<const SoundInfo>, SoundVariants>;
using SoundGroup = std::span<const GroupedSound>;
