#include "combat/player_orders.h"

#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"

namespace Vantor {

bool PlayerOrders::IsAllowed(const Entity& hero, HeroOrder order) {
  if (!CanAct(hero)) return false;
  switch (order) {
    case HeroOrder::Fire:
    case HeroOrder::UseAbility:
      // Players' characters can't attack while moving, but AI characters can.
      return !hero.Is(&CharacterComponent::IsPlayer) || !hero.Is(&MovementSimComponent::IsMoving);
    case HeroOrder::TakeCover:
      return hero.Is(&StanceSimComponent::IsEnabled);
    case HeroOrder::Run:
      return hero.Is(&NodeMovementComponent::IsEnabled);
  }
  return false;
}

}  // namespace Vantor
