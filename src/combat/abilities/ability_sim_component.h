#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "content/schema/combat_words.h"
#include "entities/enable_disable_component.h"
#include "entities/system.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// The special ability of a character. This component decides whether the ability can be activated,
/// and chooses its target. The ability's script implements the effect. Disabling the component
/// doesn't stop a running ability. Times are milliseconds.
class AbilitySimComponent final
    : public EnableDisableComponent<AbilitySimComponent, EventId::AbilityEnabledOrDisabled> {
 public:
  /// Looks up the character's ability and loads its script. An ability without a script is ignored.
  void Initialize(std::string_view character_uid);

  /// Activates the ability and starts its cooldown. Returns false if the ability can't be activated
  /// now. If the reason is a missing or invalid target, an event reports it.
  bool TryActivateAbility();
  /// Sets the remaining cooldown to the part `pct` (0 to 1) of the total cooldown.
  void SetCooldown(float pct);
  /// Recomputes the total cooldown after the entity's buffs have changed. The remaining cooldown
  /// changes in proportion.
  void UpdateTotalCooldown();
  void Update(uint32_t dt);

  bool HasAbility() const { return state_.HasAbility; }
  bool IsEnabled() const override { return HasAbility() && EnableDisableComponent::IsEnabled(); }
  /// Whether the ability's script is running.
  bool IsActive() const;
  bool IsInCooldown() const { return state_.RemainingCooldown > 0; }
  uint32_t GetRemainingCooldownTime() const { return state_.RemainingCooldown; }
  /// The total cooldown includes the effect of buffs, the base cooldown doesn't.
  uint32_t GetTotalAbilityCooldown() const { return state_.TotalCooldown; }
  uint32_t GetBaseAbilityCooldown() const { return state_.BaseCooldown; }

  /// The uid of the ability's row in the content sheet `Abilities`; empty if the character has no
  /// ability.
  std::string_view GetAbilityUid() const { return state_.AbilityUid; }
  AbilityType GetAbilityType() const { return state_.Type; }
  /// The number of activations so far. The network code uses it to notice a new activation.
  int GetVersion() const { return state_.Version; }
  /// The random generator that the ability's script uses.
  const std::shared_ptr<SimRand>& GetRng() const { return rng_; }

  // The target and the position that `TryActivateAbility` has chosen for the ability's script. They
  // are only set if the ability's row in the content requires them.

  /// Null if the ability has no target.
  Entity* GetParamTarget() const { return state_.ParamTarget.Get(); }
  const Vector3& GetParamHitOffset() const { return state_.ParamHitOffset; }
  /// Empty for an ability that needs no position.
  const std::optional<Vector3>& GetParamLocation() const { return state_.ParamLocation; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  /// Returns null if there is no suitable target.
  Entity* ChooseTarget();

  struct {
    std::string_view AbilityUid;
    bool HasAbility = false;
    AbilityType Type = AbilityType::Unknown;
    bool UseLatestTarget = false;
    bool UseTargetLocation = false;
    /// Only used with `UseLatestTarget`: the target must be in a sector in front of the character.
    /// This is the sector's angle in degrees; 0 means all directions.
    float TargetingArc = 0;
    std::span<const std::string_view> RestrictionTags;

    uint32_t BaseCooldown = 0;
    uint32_t TotalCooldown = 0;
    uint32_t RemainingCooldown = 0;
    int Version = 0;

    EntityHandle ParamTarget;
    Vector3 ParamHitOffset;
    std::optional<Vector3> ParamLocation;
  } state_;
  std::shared_ptr<SimRand> rng_;
};

class AbilitySimSystem final : public SimSystem {
 public:
  AbilitySimSystem() : SimSystem(SystemId::AbilitySim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override {
    if (auto* ability = entity.Get<AbilitySimComponent>()) ability->Update(dt);
  }
};

}  // namespace Vantor
