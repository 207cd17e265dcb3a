#include "teams/cleanup.h"

#include "entities/state_hash.h"
#include "network/replication/network_utils.h"
#include "teams/bench.h"

namespace Vantor {

void CleanupComponent::Update(uint32_t dt) {
  if (!is_flagged_ || time_left_ <= 0) return;
  time_left_ -= dt;
  if (time_left_ > 0 || !NetworkUtils::IsAuthoritativeSim()) return;
  SendEvent(EventId::CharacterReadiedForAuthoritativeDestroy);
}

void CleanupComponent::AddState(StateHash& hash) const { hash.Add(time_left_, is_flagged_); }

void CleanupSystem::OnSystemRegistered() {
  const auto flag = [](Entity& entity) {
    if (auto* cleanup = entity.Get<CleanupComponent>()) cleanup->Flag();
  };
  events_.OnSim(EventId::CharacterDeathTriggered, flag);
  events_.OnSim(EventId::CharacterDespawnTriggered, [flag](Entity& entity) {
    flag(entity);
    Bench::DespawnCharacter(entity);
  });
}

void CleanupSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (auto* cleanup = entity.Get<CleanupComponent>()) cleanup->Update(dt);
}

}  // namespace Vantor
