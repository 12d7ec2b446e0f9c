#include "Keys.h"

#include <SDL.h>

#include <cctype>

#include "Application.h"
#include "NativeInterface.h"

bool Keys::feed(const std::string& keyName, const std::string& phase) {
  if (app().isSuspended()) return false;
  if (app().native.takeKey(keyName, phase)) return true;
  KeyEvent event(keyName, phase);
  return app().events.dispatch(event).holds();
}

void Keys::press(const std::string& keyName) {
  feed(keyName, "down");
  feed(keyName, "up");
}

std::string Keys::nameOf(int keyCode) {
  if (keyCode == SDLK_ESCAPE || keyCode == SDLK_AC_BACK) return "back";
  std::string name = SDL_GetKeyName(keyCode);
  if (!name.empty()) name[0] = static_cast<char>(std::tolower(static_cast<unsigned char>(name[0])));
  return name;
}

bool Keys::isName(const std::string& keyName) {
  return keyName == "back" || (!keyName.empty() && nameOf(SDL_GetKeyFromName(keyName.c_str())) == keyName);
}
