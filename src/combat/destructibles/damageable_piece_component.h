#pragma once

#include "combat/health/health_sim_component.h"
#include "entities/entity.h"

namespace Vantor {

/// Makes an entity a part of a dynamic object that is hit, and breaks, on its own.
class DamageablePieceComponent final : public CustomComponent<DamageablePieceComponent> {
 public:
  EntityHandle RootEntity;
  /// Takes the damage that is meant for this one, as long as it stands.
  EntityHandle SupportedPiece;

  /// A piece, or scenery: whoever's side one is on, it is in the way.
  static bool IsObstacle(const Entity& entity);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { RootEntity = SupportedPiece = {}; }
};

/// The health of a piece. It never falls below 0, and sends no events.
class DamageableHealthSimComponent final : public HealthSimComponent {
 public:
  /// Returns the damage to this piece, without the part that its supports have taken.
  int ApplyDamage(int amount, HealthModifierType type) override;
  /// Also works on a broken piece.
  void Heal(int amount, HealthModifierType type, bool revive) override;
  EventId GetDeathEvent() const override;

 private:
  /// Returns what its support, and before that the support of this one, leave of the damage.
  int PassSupports(int amount) const;
  int Lose(int amount);
};

}  // namespace Vantor
