#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/utils/polygon.h"
#include "entities/component_base.h"
#include "entities/system.h"
#include "entities/zones/map_places.h"

namespace Vantor {

/// An area of the ground that sends an event when a character enters or leaves it, at any height.
class TriggerZone final : public MapPlace {
 public:
  /// With fewer than three corners the zone is empty, which is logged as an error.
  TriggerZone(std::string_view uid, std::span<const Vector3> corners,
              std::string_view script_id = "");

  /// False for a disabled zone.
  bool Encloses(const Vector3& position) const;
  bool IsEnabled() const { return is_enabled_; }
  void SetEnabled(bool is_enabled) { is_enabled_ = is_enabled; }
  /// The mean of the corners, at height 0.
  Vector3 GetCenter() const;

  void AddState(StateHash& hash) const;

 private:
  std::optional<Polygon> outline_;
  bool is_enabled_ = true;
};

using TriggerZoneManager = MapPlaces<TriggerZone>;

/// The payload of the events `TriggerZoneEntered` and `TriggerZoneExited`.
struct TriggerEventData final : public Object {
  TriggerEventData(std::string_view uid, Pellix::Entity* entity) : Uid(uid), Entity(entity) {}

  std::string_view Uid;  // Names the zone.
  Pellix::Entity* Entity;
};

/// The zones that a character is in. Must be destroyed before the map's zones.
class TriggerZoneComponent final : public CustomComponent<TriggerZoneComponent> {
 public:
  /// Sends an event for every zone that the character has entered or left since the last call.
  /// `zones` is null while the character counts as outside of all zones.
  void Update(const TriggerZoneManager* zones, const Vector3& position);

 private:
  void AddState(StateHash& hash) const override;
  struct Entry {
    const TriggerZone* Zone;
    bool IsInside;
    /// The state that was last sent to observers.
    bool IsReportedInside;
  };

  void OnDetached(Entity&) override { entries_.clear(); }
  void NoteInside(const TriggerZone& zone);
  void ReportChanges();

  std::vector<Entry> entries_;
};

/// Updates which zones characters are in. Ignores entities without a `TriggerZoneComponent`.
class TriggerZoneSimSystem final : public SimSystem {
 public:
  TriggerZoneSimSystem() : SimSystem(SystemId::TriggerZoneSim) {}

 private:
  /// A character that spawns in a zone enters it at once.
  void OnEntityAdded(Entity& entity) override { Update(entity); }
  void OnSystemSimTime(uint32_t, Entity& entity) override { Update(entity); }
  static void Update(Entity& entity);
};

}  // namespace Vantor
