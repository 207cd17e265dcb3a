#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace Vantor::TarvoShared {

/// Generates the same numbers from the same seed on the client and on the backend, so that the
/// client can show a reward before the backend has granted it.
class SharedRandom {
 public:
  explicit SharedRandom(int32_t seed);

  /// A number from `min` to `max - 1`. Throws `ArgumentException`, and uses no random number,
  /// unless `max` is greater than `min`.
  int32_t NextInt(int32_t min, int32_t max);

 private:
  static constexpr size_t SIZE = 55;

  int32_t Draw();

  std::array<int32_t, SIZE + 1> seeds_ = {};  // The first one is not used.
  size_t next_ = 0;
  size_t next_subtracted_ = 31;
};

namespace RandomUtils {

/// The first number of a new generator, from 0 to `max - 1`.
int32_t GetRandomInt(int32_t seed, int32_t max);
/// Uses one random number. Choices that weigh 0 or less are never chosen. Throws a `FatalException`
/// without weights or if their sum overflows, and an `ArgumentException` if none is above 0.
int32_t ChooseIndexFromWeightedList(std::span<const int32_t> weights, SharedRandom& random);

/// The first `count` elements, shuffled by a new generator. Throws `std::out_of_range` if there are
/// fewer.
template <class T>
std::vector<T> ShuffleList(std::vector<T> source, int32_t count, int32_t seed) {
  std::vector<T> shuffled;
  SharedRandom random(seed);
  for (; count > 0; count--) {
    T& drawn = source.at(random.NextInt(0, count));
    shuffled.push_back(drawn);
    drawn = source.at(count - 1);
  }
  return shuffled;
}

}  // namespace RandomUtils
}  // namespace Vantor::TarvoShared
