#include "GameScreen.h"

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
  onExit();
  stopListening();
  root->gameObject_stop();
  leaveBackKey();
}

void GameScreen::overlayBegan(const std::string&) { leaveBackKey(); }
void GameScreen::overlayEnded(const std::string&) { takeBackKey(); }

void GameScreen::takeBackKey() {
  QVBackKeyListeners->addBackKeyListener(*this, [this] {
    if (popups->isEmpty()) onBack();
  });
}
void GameScreen::leaveBackKey() { QVBackKeyListeners->removeBackKeyListener(); }

void GameScreen::expect(std::initializer_list<std::span<const char* const>> sheets) {
  std::vector<std::string> names;
  for (const auto& some : sheets) names.insert(names.end(), some.begin(), some.end());
  app().textures.expect(names);
}
