#include "QVPopUp.h"

#include "Application.h"
#include "Console.h"
#include "QVRequire.h"
#include "QVScreenDimensions.h"
#include "QVTouchLocker.h"
#include "Shapes.h"

namespace {
const Colour kUnderlay(1, 0.5);
}

void PopUps::openPopUp(const std::string& name, const Value& params) {
  closePopUp();
  const Value loaded = QVRequire->require(name);
  const auto* module = loaded.peek<PopUpModule>();
  const Ref<DisplayObject> made = module && module->make ? module->make(params) : nullptr;
  if (!made) return app().console.print("Module " + name + " must return a table object");
  closePopUp();            // what was opened while this one was made
  if (popUpGroup) return;  // its end has opened the next one

  currentPopUp = made;
  clean = module->clean;
  popUpGroup = app().stage.insert(make<LivingGroup>());
  const auto underlay = popUpGroup->insert(make<Rect>(centerX, centerY, screenWidth, screenHeight));
  underlay->fill = kUnderlay;
  keepTouches(*underlay);
  underlay->addListener("touch", *this, [this] {
    if (currentPopUp && !currentPopUp->isOnStage()) closePopUp();  // somebody took it away without a word
  });
  popUpGroup->insert(made);
  popUpGroup->gameObject_start();
}

void PopUps::closePopUp(Callback<> runFunction) {
  const auto group = std::exchange(popUpGroup, nullptr);
  const auto popUp = std::exchange(currentPopUp, nullptr);
  if (const auto cleanUp = std::exchange(clean, nullptr)) app().guard(cleanUp);
  if (popUp) popUp->destroy();
  if (group) group->destroy();
  runFunction();
}
