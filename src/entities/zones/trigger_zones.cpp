/*
 * Tracks which trigger zones characters stand in and sends an event when that changes. The system
 * hands a character's ground position to its component, which marks the enclosing zones and then
 * compares the marks with what was last reported. An entry is added when a zone first encloses the
 * character and removed just before its exit is sent.
 */
#include "entities/zones/trigger_zones.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"

namespace Vantor {

TriggerZone::TriggerZone(std::string_view uid, std::span<const Vector3> corners,
                         std::string_view script_id)
    : MapPlace(uid) {
  if (corners.size() < 3) {
    Debug::LogErrorFormat("Trigger zone {0} has {1} corners", uid, corners.size());
  } else {
    outline_.emplace(corners);
  }
  // Comes last because the script starts at once, when the outline should already be set.
  RunScript(script_id);
}

bool TriggerZone::Encloses(const Vector3& position) const {
  return is_enabled_ && outline_ && outline_->IsPointInside(position);
}

Vector3 TriggerZone::GetCenter() const {
  const Vector2 center = outline_ ? outline_->GetCenter() : Vector2();
  return {center.X, 0, center.Y};
}

void TriggerZoneComponent::Update(const TriggerZoneManager* zones, const Vector3& position) {
  // Zones that are not marked again below count as left. Without zones this applies to all
  // entries.
  for (Entry& entry : entries_) entry.IsInside = false;
  if (zones) {
    for (const TriggerZone& zone : zones->GetAll()) {
      if (zone.Encloses(position)) NoteInside(zone);
    }
  }
  ReportChanges();
}

void TriggerZoneComponent::NoteInside(const TriggerZone& zone) {
  const auto entry = std::ranges::find(entries_, &zone, &Entry::Zone);
  if (entry == entries_.end()) {
    // Not yet reported, so ReportChanges will send the entry event.
    entries_.push_back({&zone, true, false});
  } else {
    entry->IsInside = true;
  }
}

void TriggerZoneComponent::ReportChanges() {
  const auto is_news = [](const Entry& entry) { return entry.IsInside != entry.IsReportedInside; };
  while (true) {
    // Observers may do anything, even reuse this component for another character. So the list is
    // updated before each event, and searched again after it.
    const auto news = std::find_if(entries_.rbegin(), entries_.rend(), is_news);
    if (news == entries_.rend()) return;
    // A copy, since observers may change the list and so invalidate the iterator.
    const Entry entry = *news;
    if (entry.IsInside) {
      news->IsReportedInside = true;
    } else {
      // The base of a reverse iterator points one element further on, hence the step back.
      entries_.erase(std::prev(news.base()));
    }
    SendSimEvent(entry.IsInside ? EventId::TriggerZoneEntered : EventId::TriggerZoneExited,
                 TriggerEventData(entry.Zone->GetUid(), GetAttachedEntity()));
  }
}

void TriggerZoneSimSystem::Update(Entity& entity) {
  auto* component = entity.Get<TriggerZoneComponent>();
  const auto* location = entity.Get<LocationSimComponent>();
  if (!component || !location) return;
  SimMap* map = GameService::GetSim().Map.Get();
  // A character that leaps at its target is not on the ground.
  const bool counts = map && !EntityTagUtils::HasTag(entity, EntityTagUtils::MELEE_IN_ATTACK_TAG);
  // Null makes the character leave all its zones, with the usual exit events.
  component->Update(counts ? &map->GetTriggerZoneManager() : nullptr,
                    location->GetGroundPosition());
}

void TriggerZone::AddState(StateHash& hash) const {
  MapPlace::AddState(hash);
  hash.Add(is_enabled_);
}

void TriggerZoneComponent::AddState(StateHash& hash) const {
  hash.Add(entries_.size());
  for (const Entry& entry : entries_) hash.Add(entry.Zone->GetUid());
}

}  // namespace Vantor
