#pragma once

#include <string_view>

#include "entities/component_base.h"
#include "game/payloads/combat_payloads.h"

namespace Vantor {

/// An entity's health. The authoritative simulation applies damage and healing. Other simulations
/// receive the result through `SetCurrentHealth`.
class HealthSimComponent : public CustomComponent<HealthSimComponent> {
 public:
  /// The string must stay valid as long as the content is loaded.
  void SetMaxHealthFormula(std::string_view formula) { state_.MaxHealthFormula = formula; }
  /// Evaluates the formula for the maximum health. The current health doesn't change.
  void ComputeMaxHealth();
  int GetMaxHealth() const { return state_.MaxHealth; }

  /// Can be negative for characters.
  int GetCurrentHealth() const { return state_.CurrentHealth; }
  /// Sets the health without an event. A value above 0 revives a dead entity.
  void SetCurrentHealth(int health);
  /// The current health as a part of the maximum health: 1 means full health. 0 if there is no
  /// maximum.
  float GetPercentHealth() const;
  void SetPercentHealth(float part);
  /// For scripts: deals damage or heals, so that the entity reaches this health. Does nothing if
  /// the entity is dead and `revive` is false.
  void SetHealth(int health, bool revive);

  /// Returns the damage dealt.
  virtual int ApplyDamage(int amount, HealthModifierType type) = 0;
  virtual void Heal(int amount, HealthModifierType type, bool revive) = 0;

  /// Damage can't reduce the health below this minimum; 0 means no minimum. `SetMinimumHealth`
  /// refuses values above the maximum health.
  int GetMinimumHealth() const { return state_.MinHealth; }
  void SetMinimumHealth(int health);

  bool IsInvulnerable() const { return state_.IsInvulnerable; }
  /// Makes the entity invulnerable without a time limit, or vulnerable again.
  void SetInvulnerable(bool is_invulnerable);
  void SetTimedInvulnerability(float seconds);
  /// `dt` is in seconds.
  void Update(float dt);

  /// True if the health is used up and no tag prevents death.
  bool IsDead() const { return state_.CurrentHealth <= 0 && !IsDeathPrevented(); }
  bool IsAlive() const { return !IsDead(); }
  /// Whether the entity is a living character that isn't on the bench.
  static bool CanFight(const Entity& entity);
  /// Restores full health, even if the entity is dead. If it dies again, another death event is
  /// sent.
  void Revive();
  /// The death event that `HealthSimSystem` sends.
  virtual EventId GetDeathEvent() const = 0;
  bool WasDeathEventTriggered() const { return state_.WasDeathEventTriggered; }
  void SetWasDeathEventTriggered(bool was_sent) { state_.WasDeathEventTriggered = was_sent; }

 protected:
  /// If the damage would reduce the health below the minimum, sets it to the minimum, also on
  /// clients, and returns true.
  bool StopAtFloor(int damage);
  /// The health after healing by `amount`.
  int GetHealed(int amount) const;

 private:
  /// Called when the health becomes positive.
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
    float InvulnerabilityTimer = 0;  // Remaining seconds; 0 if there is no time limit.
    bool WasDeathEventTriggered = false;
  } state_;
};

/// The health of a character. The client's simulation also sends the events for damage and healing,
/// so that the view reacts immediately. Damage that uses up the health disables the colliders.
class CharacterHealthSimComponent final : public HealthSimComponent {
 public:
  /// Returns the full amount, even if it exceeds the remaining health. Returns 0 for an
  /// invulnerable character, or if the damage would reduce the health below its minimum.
  int ApplyDamage(int amount, HealthModifierType type) override;
  void Heal(int amount, HealthModifierType type, bool revive) override;
  EventId GetDeathEvent() const override;

 private:
  void OnHealthReturned() override;
};

}  // namespace Vantor
