#pragma once

#include <optional>
#include <string_view>

namespace Vantor {

/// The columns of the sheet `Weapons` that the simulation uses. Times are seconds. The strings are
/// valid as long as the content is loaded.
struct WeaponInfo {
  /// Returns nothing if the sheet has no row with this id.
  static std::optional<WeaponInfo> Read(std::string_view weapon_id);

  /// The time between two shots. For charged shots it is multiplied by the charge, from 0 to 1.
  float Cooldown = 0;
  float Range = 0;
  bool IsAutoFire = false;
  /// Whether pressing the trigger during the cooldown queues an attack.
  bool CanQueueAttack = false;
  bool CanAttackWhileZoomingIn = false;
  /// If true, the next shot and the switch to the next weapon wait until the timeline and script of
  /// the last shot are over.
  bool IsBlockWeaponWhileProcessing = false;

  // The heat that each shot adds and the speeds of cooling, without the effect of buffs.
  int HeatPerShot = 0;
  int NormalCoolingPerSec = 0;
  int OverheatCoolingPerSec = 0;

  /// Whether the weapon charges while the trigger is held, and fires when it is released. Such
  /// weapons have no heat.
  bool IsChargeShot = false;
  float ChargeTime = 0;
  float MinChargePct = 0;

  // For AI characters: the base probability of aiming to hit, and of then aiming at the head.
  float BaseHitRate = 0;
  float AimUpperBody = 0;

  std::string_view FireScriptId;
  // The timelines that the weapon starts: rows of the sheet `ActionTimeline`.
  std::string_view FireAction;
  std::string_view OverheatAction;
  std::string_view PostCooldownAction;
  std::string_view ChargeUpStartTimeline;
  std::string_view ChargeUpEndTimeline;
};

}  // namespace Vantor
