#include "Driver.h"
#include "StartUp.h"

int main(int count, char** arguments) { return runProgram(count, arguments, gameSettings(), startUp); }
