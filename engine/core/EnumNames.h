#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string_view>

/// The names of a closed set. Names go into files and messages, enums into the code. A set gives its names once:
///
///     enum class GoalKind { kGoalScore, kGoalMatch };
///     inline constexpr const char* kGoalKindNames[] = {"kGoalScore", "kGoalMatch"};
///     constexpr std::span<const char* const> namesOf(GoalKind) { return kGoalKindNames; }
template <class E>
concept NamedEnum = requires(E member) {
  std::span<const char* const>(namesOf(member));
};

template <NamedEnum E>
constexpr const char* nameOf(E member) {
  return namesOf(member)[static_cast<std::size_t>(member)];
}

/// The member with that name; nothing when there is none.
template <NamedEnum E>
constexpr std::optional<E> enumNamed(std::string_view name) {
  const auto names = namesOf(E{});
  for (std::size_t i = 0; i < names.size(); ++i) {
    if (name == names[i]) return static_cast<E>(i);
  }
  return std::nullopt;
}
