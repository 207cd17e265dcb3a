#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "combat/weapons/weapon_gauges.h"
#include "combat/weapons/weapon_info.h"
#include "combat/weapons/weapon_trigger.h"
#include "content/schema/combat_words.h"
#include "entities/enable_disable_component.h"
#include "platform/math/vector.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

struct TimelineParameters;

/// The ranged weapon of a character. Pressing the trigger only requests shots; `Update` fires them
/// when stance and weapon are ready. Each shot starts a timeline, which creates the projectiles.
///
/// Times are seconds. Methods that send events or start timelines may cause the entity to be
/// destroyed.
class WeaponSimComponent final
    : public EnableDisableComponent<WeaponSimComponent, EventId::WeaponEnabledOrDisabled> {
 public:
  static constexpr float MAX_HEAT = WeaponHeat::MAX_HEAT;

  /// Equips the first weapon of the character. A character with several weapons switches to the
  /// next one after each shot.
  void Initialize(std::string_view character_uid);
  /// Equips a weapon. `weapon_id`: a row of the sheet `Weapons`; if there is no such row, the
  /// character has no weapon afterwards.
  void ChangeWeapon(std::string_view weapon_id, bool reset_heat_and_cooldown = true);
  /// Equips the next weapon in the character's list. The present heat and cooldown carry over to
  /// it.
  void SwitchToNextWeapon();

  // These functions recompute values of the weapon after the entity's buffs have changed.
  void UpdateTotalHeatPerShot();
  void UpdateTotalNormalCoolingRate();
  void UpdateTotalOverheatCoolingRate();

  /// Presses the trigger. Returns true if this is a new attack, which must be sent to the peers
  /// (server or clients).
  bool OnTriggerWeapon();
  void OnWeaponReleased();
  /// Cancels the queued or running attack and the charge.
  void CancelWeapon();
  /// Sets the weapon's heat. Does nothing for weapons that charge, since they have no heat.
  void SetHeatValue(float heat);

  /// Runs one simulation step. Only `WeaponSimSystem` calls this.
  void Update(float dt);

  bool HasWeapon() const { return state_.HasWeapon; }
  bool IsEnabled() const override { return HasWeapon() && EnableDisableComponent::IsEnabled(); }
  const std::string& GetWeaponId() const { return weapon_id_; }
  /// The weapon's row in the content.
  const WeaponInfo& GetInfo() const { return info_; }
  int GetNumWeapons() const { return static_cast<int>(state_.WeaponIds.size()); }

  bool IsCooledDown() const { return state_.CooldownTimer <= 0; }
  /// Whether an attack was requested and the weapon is neither cooling down nor overheated.
  bool IsReady() const { return IsCooledDown() && trigger_.WantsShot() && !heat_.IsOverheated; }
  bool IsAttacking() const { return trigger_.IsQueued() || IsProcessingAttack(); }
  /// Whether the timeline or the script of the last shot is still running.
  bool IsProcessingAttack() const;
  /// The id of the last shot's timeline; 0 if it isn't running.
  uint32_t GetCurrentTimelineId() const { return state_.CurrentTimelineId; }
  /// Whether a queued or running shot was cancelled since the last increase of `GetAttackVersion`.
  bool WeaponGotCancelled() const { return state_.GotCancelled; }

  float GetHeatValue() const { return heat_.Value; }
  /// The heat divided by `MAX_HEAT`. At 1 or more the weapon overheats, and stays overheated until
  /// the heat is 0 again, see `IsCoolingFromHeat`.
  float GetHeatPercentage() const { return heat_.Value / MAX_HEAT; }
  bool IsCoolingFromHeat() const { return heat_.IsOverheated; }
  int GetTotalHeatPerShot() const { return heat_.PerShot; }
  int GetTotalNormalCoolingPerSec() const { return heat_.NormalCoolingPerSec; }
  int GetTotalOverheatCoolingPerSec() const { return heat_.OverheatCoolingPerSec; }

  /// Whether automatic fire or a charge is active, which ends when the trigger is released.
  bool IsTriggerHeld() const { return trigger_.IsPressed(); }
  bool IsChargingUp() const { return trigger_.IsCharging(); }
  /// The weapon's charge, from 0 to 1; decreases to 0 during the cooldown. Always 1 for weapons
  /// that don't charge.
  float GetChargePct() const { return charge_.Pct; }

  /// The number of accepted presses of the trigger so far.
  int GetQueuedAttackVersion() const { return state_.QueuedAttackVersion; }
  /// The number of releases of the trigger so far. Only weapons with automatic fire or a charge
  /// count them.
  int GetReleasedAttackVersion() const { return state_.ReleasedAttackVersion; }
  /// Increases with most attacks, but not with charged shots.
  int GetAttackVersion() const { return state_.AttackVersion; }

  /// The result of the current press of the trigger so far: the number of shots or, while the
  /// weapon is charging, the charge in percent.
  int GetPressYield() const;

  /// The random generator for this weapon's shots.
  const std::shared_ptr<SimRand>& GetRng() const { return rng_; }
  /// The height of the weapon above the character's position, as a vector.
  const Vector3& GetWeaponOffset() const { return state_.WeaponOffset; }
  void SetWeaponOffset(const Vector3& offset) { state_.WeaponOffset = offset; }

 private:
  struct State {
    std::span<const std::string_view> WeaponIds;
    size_t CurrentWeaponIndex = 0;
    bool HasWeapon = false;
    bool SwitchesWhenProcessingIsOver = false;
    /// The remaining cooldown. A negative value means that it ended between two simulation steps.
    float CooldownTimer = 0;
    bool GotCancelled = false;
    int QueuedAttackVersion = 0;
    int ReleasedAttackVersion = 0;
    /// Whether the next release of the trigger must be sent to the peers (server or clients).
    bool IsReleaseDue = false;
    int AttackVersion = 0;
    int Shots = 0;
    uint32_t CurrentTimelineId = 0;
    uint32_t ChargeUpTimelineId = 0;
    Vector3 WeaponOffset;
  };

  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;
  void OnDisabled() override { CancelWeapon(); }

  bool UpdateWeaponData(std::string_view weapon_id);
  int ApplyBuffs(BuffModifier kind, int value) const;

  void NotePress();
  void NoteRelease();
  void QueueAttack();
  void RaiseWeapon();
  void NoteIfReady();
  bool StartChargingUp();
  /// Releases the trigger. `fires`: whether a shot that was already requested is still fired.
  void Release(bool fires);

  void ApplyCooldown(float dt);
  void ApplyChargeUp(float dt);
  bool CanFire() const;
  void Fire();
  void OnShotFired();
  void UpdateCooldown();

  /// Cancels the timeline whose id is in `field` and starts a new one. `field` is reset to 0 when
  /// the new timeline has finished.
  template <uint32_t State::*field>
  void PlayTimeline(std::string_view timeline, TimelineParameters parameters);
  void PlayChargeTimeline(std::string_view timeline);
  static void CancelTimeline(uint32_t& id);
  /// Sends the event, and starts the timeline unless its name is empty.
  void Announce(EventId event, std::string_view timeline);

  State state_;
  std::string weapon_id_;
  WeaponInfo info_;
  WeaponTrigger trigger_;
  WeaponHeat heat_;
  WeaponCharge charge_;
  std::shared_ptr<SimRand> rng_;
};

}  // namespace Vantor
