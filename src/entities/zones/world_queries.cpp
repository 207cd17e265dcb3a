/*
 * Answers spatial queries: which entities are in a volume, what a ray hits and where the ground
 * is. Volume queries reserve the manager through a Loan, collect handles and only then run the
 * callback. Ray queries share one buffer of hits, so a result must be used or copied before the
 * next ray; the ground check is such a query too.
 */
#include "entities/zones/world_queries.h"

#include "camera_input/camera_layer.h"
#include "core/logging/debug.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "game/event_observers.h"
#include "game/game_service.h"

namespace Vantor {

VolumesManager::Loan::Loan(VolumesManager& manager, ICollisionVolume& volume) : manager_(manager) {
  if (manager.is_acquired_) throw Exception("Cannot double-acquire colliding entities");
  SendSimEvent(EventId::CollidingEntitiesAcquired, volume);
  // Set only after the event: if an observer throws, the destructor does not run, and a flag set
  // earlier would block all later queries.
  manager.is_acquired_ = true;
}

void VolumesManager::FindCollidingEntities(const ICollisionVolume& volume, uint32_t layer_mask) {
  colliding_entities_.clear();
  // A new number makes all marks in last_seen_ outdated without clearing them.
  query_++;
  const int count = volume.FindColliders(layer_mask, colliders_);
  for (const Ref<Collider>& collider : std::span(colliders_).first(static_cast<size_t>(count))) {
    const Ref<EntityRef> owner = collider->GetObject()->Get<EntityRef>();
    Entity* entity = owner ? owner->GetEntity() : nullptr;
    if (!entity || !NoteEntity(*entity)) continue;
    const auto* location = entity->Get<LocationSimComponent>();
    if (!location) continue;
    // Some volumes accept an entity as soon as they touch its collider; for the others its ground
    // position must be inside.
    if (volume.CountsColliders() || volume.IsInside(location->GetGroundPosition())) {
      colliding_entities_.emplace_back(entity);
    }
  }
}

bool VolumesManager::NoteEntity(const Entity& entity) {
  const auto id = static_cast<size_t>(entity.GetId());
  if (id >= last_seen_.size()) last_seen_.resize(id + 1);
  // In query 7 an entity's first collider replaces an older number and gives true; its second
  // finds 7 and gives false. New slots hold 0, which no query uses, as the count is raised before
  // each search.
  return std::exchange(last_seen_[id], query_) != query_;
}

std::span<const RayHit> IntersectionManager::GetAllRaycastResults(const Vector3& start,
                                                                  const Vector3& direction,
                                                                  float distance,
                                                                  uint32_t layer_mask) {
  while (true) {
    const int count = Shapes::CastAll(start, direction, distance, layer_mask, hits_);
    // A full buffer may have cut off hits, so even exactly 32 hits in 32 slots lead to a second
    // cast with 64.
    if (static_cast<size_t>(count) < hits_.size()) {
      return std::span(hits_).first(static_cast<size_t>(count));
    }
    Debug::LogWarningFormat("Raycast Results Hit Maximum Length, {0}", hits_.size());
    hits_.resize(hits_.size() * 2);
  }
}

Entity* IntersectionManager::GetEntity(const RayHit& hit) {
  return hit.Collider ? EntityRef::FindOwner(hit.Collider->GetObject()) : nullptr;
}

GroundCheckUtils::Ground GroundCheckUtils::FindGround(const Vector3& source, float max_distance,
                                                      bool return_deepest_point) {
  const Vector3 down = {0, -1, 0};
  const std::span<const RayHit> hits = GameService::Get().IntersectionManager->GetAllRaycastResults(
      source, down, max_distance, CameraLayer::ToMask(CameraLayer::STATICENVIRONMENT));
  if (!hits.empty()) return {true, hits.front().Point, hits.front().Distance};
  // From height 10 with a maximum of 50, the deepest point is at height -40 and the distance 50;
  // otherwise the source is returned with distance 0.
  const float depth = return_deepest_point ? max_distance : 0;
  return {false, source + down * depth, depth};
}

}  // namespace Vantor
