#include "combat/perception/vision.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/characters/visible_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "match/battle_context.h"

namespace Vantor {

void VisionComponent::UpdateVisibleEntities(uint32_t dt, const Vector3& position) {
  time_since_last_update_ += dt;
  if (time_since_last_update_ < VISION_UPDATE_DELAY) return;
  time_since_last_update_ -= VISION_UPDATE_DELAY;

  visible_.clear();
  if (range_ <= 0) return;
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  if (!battle) {
    Debug::LogWarning("[UpdateVisibleEntities] Battle context is null!");
    return;
  }
  for (const auto* characters :
       {&battle->GetPlayerCharacters(), &battle->GetNonPlayerCharacters()}) {
    for (const EntityHandle& target : *characters) {
      if (target && IsEnemyInSight(*target.Get(), position)) visible_.push_back(target);
    }
  }
}

bool VisionComponent::IsEnemyInSight(const Entity& target, const Vector3& position) const {
  const auto* location = target.Get<LocationSimComponent>();
  if (&target == GetAttachedEntity() || !location) return false;
  const Vector3 way = location->GetPosition() - position;
  if (Dot(way, way) > GetVisionRangeSqr()) return false;
  const auto* visible = target.Get<VisibleComponent>();
  return visible && GroupComponent::IsEnemy(*GetAttachedEntity(), target) &&
         std::ranges::any_of(visible->GetPoints(), [&](const Vector3& offset) {
           return CanSee(position, location->GetPosition() + offset);
         });
}

bool VisionComponent::CanSee(const Entity* target) const {
  return target && std::ranges::count(visible_, target, &EntityHandle::Get) > 0;
}

bool VisionComponent::CanSee(const Vector3& start, const Vector3& point) const {
  const auto* look = GetAttachedEntity()->Get<LookSimComponent>();
  const Vector3 eye = look ? start + look->GetEyeOffset() : start;
  const float distance = Length(point - eye);
  if (distance <= 0) return true;
  const uint32_t mask =
      CameraLayer::ToMask(CameraLayer::GetSimLayer(), CameraLayer::STATICENVIRONMENT);
  return !GameService::Get().IntersectionManager->Raycast(
      eye, (point - eye) / distance, distance, mask,
      [](const Entity& entity) { return !entity.Has<CharacterComponent>(); });
}

void VisionComponent::AddState(StateHash& hash) const {
  hash.Add(range_, time_since_last_update_, visible_);
}

void VisionComponent::OnDetached(Entity&) {
  range_ = 0;
  time_since_last_update_ = 0;
  visible_.clear();
}

void VisionSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  auto* vision = entity.Get<VisionComponent>();
  const auto* location = entity.Get<LocationSimComponent>();
  if (vision && location) vision->UpdateVisibleEntities(dt, location->GetPosition());
}

}  // namespace Vantor
