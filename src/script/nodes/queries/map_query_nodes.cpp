// Nodes that find the map's action points (none without a map) and the entities in a volume.

#include "camera_input/camera_layer.h"
#include "combat/projectiles/reusable_volume.h"
#include "content/schema/sheet_id.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

const std::deque<ActionPoint>& GetActionPoints() {
  // Static because the function returns a reference, which has to stay valid after the call when
  // there is no map.
  static const std::deque<ActionPoint> kNone;
  SimMap* map = GameService::GetSim().Map.Get();
  return map ? map->GetActionPointManager().GetAll() : kNone;
}

using PointId = NameOf<MapSheetId::SpawnPoints>;

Entity* FindActionPoint(const PointId& id) {
  // Both calls of `GetActionPoints` refer to the same container, so the iterator may be compared
  // with the `end()` of the second.
  const auto found = std::ranges::find(GetActionPoints(), id.Get(), &ActionPoint::GetUid);
  // An empty id finds nothing, even if a point had an empty id itself. The iterator is
  // dereferenced only after the comparison with the end.
  return id.Get().empty() || found == GetActionPoints().end() ? nullptr : found->GetEntity();
}

/// Without an id, the location of the script's own entity.
const LocationSimComponent* FindPointLocation(const Script& script, const PointId& id) {
  // Only an empty id falls back to the script's entity. An id that isn't found gives a null entity
  // and so no location, rather than silently using the script's own.
  return ComponentOf<LocationSimComponent>(id.Get().empty() ? script.GetEntity()
                                                            : FindActionPoint(id));
}

Vector3 GetPointPosition(Script& script, const PointId& id) {
  const LocationSimComponent* location = FindPointLocation(script, id);
  return location ? location->GetPosition() : Vector3();
}

Vector3 GetPointAngles(Script& script, const PointId& id) {
  const LocationSimComponent* location = FindPointLocation(script, id);
  // The angles are read from the simulation object, which can be missing even when the location
  // exists; either case gives the default vector.
  return location && location->GetSimObject() ? location->GetSimObject()->GetRotation().ToEuler()
                                              : Vector3();
}

Entity* GetClosestActionPoint(const Vector3& position) {
  Entity* closest = nullptr;
  float least = 0;
  for (const ActionPoint& point : GetActionPoints()) {
    const auto* location = ComponentOf<LocationSimComponent>(point.GetEntity());
    if (!location) continue;
    const Vector3 way = location->GetPosition() - position;
    // The first point with a location is taken without a comparison, so the initial 0 in `least`
    // is never used as a distance. Later ones must be strictly closer: with squared distances 9, 4
    // and 4, the second point wins.
    if (closest && !(Dot(way, way) < least)) continue;
    closest = point.GetEntity();
    least = Dot(way, way);
  }
  return closest;
}

ListValue<Entity*> GetAllActionPoints(KeptEntities& kept) {
  ListValue<Entity*> list = kept.Take();
  // Adds the points in the container's order, including those without a location, which
  // `GetClosestActionPoint` skips.
  for (const ActionPoint& point : GetActionPoints()) list->push_back(point.GetEntity());
  return list;
}

ListValue<Entity*> GetAllEntitiesInVolume(KeptEntities& kept, Kept<ReusableVolume>& placed,
                                          const NameOf<SheetId::Volumes>& uid,
                                          const Vector3& position, const Vector3& rotation) {
  // Only the Y angle of the rotation is used; X and Z have no effect on the volume.
  ICollisionVolume* volume = placed.Value.Place(uid.Get(), position, rotation.Y);
  ListValue<Entity*> list = kept.Take();
  // The list is taken before this check so that a volume that couldn't be placed gives a list
  // without entities.
  if (!volume) return list;
  // Entities are reported one at a time through the callback, and the mask restricts the search to
  // the simulation's layer.
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      *volume, CameraLayer::ToMask(CameraLayer::GetSimLayer()),
      [&](Entity& entity) { list->push_back(&entity); });
  return list;
}

// Each name starts with its group, "ActionPoints." or "Entities.", because the prefix used for
// registration ends before it. The plain rotation node returns just the Y of what the 3D one
// gives.
const NodeFunction kMapQueries[] = {
    {"ActionPoints.ActionPointNode", {"ActionPoint Id"}, FindActionPoint, "Entity"},
    {"ActionPoints.ActionPointPositionNode", {"ActionPoint Id"}, GetPointPosition, "Position"},
    {"ActionPoints.ActionPointRotation3DNode", {"ActionPoint Id"}, GetPointAngles, "Rotation"},
    {"ActionPoints.ActionPointRotationNode",
     {"ActionPoint Id"},
     [](Script& script, const PointId& id) { return GetPointAngles(script, id).Y; },
     "Angle"},
    {"ActionPoints.ClosestActionPointNode", {"World Position"}, GetClosestActionPoint, "Entity"},
    {"Entities.GetAllActionPointsNode", {}, GetAllActionPoints, "Entities"},
    {"Entities.GetAllEntitiesInVolumeNode",
     {"Volume Uid", "Position", "Rotation"},
     GetAllEntitiesInVolume,
     "Entities"},
};

}  // namespace

void AddMapQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kMapQueries);
}

}  // namespace Vantor
