#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string_view>

/// Whether a set has that member. In the name of this function the compiler calls it `GoalKind::kGoalMatch` then, and
/// `(GoalKind)7` when there is none of that number.
template <auto member>
constexpr bool isMember() {
  constexpr std::string_view name = __PRETTY_FUNCTION__;
  constexpr char next = name[name.rfind(')') + 1];
  return next < '0' || next > '9';
}

/// How many members a set has. They count from 0 and leave out no number.
template <class E, std::size_t from = 0>
constexpr std::size_t countMembers() {
  if constexpr (isMember<static_cast<E>(from)>()) {
    return countMembers<E, from + 1>();
  } else {
    return from;
  }
}

/// The names of a closed set. Names go into files and messages, enums into the code. A set gives its names once, and a
/// member without one doesn't compile:
///
///     enum class GoalKind { kGoalScore, kGoalMatch };
///     inline constexpr const char* kGoalKindNames[] = {"kGoalScore", "kGoalMatch"};
///     constexpr Names<GoalKind> namesOf(GoalKind) { return kGoalKindNames; }
template <class E>
using Names = std::span<const char* const, countMembers<E>()>;

template <class E>
concept NamedEnum = requires(E member) {
  namesOf(member);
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

/// What a table with one entry for each member, in their order, holds for this one.
template <class E, class T, std::size_t size>
constexpr T& entryFor(E member, T (&table)[size]) {
  static_assert(size == countMembers<E>(), "each member needs an entry");
  return table[static_cast<std::size_t>(member)];
}
