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

/// The ranged weapon in the hands of a character. A press never fires: it queues an attack, holds
/// automatic fire or begins a charge, and `Update` fires when the stance is ready and the weapon
/// free. A shot starts the weapon's timeline, whose actions launch the projectiles.
///
/// Times are seconds. Whatever sends an event or starts a timeline may take the entity apart.
class WeaponSimComponent final
    : public EnableDisableComponent<WeaponSimComponent, EventId::WeaponEnabledOrDisabled> {
 public:
  static constexpr float MAX_HEAT = WeaponHeat::MAX_HEAT;

  /// Takes up the first of the character's weapons. With several, each shot changes to the next.
  void Initialize(std::string_view character_uid);
  /// One that content lacks leaves the hands empty.
  void ChangeWeapon(std::string_view weapon_id, bool reset_heat_and_cooldown = true);
  /// Heat and cooldown go with it.
  void SwitchToNextWeapon();

  // To be called when the entity's buffs have changed.
  void UpdateTotalHeatPerShot();
  void UpdateTotalNormalCoolingRate();
  void UpdateTotalOverheatCoolingRate();

  /// A press. True if it counts as a new attack: then peers must repeat it, and try until it does
  /// so there.
  bool OnTriggerWeapon();
  void OnWeaponReleased();
  /// Drops the attack that waits or runs, and a charge.
  void CancelWeapon();
  /// A weapon that charges ignores it.
  void SetHeatValue(float heat);

  /// One step; for `WeaponSimSystem`.
  void Update(float dt);

  bool HasWeapon() const { return state_.HasWeapon; }
  bool IsEnabled() const override { return HasWeapon() && EnableDisableComponent::IsEnabled(); }
  const std::string& GetWeaponId() const { return weapon_id_; }
  /// Range, hit rate, the kind of trigger and so on.
  const WeaponInfo& GetInfo() const { return info_; }
  int GetNumWeapons() const { return static_cast<int>(state_.WeaponIds.size()); }

  bool IsCooledDown() const { return state_.CooldownTimer <= 0; }
  /// Whether an attack is wanted, and neither cooldown nor heat is in its way.
  bool IsReady() const { return IsCooledDown() && trigger_.WantsShot() && !heat_.IsOverheated; }
  bool IsAttacking() const { return trigger_.IsQueued() || IsProcessingAttack(); }
  /// Whether the timeline or the script of the last shot still runs.
  bool IsProcessingAttack() const;
  /// The timeline's; 0 for none.
  uint32_t GetCurrentTimelineId() const { return state_.CurrentTimelineId; }
  /// True until the next attack is ready.
  bool WeaponGotCancelled() const { return state_.GotCancelled; }

  float GetHeatValue() const { return heat_.Value; }
  /// 1 and more is overheated.
  float GetHeatPercentage() const { return heat_.Value / MAX_HEAT; }
  bool IsCoolingFromHeat() const { return heat_.IsOverheated; }
  int GetTotalHeatPerShot() const { return heat_.PerShot; }
  int GetTotalNormalCoolingPerSec() const { return heat_.NormalCoolingPerSec; }
  int GetTotalOverheatCoolingPerSec() const { return heat_.OverheatCoolingPerSec; }

  /// Whether a press still works that only a release ends.
  bool IsTriggerHeld() const { return trigger_.IsPressed(); }
  bool IsChargingUp() const { return trigger_.IsCharging(); }
  /// From 0 to 1; it drains with the cooldown. Always 1 for a weapon that does not charge.
  float GetChargePct() const { return charge_.Pct; }

  // How many presses and releases have counted, which are their numbers in the log of orders; and
  // how many attacks got ready.
  int GetQueuedAttackVersion() const { return state_.QueuedAttackVersion; }
  int GetReleasedAttackVersion() const { return state_.ReleasedAttackVersion; }
  int GetAttackVersion() const { return state_.AttackVersion; }

  /// The result of the present press: shots fired, or the percentage of a charge.
  int GetPressYield() const;

  /// For all random numbers of its shots.
  const std::shared_ptr<SimRand>& GetRng() const { return rng_; }
  /// From the character's position to the muzzle.
  const Vector3& GetWeaponOffset() const { return state_.WeaponOffset; }
  void SetWeaponOffset(const Vector3& offset) { state_.WeaponOffset = offset; }

 private:
  struct State {
    std::span<const std::string_view> WeaponIds;
    size_t CurrentWeaponIndex = 0;
    bool HasWeapon = false;
    bool SwitchesWhenProcessingIsOver = false;
    /// Ends below 0 by what the last step was too long.
    float CooldownTimer = 0;
    bool GotCancelled = false;
    int QueuedAttackVersion = 0;
    int ReleasedAttackVersion = 0;
    /// Peers have received a press that only a release ends, even if it has already ended here.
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
  /// All ends of a press lead here. `fires`: what it has asked for so far may still come.
  void Release(bool fires);

  void ApplyCooldown(float dt);
  void ApplyChargeUp(float dt);
  bool CanFire() const;
  void Fire();
  void OnShotFired();
  void UpdateCooldown();

  /// Replaces the timeline whose id is in `field`, which is reset to 0 when it is done.
  template <uint32_t State::*field>
  void PlayTimeline(std::string_view timeline, TimelineParameters parameters);
  void PlayChargeTimeline(std::string_view timeline);
  static void CancelTimeline(uint32_t& id);
  /// Sends the event, and plays the timeline if there is one.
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
