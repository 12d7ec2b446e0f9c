#pragma once

#include <functional>

#include "Application.h"

/// Plays the running program in place of a script. It answers whether the program ends or starts again, to be played
/// on.
using Player = std::function<bool()>;

/// Runs a program from the command line, in its window or from a script, until it ends. Answers the exit status:
/// 2 with one clear line for bad options and scripts.
int runProgram(int count, char** arguments, ApplicationSettings settings, const std::function<void()>& program,
               Player player = {});
