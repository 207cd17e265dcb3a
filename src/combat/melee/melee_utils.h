#pragma once

#include "entities/system.h"

namespace Vantor {

/// Starts and ends melee attacks and defenses, only in the current simulation.
/// `MeleeAttackNetworkBehavior` starts the same attacks in the others.
class MeleeUtils {
 public:
  /// If `target` is null, attacks the target at which the entity aims. The attacker can't die until
  /// it has returned.
  static bool StartMeleeAttack(Entity& entity, const Entity* target);
  /// Returns false if the entity can't defend itself now, for instance because it is moving or
  /// using its ability.
  static bool StartMeleeDefense(Entity& entity, Entity& attacker);
  /// Whether the entity can be the target of a melee attack: only living humanoids in play can.
  static bool IsMeleeable(const Entity& entity);

  // These functions re-enable the character's capabilities at the end of an attack or defense. The
  // character may already be destroyed.
  static void OnMeleeAttackOver(const EntityHandle& entity);
  static void OnMeleeDefenseOver(const EntityHandle& entity);
};

/// Updates the melee attack and defense components. Entities needn't have both.
class MeleeSimSystem final : public SimSystem {
 public:
  MeleeSimSystem() : SimSystem(SystemId::MeleeSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
