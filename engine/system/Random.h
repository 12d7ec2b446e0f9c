#pragma once

#include <cstdint>
#include <random>

/// The one generator of chance in the program.
class Random {
 public:
  /// The same seed gives the same draws. Under a fixed seed, seeds that the program takes from its clock are ignored.
  void seed(std::uint64_t number) {
    if (!isFixed) generator.seed(number);
  }
  void fix(std::uint64_t number) {
    generator.seed(number);
    isFixed = true;
  }

  /// A real number from 0 up to, but not including, 1.
  double real() { return static_cast<double>(generator() >> 11) * 0x1p-53; }
  /// A whole number between the two, both included.
  std::int64_t whole(std::int64_t lowest, std::int64_t highest) {
    const double span = static_cast<double>(highest - lowest) + 1;
    return lowest + static_cast<std::int64_t>(real() * span);
  }

 private:
  std::mt19937_64 generator;
  bool isFixed = false;
};
