#include "GameScreen.h"

#include "Popup.h"
#include "QVBackKeyListeners.h"
#include "Textures.h"

void GameScreen::create(const Value& params) {
  root = view->insert(make<LivingGroup>());
  popups = make<ContentStack>();
  build(params);
  insert(popups);
  root->gameObject_start();
}

void GameScreen::enter(const Value&) {
  takeBackKey();
  onEnter();
}

void GameScreen::exit() {
  stopListening();
  onExit();
  root->gameObject_stop();
  leaveBackKey();
}

void GameScreen::overlayBegan(const std::string&) { leaveBackKey(); }
void GameScreen::overlayEnded(const std::string&) { takeBackKey(); }

void GameScreen::onBackKey() {
  const Ref<Popup> popup = popups->peekContent();
  popup ? popup->goBack() : onBack();
}

/// Adverts and questions to the player lie above the screen and its popups, whichever came first. The key is theirs.
/// Once the screen is being left, the key does as little as touches do.
void GameScreen::takeBackKey() {
  const auto goBack = [this] {
    if (!app().scenes.isChanging()) onBackKey();
  };
  QVBackKeyListeners->insertBackKeyListener(*this, goBack, BackKeyListeners::kBottom);
}
void GameScreen::leaveBackKey() { QVBackKeyListeners->removeBackKeyListener(*this); }

void GameScreen::expect(std::initializer_list<std::span<const char* const>> sheets) {
  std::vector<std::string> names;
  for (const auto& some : sheets) names.insert(names.end(), some.begin(), some.end());
  app().textures.expect(names);
}
