#include "combat/health/health_sim_system.h"

#include "combat/health/health_sim_component.h"
#include "game/event_observers.h"
#include "game/game_utils.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"

namespace Vantor {

void HealthSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  auto* health = entity.Get<HealthSimComponent>();
  if (!health) return;
  if (!health->IsDead() || health->WasDeathEventTriggered()) {
    health->Update(static_cast<float>(dt) * GameUtils::MS_TO_S);
    return;
  }
  // Only on the server: a device may receive the end together with the deaths that have caused it.
  if (RunningBattle::HasMissionEnded() && NetworkUtils::IsAuthoritativeSim()) return;
  // Before the event: an observer that revives the entity clears it again.
  health->SetWasDeathEventTriggered(true);
  SendSimEvent(health->GetDeathEvent(), entity);
}

}  // namespace Vantor
