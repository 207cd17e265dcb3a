/*
 * Provides two random sources: `SimRand`, whose sequence repeats for the same seed, and
 * `ViewRand`, which is seeded from the clock.
 */
#include "core/utils/sim_rand.h"

#include <algorithm>

#include "platform/system/clock.h"

namespace Pellix {

static std::mt19937 CreateGeneratorFromClock() {
  return std::mt19937(static_cast<uint32_t>(Clock::GetLocalNow().GetTicks()));
}

RandSimSeed SimRand::RandomizeSeed() {
  std::mt19937 generator = CreateGeneratorFromClock();
  // `SetSeed` may adjust the values, so `seed_` is returned: setting it again replays the
  // sequence.
  SetSeed({static_cast<uint32_t>(generator()), static_cast<uint32_t>(generator())});
  return seed_;
}

void SimRand::SetSeed(RandSimSeed seed) {
  // A zero half would stay zero forever in `GetValue`.
  seed_ = {std::max(seed.SimSeedA, 1U), std::max(seed.SimSeedB, 1U)};
}

int32_t SimRand::Range(int32_t low_inclusive, int32_t high_exclusive) {
  // Drawn even for an empty range, so that every call advances the sequence by one step.
  const uint32_t value = GetValue();
  const uint32_t low = static_cast<uint32_t>(low_inclusive);
  // Unsigned, so spans beyond the signed range work. From -5 to 5 the span is 10, and a value of
  // 23 gives -5 + 3 = -2.
  const uint32_t span = static_cast<uint32_t>(high_exclusive) - low;
  return span == 0 ? low_inclusive : static_cast<int32_t>(low + value % span);
}

// Marsaglia's multiply-with-carry: two 16-bit sequences side by side.
uint32_t SimRand::GetValue() {
  Count++;
  uint32_t& a = seed_.SimSeedA;
  uint32_t& b = seed_.SimSeedB;
  // The low 16 bits are multiplied and the high 16 bits added as carry, which cannot overflow 32
  // bits. A seed half of 1 becomes 36969.
  a = 36969 * (a & 65535) + (a >> 16);
  b = 18000 * (b & 65535) + (b >> 16);
  return (a << 16) + b;
}

ViewRand::ViewRand() : generator_(CreateGeneratorFromClock()) {}

float ViewRand::GetValue() {
  // Rounding to float can turn the largest values into exactly 1.
  return static_cast<float>(std::generate_canonical<double, 32>(generator_));
}

int32_t ViewRand::RangeInt(int32_t low_inclusive, int32_t high_exclusive) {
  // The distribution includes its upper bound, hence the - 1 below, and needs a range that isn't
  // empty. No number is drawn here.
  if (high_exclusive <= low_inclusive) return low_inclusive;
  return std::uniform_int_distribution<int32_t>(low_inclusive, high_exclusive - 1)(generator_);
}

float ViewRand::RangeFloat(float low, float high) {
  const double part = std::generate_canonical<double, 32>(generator_);
  return static_cast<float>(double{high - low} * part) + low;
}

}  // namespace Pellix
