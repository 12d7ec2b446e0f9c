#pragma once

#include "ContentStack.h"
#include "MapScreen.h"
#include "PlayerMark.h"
#include "QVGridController.h"
#include "SceneParams.h"
#include "ScrollView.h"

/// The way through all levels, which the player scrolls. Only the map screens near the visible one exist. It opens at
/// the level that was reached last; after a win, at the one that was won, and the player's mark walks on to the next.
class Map : public LivingGroup {
 public:
  Map(Ref<ContentStack> stack, const MapSceneParams& params);

 protected:
  void onStart() override;

 private:
  void begin(double top);
  Ref<MapScreen> newMapScreen(int index);
  std::size_t positionFor(int mapScreen) const;
  Ref<LevelButton> levelButton(int level) const;
  Ref<Gate> gateBefore(int level) const;
  void placeMark(int level);

  void onScroll(const ScrollEvent& event);
  void onDrag(const ButtonEvent& event);
  void levelSelectButtonEvent(const LevelButton& button);

  void animateLevelPosition(int level, double delay);
  void advanceFrom(int level);
  void endAdvance(const Ref<LevelButton>& next, const Ref<Gate>& gate);
  void gateTouchedListener(const Ref<Gate>& gate);
  void openGate(const Ref<Gate>& gate);
  void gateUnlockedListener();

  /// Between these two the map takes no touches.
  void disableUI();
  void enableUI();

  const Ref<ContentStack> stack;
  const int unlockedLevel;
  const int focusLevel;
  /// Until the mark has arrived, the level that was won and the next one look as before.
  bool isAdvancePending;
  bool isPicked = false;  ///< by a finger

  Ref<Group> gridGroup;
  Ref<ScrollView> scrollView;
  Ref<QVGridController> gridController;
  Ref<PlayerMark> playerMark;
  Ref<DisplayObject> touchSwallower;
};
