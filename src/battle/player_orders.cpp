/*
 * Decides whether a hero may get an order now: a hero that cannot act gets none, otherwise the
 * kind of order picks the test.
 */
#include "battle/player_orders.h"

#include "battle/entity_utils.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"

namespace Vantor {

bool PlayerOrders::IsAllowed(const Entity& hero, HeroOrder order) {
  if (!CanAct(hero)) return false;
  switch (order) {
    case HeroOrder::Fire:
    case HeroOrder::UseAbility:
      // Some of the others fight on the run.
      return !CharacterUtils::IsPlayer(hero) || !EntityUtils::IsMoving(hero);
    case HeroOrder::TakeCover:
      return EntityUtils::IsEnabled<StanceSimComponent>(hero);
    case HeroOrder::Run:
      return EntityUtils::IsEnabled<NodeMovementComponent>(hero);
  }
  // An order without a case above is refused, so a new kind needs its own case.
  return false;
}

}  // namespace Vantor
