/*
 * Keeps the entities that a system works on, in the order in which they were added. `members_`
 * holds that order, while `instances_` holds each member's instance id at the place of its entity
 * id, for direct lookup. Both must change together.
 */
#include "entities/system.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "entities/state_hash.h"
#include "platform/scenes/type.h"

namespace Pellix {

void SystemBase::AddEntity(Entity& entity) {
  if (entity.GetId() < 0) {
    throw Exception("Must assign unique entity id before adding to system");
  }
  if (ContainsEntity(entity)) {
    throw Exception(Format("Cannot add duplicate entity {0} to system {1}",
                           std::to_string(entity.GetId()), Type::Of(*this).GetShortName()));
  }
  const auto place = static_cast<size_t>(entity.GetId());
  if (place >= instances_.size()) instances_.resize(place + 1);
  if (!instances_[place].IsEmpty()) RemoveEntity(entity);  // Left from the entity's last use.
  instances_[place] = entity.GetInstanceId();
  members_.push_back({&entity, entity.GetInstanceId()});
  OnEntityAdded(entity);
}

bool SystemBase::RemoveEntity(Entity& entity) {
  const auto id = static_cast<size_t>(entity.GetId());
  if (id >= instances_.size() || instances_[id].IsEmpty()) return false;
  // A non-empty entry in `instances_` implies a member for this entity, and the erase relies on
  // that. The entry may stem from an earlier use of the entity, so instance ids aren't compared.
  const auto member = std::find_if(members_.begin(), members_.end(), [&](const Member& candidate) {
    return candidate.Entity == &entity;
  });
  const auto place = static_cast<int>(member - members_.begin());
  members_.erase(member);
  instances_[id] = {};
  // Erasing moves later members down by one, so `passes_` is told the place that became free.
  passes_.OnRemove(place);
  OnEntityRemoved(entity);
  return true;
}

bool SystemBase::ContainsEntity(const Entity& entity) const {
  const auto place = static_cast<size_t>(entity.GetId());
  return place < instances_.size() && instances_[place] == entity.GetInstanceId();
}

void SystemBase::DropStale(Entity& entity) {
  Debug::LogErrorFormat("Entity {0} must be removed from {1} before returned to pool",
                        std::to_string(entity.GetId()), Type::Of(*this).GetShortName());
  RemoveEntity(entity);
}

void SystemBase::AddState(StateHash& hash) const {
  hash.Add(members_.size());
  for (const Member& member : members_) {
    // A stale member still counts in the size but is hashed as null.
    hash.Add(EntityHandle(member.IsStale() ? nullptr : member.Entity));
  }
}

}  // namespace Pellix
