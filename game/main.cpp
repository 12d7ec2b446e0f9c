#include "Driver.h"

int main(int count, char** arguments) {
  return runProgram(count, arguments, {.name = "zIzivud Wendrel"}, [] {});
}
