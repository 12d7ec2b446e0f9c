#include "Scenes.h"

#include "Application.h"
#include "Capture.h"
#include "Clock.h"
#include "Modules.h"
#include "Touches.h"
#include "Transitions.h"

namespace {

Ref<Scene> sceneNamed(const std::string& name) {
  const Value module = app().modules.require(name);
  auto* scene = module.peek<Scene>();
  check(scene, "module '" + name + "' is not a scene");
  return Ref<Scene>(scene);
}

/// Tells a scene of its next step. An error there is reported, and the change goes on. Answers whether there was none.
template <class... Parameters>
bool tell(const Ref<Scene>& scene, void (Scene::*step)(Parameters...),
          const std::type_identity_t<Parameters>&... arguments) {
  return app().guard([&] { (scene.get()->*step)(arguments...); });
}

/// The scene keeps its ended view: what reaches the scene late may still put something there, and nothing happens.
void endView(const Ref<Scene>& scene) {
  tell(scene, &Scene::destroy);
  scene->view->destroy();
}

}  // namespace

Scenes::Scenes() = default;
Scenes::~Scenes() = default;

// --- changes -------------------------------------------------------------------------------------------------------

void Scenes::gotoScene(const std::string& wanted, SceneOptions options) {
  if (isChanging()) return;
  state = State::kAsked;
  nextName = wanted;
  nextOptions = std::move(options);
  app().touches.areScenesLocked = true;
}

void Scenes::loadScene(const std::string& wanted) { sceneNamed(wanted); }

void Scenes::update() {
  if (state == State::kAsked) begin();
  if (state == State::kFading) fade();
}

void Scenes::begin() {
  app().guard([this] { nextScene = sceneNamed(nextName); });
  if (!nextScene) return stay();
  hideOverlay({.time = 0});
  if (nextScene == currentScene) {  // a scene has one view at a time: the old one goes first
    leaveCurrent();
    tell(currentScene, &Scene::didExit);
    endView(std::exchange(currentScene, {}));
  }
  // It lies under the old view, which gives way to it.
  nextScene->view = app().stage.scenes->insert(1, make<Group>());
  const bool isBuilt = tell(nextScene, &Scene::create, nextOptions.params);
  if (!isBuilt && currentScene) {
    std::exchange(nextScene, {})->view->destroy();
    return stay();
  }
  tell(nextScene, &Scene::willEnter, nextOptions.params);
  if (currentScene) leaveCurrent();
  state = State::kFading;
  fadeStart = app().clock.now();
  app().clock.measure();  // the fade starts when the scene is built, however long that took
}

/// Where there is no way on.
void Scenes::stay() {
  state = State::kIdle;
  app().touches.areScenesLocked = false;
}

/// Leaves a picture in its place, since the scene may clear its view when it exits.
void Scenes::leaveCurrent() {
  if (nextOptions.time > 0) oldPicture = captureObject(*currentScene->view);
  if (oldPicture) app().stage.scenes->insert(oldPicture);
  tell(currentScene, &Scene::exit);
  currentScene->view->isVisible = false;
}

void Scenes::fade() {
  const double passed = app().clock.now() - fadeStart;
  if (!oldPicture || passed >= nextOptions.time) return finish();
  oldPicture->alpha = 1 - passed / nextOptions.time;
}

void Scenes::finish() {
  if (oldPicture) std::exchange(oldPicture, {})->destroy();
  const Ref<Scene> left = std::exchange(currentScene, std::exchange(nextScene, {}));
  const Ref<Scene> entered = currentScene;
  const Value params = std::exchange(nextOptions, {}).params;
  name = nextName;
  if (left) tell(left, &Scene::didExit);
  state = State::kIdle;  // the new scene may go on to another one at once
  app().touches.areScenesLocked = false;
  tell(entered, &Scene::enter, params);
  if (left) endView(left);
}

// --- overlay -------------------------------------------------------------------------------------------------------

void Scenes::showOverlay(const std::string& wanted, SceneOptions options) {
  if (overlayScene || isChanging() || wanted == name) return;
  const Ref<Scene> shown = overlayScene = sceneNamed(wanted);
  overlay = wanted;
  shown->view = app().stage.scenes->insert(make<Group>());
  tell(shown, &Scene::create, options.params);
  tell(shown, &Scene::willEnter, options.params);
  if (currentScene) tell(currentScene, &Scene::overlayBegan, wanted);
  tell(shown, &Scene::enter, options.params);
  app().transitions.from(*shown->view, {.alpha = 0, .time = options.time});
}

void Scenes::hideOverlay(SceneOptions options) {
  if (!overlayScene) return;
  const Ref<Scene> hidden = std::exchange(overlayScene, {});
  const std::string hiddenName = std::exchange(overlay, {});
  const Ref<DisplayObject> picture = options.time > 0 ? captureObject(*hidden->view) : nullptr;
  tell(hidden, &Scene::exit);
  tell(hidden, &Scene::didExit);
  endView(hidden);
  if (currentScene) tell(currentScene, &Scene::overlayEnded, hiddenName);
  if (!picture) return;
  app().stage.scenes->insert(picture);
  app().transitions.to(*picture,
                       {.alpha = 0, .time = options.time, .onComplete = [](DisplayObject& it) { it.destroy(); }});
}

void Scenes::endAll() {
  state = State::kIdle;
  currentScene = nextScene = overlayScene = {};
  oldPicture = {};
}
