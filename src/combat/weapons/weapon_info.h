#pragma once

#include <optional>
#include <string_view>

namespace Vantor {

/// The simulation's part of a row of the sheet `Weapons`. Times are seconds; texts live as long
/// as the content.
struct WeaponInfo {
  /// None if there is no such row.
  static std::optional<WeaponInfo> Read(std::string_view weapon_id);

  /// Between two shots; after a charged one, so much as it was charged.
  float Cooldown = 0;
  float Range = 0;
  bool IsAutoFire = false;
  /// Whether a press during the cooldown is remembered.
  bool CanQueueAttack = false;
  bool CanAttackWhileZoomingIn = false;
  /// No shot, and no change to the next weapon, while the last one's timeline or script runs.
  bool IsBlockWeaponWhileProcessing = false;

  // Before buffs.
  int HeatPerShot = 0;
  int NormalCoolingPerSec = 0;
  int OverheatCoolingPerSec = 0;

  /// It charges while it is held and fires when let go, and knows no heat.
  bool IsChargeShot = false;
  float ChargeTime = 0;
  float MinChargePct = 0;

  // For the AI's aim: the chances of a hit, and of a hit at the head.
  float BaseHitRate = 0;
  float AimUpperBody = 0;

  std::string_view FireScriptId;
  // Timelines.
  std::string_view FireAction;
  std::string_view OverheatAction;
  std::string_view PostCooldownAction;
  std::string_view ChargeUpStartTimeline;
  std::string_view ChargeUpEndTimeline;
};

}  // namespace Vantor
