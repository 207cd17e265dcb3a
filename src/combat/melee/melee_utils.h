#pragma once

#include "entities/system.h"

namespace Vantor {

/// How melee begins and ends. It is not replicated: each simulation must start it by itself.
class MeleeUtils {
 public:
  /// A null target stands for the one at which the entity aims. The attacker cannot die until he is
  /// back.
  static bool StartMeleeAttack(Entity& entity, const Entity* target);
  /// Not while the entity moves or uses its ability.
  static bool StartMeleeDefense(Entity& entity, Entity& attacker);
  /// Only humanoids that are in play can be leapt at.
  static bool IsMeleeable(const Entity& entity);

  // For the components: release the fighter, if he still exists.
  static void OnMeleeAttackOver(const EntityHandle& entity);
  static void OnMeleeDefenseOver(const EntityHandle& entity);
};

/// Steps attack and defense, whichever an entity has.
class MeleeSimSystem final : public SimSystem {
 public:
  MeleeSimSystem() : SimSystem(SystemId::MeleeSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
