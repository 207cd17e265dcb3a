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
  // After the mission's end, only the authoritative simulation ignores deaths. A client must still
  // handle them, because the server may send the mission's end together with the deaths that caused
  // it.
  if (RunningBattle::HasMissionEnded() && NetworkUtils::IsAuthoritativeSim()) return;
  // Set the flag before sending the event. An observer may revive the entity, which resets the
  // flag.
  health->SetWasDeathEventTriggered(true);
  SendSimEvent(health->GetDeathEvent(), entity);
}

}  // namespace Vantor
