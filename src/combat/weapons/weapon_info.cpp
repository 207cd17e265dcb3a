#include "combat/weapons/weapon_info.h"

#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "core/host/service.h"
#include "core/vantor.h"

namespace Vantor {

std::optional<WeaponInfo> WeaponInfo::Read(std::string_view weapon_id) {
  using Columns = WeaponsColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Weapons, weapon_id);
  if (!row.Exists()) return std::nullopt;
  const bool charges = row.GetBool(Columns::IsChargeShot);
  return WeaponInfo{
      .Cooldown = row.GetFloat(Columns::Cooldown),
      .Range = row.GetFloat(Columns::Range),
      .IsAutoFire = !charges && row.GetBool(Columns::IsAutoFire),
      .CanQueueAttack = !charges && row.GetBool(Columns::CanQueueAttack),
      .CanAttackWhileZoomingIn = charges || row.GetBool(Columns::AttackWhileZoomingIn),
      .IsBlockWeaponWhileProcessing = row.GetBool(Columns::BlockWeaponWhileProcessing),
      .HeatPerShot = row.GetInt(Columns::HeatGeneration),
      .NormalCoolingPerSec = row.GetInt(Columns::CoolingRate),
      .OverheatCoolingPerSec = row.GetInt(Columns::OverHeatCoolingRate),
      .IsChargeShot = charges,
      .ChargeTime = row.GetFloat(Columns::ChargeTime),
      .MinChargePct = row.GetFloat(Columns::MinimumChargePct),
      .BaseHitRate = row.GetFloat(Columns::BaseHitRate),
      .AimUpperBody = row.GetFloat(Columns::AimUpperBody),
      .FireScriptId = row.GetString(Columns::FireScriptId, ""),
      .FireAction = row.GetString(Columns::FireAction, ""),
      .OverheatAction = row.GetString(Columns::OverheatAction, ""),
      .PostCooldownAction = row.GetString(Columns::PostCooldownAction, ""),
      .ChargeUpStartTimeline = row.GetString(Columns::ChargeUpStartTimeline, ""),
      .ChargeUpEndTimeline = row.GetString(Columns::ChargeUpEndTimeline, "")};
}

}  // namespace Vantor
