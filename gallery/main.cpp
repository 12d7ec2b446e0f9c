#include "Driver.h"
#include "Gallery.h"

int main(int count, char** arguments) {
  return runProgram(count, arguments, {.name = "Gallery", .maker = "zizivud", .identifier = "gallery"}, startGallery);
}
