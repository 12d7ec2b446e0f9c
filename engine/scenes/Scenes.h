#pragma once

#include <string>

#include "Group.h"
#include "Value.h"

/// A screen of the program: a module, found by its dotted name. Its object lives as long as the program; its view is
/// built anew at every entry.
class Scene : public Counted {
 public:
  /// Builds the view. The old scene still runs.
  virtual void create(const Value& params) { (void)params; }
  virtual void willEnter(const Value& params) { (void)params; }
  virtual void enter(const Value& params) { (void)params; }
  virtual void exit() {}
  virtual void didExit() {}
  /// The view is about to end.
  virtual void destroy() {}
  virtual void overlayBegan(const std::string& overlay) { (void)overlay; }
  virtual void overlayEnded(const std::string& overlay) { (void)overlay; }

  Ref<Group> view;  ///< made by the scene manager before `create`, destroyed after `destroy`
};

struct SceneOptions {
  double time = 500;  ///< of the cross-fade in milliseconds; 0 changes at once
  Value params{};
};

/// Changes from scene to scene with a cross-fade. A change begins after the callbacks of the frame that asked for it:
/// create(new), willEnter(new), exit(old), the fade, didExit(old), enter(new), destroy(old).
/// Until the new scene enters, scenes get no touches and further changes are ignored.
class Scenes {
 public:
  Scenes();
  ~Scenes();

  /// Where the module is missing, or the new scene fails to be built, that is reported as an unhandled error, and the
  /// current scene stays.
  void gotoScene(const std::string& name, SceneOptions options = {});
  /// Runs the module's load, so that the change is quick later.
  void loadScene(const std::string& name);
  /// Fades another scene in over the current one, which keeps running. One at a time.
  void showOverlay(const std::string& name, SceneOptions options = {});
  void hideOverlay(SceneOptions options = {});

  Scene* current() const { return currentScene.get(); }
  const std::string& currentName() const { return name; }
  bool isChanging() const { return state != State::kIdle; }

  // --- for the engine ---
  /// Begins and goes on with the change that was asked for.
  void update();
  /// Lets go of all scenes.
  void endAll();

 private:
  enum class State { kIdle, kAsked, kFading };
  void begin();
  void stay();
  void fade();
  void finish();
  void leaveCurrent();

  State state = State::kIdle;
  std::string name, nextName, overlay;
  SceneOptions nextOptions;
  Ref<Scene> currentScene, nextScene, overlayScene;
  Ref<DisplayObject> oldPicture;
  double fadeStart = 0;
};
