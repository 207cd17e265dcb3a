#include "network/behaviors/health_network_behavior.h"

#include "combat/health/health_sim_component.h"
#include "game/event_observers.h"

namespace Vantor {

void HealthNetworkBehavior::FixedUpdate(float) {
  auto* component = GetEntity().Get<HealthSimComponent>();
  if (!component) return;
  const int old_health = component->GetCurrentHealth();
  if (IsServer()) {
    const bool is_set_up = component->GetMaxHealth() > 0;
    return SetSyncVar(health_, is_set_up ? old_health : UNKNOWN, HEALTH_DIRTY_BIT);
  }
  if (!TakeReceived(HEALTH_DIRTY_BIT) || health_ == old_health || health_ == UNKNOWN) return;
  component->SetCurrentHealth(health_);
  if (health_ < old_health) {
    SendSimEvent(EventId::HealthDecreased,
                 HealthModifierEventInfo(&GetEntity(), HealthModifierType::NetworkDamage));
  } else {
    SendSimEvent(EventId::HealthIncreased,
                 HealthModifierEventInfo(&GetEntity(), HealthModifierType::NetworkHeal));
  }
}

}  // namespace Vantor
