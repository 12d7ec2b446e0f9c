#include "Driver.h"
#include "Gallery.h"
#include "GameModules.h"
#include "LibraryModules.h"
#include "Modules.h"
#include "QVLibrary.h"
#include "Touches.h"

namespace {

void start() {
  addLibraryModules();
  addGameModules();
  app().modules.load(QVLibrary.moduleName());
  app().modules.require("QVStyleConfig");
  app().touches.isMultitouch = true;
  openIndex();
}

}  // namespace

int main(int count, char** arguments) {
  return runProgram(count, arguments, {.name = "Gallery", .maker = "zizivud", .identifier = "gallery"}, start);
}
