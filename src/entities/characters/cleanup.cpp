/*
 * Counts down after a character is flagged for removal, then announces that it is ready to be
 * destroyed. Events set the flag, and simulation time drives the countdown.
 */
#include "entities/characters/cleanup.h"

#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/state_hash.h"
#include "network/network_utils.h"

namespace Vantor {

void CleanupComponent::Update(uint32_t dt) {
  // A finished countdown stops here, so the event is sent once: with 50 left and steps of 30, the
  // second step sends it.
  if (!is_flagged_ || time_left_ <= 0) return;
  time_left_ -= dt;
  // Other simulations count down too, but send nothing.
  if (time_left_ > 0 || !NetworkUtils::IsAuthoritativeSim()) return;
  Service::GetSim().GetEventManager().SendEvent(EventId::CharacterReadiedForAuthoritativeDestroy,
                                                GetAttachedEntity());
}

void CleanupSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (auto* cleanup = entity.Get<CleanupComponent>()) cleanup->Update(dt);
}

EatResponse CleanupSystem::OnEvent(int id, Object* cookie) {
  auto* entity = dynamic_cast<Entity*>(cookie);
  if (!entity) return EatResponse::NotEaten;
  if (auto* cleanup = entity->Get<CleanupComponent>()) cleanup->Flag();
  auto* character = entity->Get<CharacterComponent>();
  if (character && id == static_cast<int>(EventId::CharacterDespawnTriggered)) character->Despawn();
  return EatResponse::NotEaten;
}

void CleanupComponent::AddState(StateHash& hash) const { hash.Add(time_left_, is_flagged_); }

}  // namespace Vantor
