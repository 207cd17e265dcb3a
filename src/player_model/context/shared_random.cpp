/*
 * Implements a subtractive random generator and a weighted choice on top of it. The constructor
 * spreads the seed over 55 numbers, and each draw replaces one of them by its difference from
 * another, so results depend on the order and number of draws.
 */
#include "player_model/context/shared_random.h"

#include <algorithm>
#include <limits>

#include "platform/system/exception.h"
#include "player_model/rule_exception.h"

namespace Vantor::TarvoShared {

static constexpr int32_t kModulus = std::numeric_limits<int32_t>::max();
static constexpr int32_t kSeed = 161803398;

/// Wraps, since the numbers overflow for most seeds.
static int32_t Subtract(int32_t a, int32_t b) {
  return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}

static int32_t SubtractModulo(int32_t a, int32_t b) {
  const int32_t difference = Subtract(a, b);
  // Brings negative differences back into range: 3 - 5 gives -2, then 2147483645.
  return difference < 0 ? difference + kModulus : difference;
}

SharedRandom::SharedRandom(int32_t seed) {
  int32_t current = Subtract(kSeed, seed < 0 ? Subtract(0, seed) : seed);
  seeds_[SIZE] = current;
  int32_t next = 1;
  for (size_t i = 1; i < SIZE; i++) {
    // 21 and 55 share no factor, so this visits the places 1 to 54 once each, starting with 21, 42
    // and 8. Place 55 is filled above.
    int32_t& place = seeds_[21 * i % SIZE];
    place = next;
    next = SubtractModulo(current, next);
    current = place;
  }
  for (int round = 0; round < 4; round++) {
    for (size_t i = 1; i <= SIZE; i++) {
      seeds_[i] = SubtractModulo(seeds_[i], seeds_[1 + (i + 30) % SIZE]);
    }
  }
}

int32_t SharedRandom::NextInt(int32_t min, int32_t max) {
  if (max <= min) throw Pellix::ArgumentException("max >= min expected");
  // In 64 bits, since the distance between the bounds, and its product with a draw, can exceed 32
  // bits.
  const int64_t range = int64_t{max} - min;
  return static_cast<int32_t>(min + Draw() * range / kModulus);
}

int32_t SharedRandom::Draw() {
  // Both indexes run from 1 to 55 and then return to 1, skipping place 0 and keeping their
  // distance.
  next_ = next_ % SIZE + 1;
  next_subtracted_ = next_subtracted_ % SIZE + 1;
  seeds_[next_] = SubtractModulo(seeds_[next_], seeds_[next_subtracted_]);
  return seeds_[next_];
}

namespace RandomUtils {

int32_t GetRandomInt(int32_t seed, int32_t max) { return SharedRandom(seed).NextInt(0, max); }

int32_t ChooseIndexFromWeightedList(std::span<const int32_t> weights, SharedRandom& random) {
  if (weights.empty()) throw FatalException("Cannot choose random from empty list.");
  int64_t sum = 0;
  for (const int32_t weight : weights) sum += std::max(weight, 0);
  if (sum > kModulus) throw FatalException("Could not figure out index in weight list.");
  // Walks through the weights until the draw falls inside one. With 2, 0 and 3, a draw of 2 uses
  // up the first, passes the empty second and chooses index 2. The draw is below the sum, so the
  // walk ends within the list.
  int64_t rest = random.NextInt(0, static_cast<int32_t>(sum));
  size_t index = 0;
  while (rest >= std::max(weights[index], 0)) rest -= std::max(weights[index++], 0);
  return static_cast<int32_t>(index);
}

}  // namespace RandomUtils
}  // namespace Vantor::TarvoShared
