#pragma once

#include "network/behaviors/combat_orders.h"
#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookNetworkBehavior;
class StanceNetworkBehavior;

/// A character's weapon and stance. A device does at once what its player orders; the server and
/// the other devices repeat it in the same order.
class WeaponNetworkBehavior final : public DeclaredBehavior<WeaponNetworkBehavior> {
 public:
  /// Shots in quicker succession are one burst, for which random generators are synchronised only
  /// once. Seconds.
  static constexpr float WEAPON_IDLE_TIME = 1;

  static constexpr auto GetCalls() {
    using Type = NetworkInvokeType;
    using Self = WeaponNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdAttack>{Type::Command, "WEAPON_ATTACK_COMMAND"},
                      NetworkCall<&Self::RpcAttack>{Type::ClientRpc, "WEAPON_ATTACK_RPC"},
                      NetworkCall<&Self::CmdRelease>{Type::Command, "WEAPON_RELEASE_COMMAND"},
                      NetworkCall<&Self::RpcRelease>{Type::ClientRpc, "WEAPON_RELEASE_RPC"}};
  }
  static constexpr auto GetFields() { return std::tuple{SyncField{&WeaponNetworkBehavior::rand_}}; }

  void Awake() override;
  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdAttack(PackedUInt32 version, PackedUInt32 count);
  /// `rng_count`: how many numbers the server's generator had given by then.
  void RpcAttack(PackedUInt32 version, PackedUInt32 count, PackedUInt32 rng_count);
  /// Only `yield` is used: the device's `WeaponSimComponent::GetPressYield`.
  void CmdRelease(PackedUInt32 version, PackedUInt32 yield);
  void RpcRelease(PackedUInt32 version, PackedUInt32 yield);

  /// Sends the orders since the last call.
  void TellOrders();
  void TellAttacks(uint32_t version, uint32_t count);

  StanceNetworkBehavior* stance_ = nullptr;
  LookNetworkBehavior* look_ = nullptr;
  PredictedRand rand_;
  /// How many entries of the character's log of orders were sent.
  size_t told_orders_ = 0;
  /// On the server: the version of the last attack received from the player's device.
  uint32_t command_version_ = 0;
  float idle_timer_ = 0;
};

}  // namespace Vantor
