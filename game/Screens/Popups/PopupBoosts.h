#pragma once

#include <map>

#include "BoardVocabulary.h"
#include "Popup.h"

struct BoostPlace;
struct LevelRecord;

struct PopupBoostsParams {
  int index = 0;  ///< of the level
  int stars = 0;  ///< that the player has earned there
};

/// Stands between the map and a level: its goal, the boosts that it sells, and the way in. Boosts that are not played
/// are given back.
class PopupBoosts : public Popup {
 public:
  using Params = PopupBoostsParams;
  PopupBoosts(ContentStack& host, const Params& params);

 protected:
  void onStart() override;
  void onDeactivate() override;
  void onStop() override;

 private:
  void insertStars(int earned);
  void insertGoal();
  void insertBoosts();
  void insertBoostButton(const BoostPlace& boost);
  void toggle(BoostType boost);
  void play();

  const LevelRecord& level;
  Boosts boostsStates;
  std::map<BoostType, Ref<StateButton>> boostsButtons;
};
