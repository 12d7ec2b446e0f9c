#pragma once

#include <chrono>
#include <thread>

/// Waits until another thread or program has done something, and answers whether it has. How long that takes is up to
/// the machine: the limit, some minutes, only ends a test that would never end. It counts looks, since clocks go on
/// while the system holds the test up.
template <class Condition>
bool waitFor(Condition condition) {
  constexpr int kMostLooks = 40'000;
  for (int i = 0; i < kMostLooks; ++i) {
    if (condition()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  return false;
}
