/*
 * Draws from one generator per thread, seeded on that thread's first use, so concurrent calls need
 * no lock.
 */
#include "platform/math/random.h"

#include <random>

namespace Pellix::inline Platform {

namespace {

std::mt19937_64& Generator() {
  thread_local std::mt19937_64 generator{std::random_device{}()};
  return generator;
}

}  // namespace

float Random::GetFloat() {
  // Rounding to float can turn a draw just below 1 into 1.
  return static_cast<float>(std::uniform_real_distribution<double>(0, 1)(Generator()));
}

int32_t Random::GetRange(int32_t low, int32_t high) {
  if (high <= low) return low;
  return std::uniform_int_distribution<int32_t>(low, high - 1)(Generator());
}

}  // namespace Pellix::inline Platform
