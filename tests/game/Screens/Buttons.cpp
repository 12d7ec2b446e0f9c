// What holds for the buttons of all screens.
#include <map>

#include "Alone.h"
#include "GameLevels.h"
#include "Places.h"
#include "PopupBoosts.h"
#include "StartedGame.h"
#include "TouchablePlace.h"
#include "WidgetButton.h"

namespace {

struct Buttons : StartedGame {
  static void find(const Group& group, std::vector<const WidgetButton*>& found) {
    for (std::size_t position = 1; position <= group.numChildren(); ++position) {
      const DisplayObject* child = group.child(position);
      if (!child->isVisible) continue;
      if (const auto* button = dynamic_cast<const WidgetButton*>(child)) found.push_back(button);
      if (const auto* inner = dynamic_cast<const Group*>(child)) find(*inner, found);
    }
  }
  /// Scripts find them by their ids.
  static void expectUsable(const Group& view, const std::string& name, std::size_t least) {
    std::vector<const WidgetButton*> buttons;
    find(view, buttons);
    EXPECT_GE(buttons.size(), least) << name;
    std::map<std::string, int> ids;
    for (const WidgetButton* button : buttons) {
      EXPECT_NE(button->label(), "") << name;
      const std::string id = button->label() + "#" + std::to_string(++ids[button->label()]);
      EXPECT_TRUE(button->contentBounds().contains(placeToTouch(id))) << name << " " << id;
    }
  }
};

TEST_F(Buttons, OfScreensHaveAnIdAndCanBeTouched) {
  for (const char* name : {homeScreenScriptFile, settingsScreenScriptFile}) {
    showScreenAlone(name);
    expectUsable(app().stage, name, 4);
  }
}

TEST_F(Buttons, OfPopupsHaveAnIdAndCanBeTouched) {
  GameLevelsManager->getLevelForIndex(1)->unlockedBoosts = {BoostType::kBoostType1, BoostType::kBoostType2};
  const auto stack = app().stage.insert(make<ContentStack>());
  stack->gameObject_start();
  const std::tuple<const char*, Value, std::size_t> kPopups[] = {
      {"PopupBoosts", Value(PopupBoostsParams{.index = 1}), 6},
      {"PopupCoinsOffer", {}, 2},
      {"PopupCoinsShop", {}, 7},
      {"PopupConfirmation", {}, 2},
      {"PopupGameOverFail", {}, 2},
      {"PopupGameOverWin", {}, 2},
      {"PopupGate", {}, 3},
      {"PopupHeartsOffer", {}, 2},
      {"PopupHeartsShop", {}, 4},
      {"PopupOutOfMoves", {}, 3},
      {"PopupPause", {}, 3},
  };
  for (const auto& [name, params, count] : kPopups) {
    const Ref<Popup> popup = stack->push(std::string(popupsFolder) + name, params);
    advance(600);
    expectUsable(*popup, name, count);
  }
}

}  // namespace
