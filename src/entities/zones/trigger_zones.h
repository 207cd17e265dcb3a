#pragma once

#include <optional>
#include <span>
#include <vector>

#include "core/utils/polygon.h"
#include "entities/component_base.h"
#include "entities/system.h"
#include "entities/zones/map_places.h"

namespace Vantor {

/// An area of the ground that tells when a character comes and goes, at whatever height.
class TriggerZone final : public MapPlace {
 public:
  /// Less than three corners enclose nobody, which is an error in the log.
  TriggerZone(std::string_view uid, std::span<const Vector3> corners,
              std::string_view script_id = "");

  /// One that is disabled encloses nobody.
  bool Encloses(const Vector3& position) const;
  bool IsEnabled() const { return is_enabled_; }
  void SetEnabled(bool is_enabled) { is_enabled_ = is_enabled; }
  /// The mean of the corners, on the ground.
  Vector3 GetCenter() const;

  void AddState(StateHash& hash) const;

 private:
  std::optional<Polygon> outline_;
  bool is_enabled_ = true;
};

using TriggerZoneManager = MapPlaces<TriggerZone>;

/// What `TriggerZoneEntered` and `TriggerZoneExited` carry.
struct TriggerEventData final : public Object {
  TriggerEventData(std::string_view uid, Pellix::Entity* entity) : Uid(uid), Entity(entity) {}

  std::string_view Uid;  // The zone's.
  Pellix::Entity* Entity;
};

/// The zones in which a character is. It must be gone before the map's zones are.
class TriggerZoneComponent final : public CustomComponent<TriggerZoneComponent> {
 public:
  /// Tells of every zone that the character has come into or left since the last call. `zones` is
  /// null while it counts as outside of all.
  void Update(const TriggerZoneManager* zones, const Vector3& position);

 private:
  void AddState(StateHash& hash) const override;
  struct Entry {
    const TriggerZone* Zone;
    bool IsInside;
    /// What observers have heard last.
    bool IsReportedInside;
  };

  void OnDetached(Entity&) override { entries_.clear(); }
  void NoteInside(const TriggerZone& zone);
  void ReportChanges();

  std::vector<Entry> entries_;
};

/// Compares characters with the zones of the map. Those without a trigger zone component have no
/// part in it.
class TriggerZoneSimSystem final : public SimSystem {
 public:
  TriggerZoneSimSystem() : SimSystem(SystemId::TriggerZoneSim) {}

 private:
  /// Who appears in a zone enters it at once.
  void OnEntityAdded(Entity& entity) override { Update(entity); }
  void OnSystemSimTime(uint32_t, Entity& entity) override { Update(entity); }
  static void Update(Entity& entity);
};

}  // namespace Vantor
