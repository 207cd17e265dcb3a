#pragma once

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Keeps the luck of a character's passive abilities alike: when they have been quiet for a while,
/// the clients' generators are brought to where the server's are.
class PassiveNetworkBehavior final : public DeclaredBehavior<PassiveNetworkBehavior> {
 public:
  static constexpr uint32_t RNG_UPDATE_DIRTY_BIT = 1;
  /// Seconds.
  static constexpr float RNG_IDLE_TIME = 1;

  static constexpr auto GetFields() {
    using Self = PassiveNetworkBehavior;
    return std::tuple{SyncField{&Self::passive_}, SyncField{&Self::destiny_},
                      SyncField{&Self::passive_count_, RNG_UPDATE_DIRTY_BIT, false},
                      SyncField{&Self::destiny_count_, RNG_UPDATE_DIRTY_BIT, false}};
  }

  void Awake() override;
  void FixedUpdate(float dt) override;

 private:
  PredictedRand passive_;
  PredictedRand destiny_;
  PackedUInt32 passive_count_;
  PackedUInt32 destiny_count_;
  /// Seconds until a change is sent; 0 if there is none.
  float idle_timer_ = 0;
};

}  // namespace Vantor
