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

/// The special move of a character. Decides when it may start and chooses its target; the effect is
/// up to its script, which starts with `AbilityActivated`. Disabling doesn't stop a running
/// ability. Times are milliseconds.
class AbilitySimComponent final
    : public EnableDisableComponent<AbilitySimComponent, EventId::AbilityEnabledOrDisabled> {
 public:
  /// Takes the character's ability and loads its script. Without a script there is none.
  void Initialize(std::string_view character_uid);

  /// A refusal costs nothing. Reasons that the button can't show, such as a missing target, are
  /// sent as an event. The cooldown counts from the start.
  bool TryActivateAbility();
  /// `pct`: the remaining share of the whole cooldown, 0 to 1.
  void SetCooldown(float pct);
  /// To be called when the entity's buffs have changed. The remaining share stays the same.
  void UpdateTotalCooldown();
  void Update(uint32_t dt);

  bool HasAbility() const { return state_.HasAbility; }
  bool IsEnabled() const override { return HasAbility() && EnableDisableComponent::IsEnabled(); }
  /// Whether its script runs.
  bool IsActive() const;
  bool IsInCooldown() const { return state_.RemainingCooldown > 0; }
  uint32_t GetRemainingCooldownTime() const { return state_.RemainingCooldown; }
  /// With buffs, and without.
  uint32_t GetTotalAbilityCooldown() const { return state_.TotalCooldown; }
  uint32_t GetBaseAbilityCooldown() const { return state_.BaseCooldown; }

  /// A row of the sheet `Abilities`, or empty.
  std::string_view GetAbilityUid() const { return state_.AbilityUid; }
  AbilityType GetAbilityType() const { return state_.Type; }
  /// Counts the starts; peers follow it.
  int GetVersion() const { return state_.Version; }
  /// For all random numbers of its script.
  const std::shared_ptr<SimRand>& GetRng() const { return rng_; }

  // Chosen by the last start, if the ability's row requires it.

  /// Null if there is none.
  Entity* GetParamTarget() const { return state_.ParamTarget.Get(); }
  const Vector3& GetParamHitOffset() const { return state_.ParamHitOffset; }
  /// None for an ability that needs no position.
  const std::optional<Vector3>& GetParamLocation() const { return state_.ParamLocation; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  /// Null if there is none.
  Entity* ChooseTarget();

  struct {
    std::string_view AbilityUid;
    bool HasAbility = false;
    AbilityType Type = AbilityType::Unknown;
    bool UseLatestTarget = false;
    bool UseTargetLocation = false;
    /// Degrees from side to side; 0 for all round.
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
