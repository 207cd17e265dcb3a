#pragma once

#include <cstdint>
#include <random>

namespace Pellix {

/// The state of a `SimRand`, which the server sends to clients.
struct RandSimSeed {
  uint32_t SimSeedA = 0;
  uint32_t SimSeedB = 0;
};

/// Random numbers of a simulation: the same seed gives the same numbers on every machine. It counts
/// the numbers it has given, so that a peer's generator can be advanced to the same point.
class SimRand {
 public:
  SimRand() { RandomizeSeed(); }

  /// Takes a new seed from the clock.
  RandSimSeed RandomizeSeed();
  RandSimSeed GetSeed() const { return seed_; }
  /// A half of the seed that is 0 becomes 1, since it would stay 0 for ever. `Count` doesn't
  /// change.
  void SetSeed(RandSimSeed seed);

  /// From `low_inclusive` to below `high_exclusive`; equal bounds give the bound. Always takes one
  /// number of the sequence.
  int32_t Range(int32_t low_inclusive, int32_t high_exclusive);

  /// Sent to clients, but not used.
  int32_t Id = 0;
  /// How many numbers were taken. Setting it does not advance the sequence.
  int32_t Count = 0;

 private:
  uint32_t GetValue();

  RandSimSeed seed_;
};

/// Random numbers for the presentation, which needn't be reproducible.
class ViewRand {
 public:
  ViewRand();

  /// From 0 to 1.
  float GetValue();
  int32_t RangeInt(int32_t low_inclusive, int32_t high_exclusive);
  float RangeFloat(float low, float high);

 private:
  std::mt19937 generator_;
};

}  // namespace Pellix
