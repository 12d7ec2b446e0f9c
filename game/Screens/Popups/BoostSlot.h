#pragma once

#include "BoardVocabulary.h"
#include "Group.h"

/// Where a boost lies in the popup that sells them, and in the one that explains it over that.
struct BoostPlace {
  BoostType type{};
  double x = 0;
  const char* picture = nullptr;
};
inline constexpr BoostPlace kBoostPlaces[] = {
    {BoostType::kBoostType1, -88, "boost_3blasters"},
    {BoostType::kBoostType2, 0, "boost_wiper"},
    {BoostType::kBoostType3, 88, "boost_easycombine"},
};
static_assert(std::size(kBoostPlaces) == countMembers<BoostType>(), "each boost needs a place");
inline constexpr double kBoostsY = 40;

/// At its place.
Ref<Group> newBoostSlot(const BoostPlace& boost);
