#include "Alone.h"

#include "Application.h"
#include "Group.h"
#include "Scenes.h"
#include "Screen.h"

void showAlone(const Ref<DisplayObject>& object) {
  Stage& stage = app().stage;
  for (std::size_t position = 1; position <= stage.numChildren(); ++position) stage.child(position)->isVisible = false;
  stage.insert(object);
  object->isVisible = true;
  object->x = app().screen.contentCenterX;
  object->y = app().screen.contentCenterY;
}

void showScreenAlone(const std::string& name, const Value& params) {
  app().scenes.gotoScene(name, {.time = 0, .params = params});
  while (app().scenes.isChanging()) app().step(0);
  for (std::size_t position = 1; position <= app().stage.numChildren(); ++position) {
    DisplayObject& child = *app().stage.child(position);
    child.isVisible = &child == app().stage.scenes.get();
  }
}
