#pragma once

#include <initializer_list>
#include <span>

#include "ContentStack.h"
#include "LivingGroup.h"
#include "Scenes.h"

/// A screen of the game. `build` inserts what stands on it, which lives until the screen is left, as does what
/// `onEnter` has told to `listen`; the phone's back key leads to `onBack`.
///
///     class ScreenHelp : public GameScreen {
///      protected:
///       void build(const Value&) override {
///         insert(newBackground(ColorTheme::kPurple));
///         insert(QVStyle->newButton("backButton", {.x = kBackX, .id = "btBack", .onRelease = [this] { onBack(); }}));
///       }
///       void onBack() override { app().scenes.gotoScene(homeScreenScriptFile); }
///     };
///
/// Popups are pushed on `popups`, which lies above all else on the screen. While one is open, the back key does what
/// its close button does, and nothing if it has none.
class GameScreen : public Scene, public ListenerControls {
 public:
  void create(const Value& params) final;
  void enter(const Value& params) final;
  void exit() final;
  void overlayBegan(const std::string& overlay) final;
  void overlayEnded(const std::string& overlay) final;

 protected:
  virtual void build(const Value& params) = 0;
  virtual void onEnter() {}
  virtual void onExit() {}
  /// Nothing happens, unless the screen says what.
  virtual void onBack() {}
  /// Popups come first, unless the screen has no use for the key at all.
  virtual void onBackKey();

  /// Which pictures the player sees on this screen and soon after. All others are let go.
  static void expect(std::initializer_list<std::span<const char* const>> sheets);

  template <class T>
  Ref<T> insert(Ref<T> child) {
    return root->insert(std::move(child));
  }
  /// What is on the screen.
  Ref<LivingGroup> root;
  Ref<ContentStack> popups;

 private:
  void takeBackKey();
  void leaveBackKey();
};
