#pragma once

#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Keeps the random generators of a character's passive abilities the same on server and clients.
/// When the server hasn't used these generators for a while, it sends their state to the clients.
class PassiveNetworkBehavior final : public DeclaredBehavior<PassiveNetworkBehavior> {
 public:
  static constexpr uint32_t RNG_UPDATE_DIRTY_BIT = 1;
  /// The server sends the state of the random generators when they weren't used for this many
  /// seconds.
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
  /// Seconds until the server sends the changed state of the random generators; 0 or less if there
  /// is nothing to send.
  float idle_timer_ = 0;
};

}  // namespace Vantor
