#pragma once

#include <string_view>

#include "entities/component_base.h"
#include "game/payloads/combat_payloads.h"

namespace Vantor {

/// An entity's health. Damage and healing only work in the authoritative simulation; the other one
/// gets the result by `SetCurrentHealth`. But a character's minimum applies in both.
class HealthSimComponent : public CustomComponent<HealthSimComponent> {
 public:
  /// A text of the content, or one that lives as long.
  void SetMaxHealthFormula(std::string_view formula) { state_.MaxHealthFormula = formula; }
  /// Leaves the current health as it is.
  void ComputeMaxHealth();
  int GetMaxHealth() const { return state_.MaxHealth; }

  /// That of a character may be below 0.
  int GetCurrentHealth() const { return state_.CurrentHealth; }
  /// Sends no event. A character that is revived this way can die again.
  void SetCurrentHealth(int health);
  /// 1 is full; 0 without a maximum.
  float GetPercentHealth() const;
  void SetPercentHealth(float part);
  /// Goes there by damage or healing, as scripts do. The dead stay so unless `revive`.
  void SetHealth(int health, bool revive);

  /// Returns what counts as dealt.
  virtual int ApplyDamage(int amount, HealthModifierType type) = 0;
  virtual void Heal(int amount, HealthModifierType type, bool revive) = 0;

  /// Damage stops there; 0 for no such floor. One above the maximum is refused.
  int GetMinimumHealth() const { return state_.MinHealth; }
  void SetMinimumHealth(int health);

  bool IsInvulnerable() const { return state_.IsInvulnerable; }
  /// Until it is set otherwise.
  void SetInvulnerable(bool is_invulnerable);
  void SetTimedInvulnerability(float seconds);
  /// `dt` is in seconds.
  void Update(float dt);

  /// True without health, unless a tag prevents death.
  bool IsDead() const { return state_.CurrentHealth <= 0 && !IsDeathPrevented(); }
  bool IsAlive() const { return !IsDead(); }
  /// Whether it is a character in play, and alive.
  static bool CanFight(const Entity& entity);
  /// Back to full health, and able to die again.
  void Revive();
  /// What `HealthSimSystem` sends once for each death.
  virtual EventId GetDeathEvent() const = 0;
  bool WasDeathEventTriggered() const { return state_.WasDeathEventTriggered; }
  void SetWasDeathEventTriggered(bool was_sent) { state_.WasDeathEventTriggered = was_sent; }

 protected:
  /// Puts the health on the floor if the damage would take it below; false otherwise.
  bool StopAtFloor(int damage);
  /// The health after healing by `amount`.
  int GetHealed(int amount) const;

 private:
  /// The health was 0 or less, and is no longer.
  virtual void OnHealthReturned() {}

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { state_ = {}; }
  bool IsDeathPrevented() const;

  struct {
    std::string_view MaxHealthFormula;
    int CurrentHealth = 0;
    int MaxHealth = 0;
    int MinHealth = 0;
    bool IsInvulnerable = false;
    float InvulnerabilityTimer = 0;  // Seconds; 0 while it has no end.
    bool WasDeathEventTriggered = false;
  } state_;
};

/// Tells of damage and healing in both simulations, so that the view reacts at once. A character
/// without health cannot be hit.
class CharacterHealthSimComponent final : public HealthSimComponent {
 public:
  /// All of it counts, also beyond the last point; none if the floor stops it.
  int ApplyDamage(int amount, HealthModifierType type) override;
  void Heal(int amount, HealthModifierType type, bool revive) override;
  EventId GetDeathEvent() const override;

 private:
  void OnHealthReturned() override;
};

}  // namespace Vantor
