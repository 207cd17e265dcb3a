#pragma once

#include "network/behaviors/combat_orders.h"
#include "network/behaviors/predicted_rand.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

class LookNetworkBehavior;
class StanceNetworkBehavior;

/// Replicates a character's attacks and stance. The player's device carries out orders immediately.
/// The server and the other devices carry them out later.
class WeaponNetworkBehavior final : public DeclaredBehavior<WeaponNetworkBehavior> {
 public:
  /// The minimum number of seconds after which a client synchronizes the weapon's random generator
  /// with the server's again. On the player's own device, the weapon must be idle for this time.
  static constexpr float WEAPON_IDLE_TIME = 1;
  static constexpr uint32_t OVERHEAT_DIRTY_BIT = 1;

  static constexpr auto GetCalls() {
    using Type = NetworkInvokeType;
    using Self = WeaponNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdAttack>{Type::Command, "WEAPON_ATTACK_COMMAND"},
                      NetworkCall<&Self::RpcAttack>{Type::ClientRpc, "WEAPON_ATTACK_RPC"},
                      NetworkCall<&Self::CmdRelease>{Type::Command, "WEAPON_RELEASE_COMMAND"},
                      NetworkCall<&Self::RpcRelease>{Type::ClientRpc, "WEAPON_RELEASE_RPC"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&WeaponNetworkBehavior::rand_},
                      SyncField{&WeaponNetworkBehavior::overheat_, OVERHEAT_DIRTY_BIT}};
  }

  void Awake() override;
  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  void CmdAttack(PackedUInt32 version, PackedUInt32 count);
  /// Informs the clients of `count` new attacks. `rng_count`: how many numbers the weapon's random
  /// generator on the server has produced in total.
  void RpcAttack(PackedUInt32 version, PackedUInt32 count, PackedUInt32 rng_count);
  /// Reports that the trigger was released. `version` is ignored. `yield`: how many shots the
  /// sender's weapon has fired since the trigger was pressed. For a weapon that charges up, its
  /// charge in percent.
  void CmdRelease(PackedUInt32 version, PackedUInt32 yield);
  void RpcRelease(PackedUInt32 version, PackedUInt32 yield);

  /// Sends the character's new orders for weapon and stance. The player's device sends them to the
  /// server, and the server sends them to the clients.
  void SendOrders();
  void SendAttacks(uint32_t version, uint32_t count);
  /// Overheats the weapon on the player's device if it has overheated on the server, which may have
  /// fired more shots. Otherwise the device would show shots that don't count.
  void ShareOverheating();

  StanceNetworkBehavior* stance_ = nullptr;
  LookNetworkBehavior* look_ = nullptr;
  PredictedRand rand_;
  /// The heat with which the weapon has overheated on the server; 0 if it isn't overheated.
  float overheat_ = 0;
  /// How many of the character's orders were already sent.
  size_t sent_orders_ = 0;
  /// On the server: the number that the player's device gave the latest attack. The server's answer
  /// repeats this number.
  uint32_t command_version_ = 0;
  float idle_timer_ = 0;
};

}  // namespace Vantor
