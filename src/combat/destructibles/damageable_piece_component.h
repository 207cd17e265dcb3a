#pragma once

#include "combat/health/health_sim_component.h"
#include "entities/entity.h"

namespace Vantor {

/// Marks an entity as a piece of a destructible object. Each piece that can break has its own
/// health.
class DamageablePieceComponent final : public CustomComponent<DamageablePieceComponent> {
 public:
  EntityHandle RootEntity;
  /// The piece that protects this one; null if there is none. Damage to this piece is first dealt
  /// to its support, until that is broken.
  EntityHandle Support;

  /// Whether the entity is scenery or a piece of a destructible object. Such entities block the
  /// shots of both teams.
  static bool IsObstacle(const Entity& entity);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { RootEntity = Support = {}; }
};

/// The health of one piece of a destructible object. It is never negative. `HealthDecreased` and
/// `HealthIncreased` aren't sent for it.
class DamageableHealthSimComponent final : public HealthSimComponent {
 public:
  /// Other pieces may absorb damage first, see `DamageablePieceComponent::Support`. Returns the
  /// damage dealt to this piece itself.
  int ApplyDamage(int amount, HealthModifierType type) override;
  /// Heals the piece, even if it is broken.
  void Heal(int amount, HealthModifierType type, bool revive) override;
  EventId GetDeathEvent() const override;

 private:
  /// Null if no unbroken piece protects this one.
  DamageableHealthSimComponent* FindSupport() const;
  /// Lets the supporting pieces absorb damage. Returns what is left for this piece.
  int PassSupports(int amount) const;
  int Lose(int amount);
};

}  // namespace Vantor
