/*
 * Places points on the map and picks those where players start. A point stores no position itself:
 * it attaches a location component to its entity, and the getters read the scene object behind it
 * each time. The manager selects start positions by uid alone and filters its places afresh for
 * each request, so an index refers to their order in `places_`.
 */
#include "entities/zones/action_points.h"

#include "content/configs/constants.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "entities/movement/location.h"

namespace Vantor {
namespace {

/// Whether players start at this point: it belongs to a team, and isn't reserved for AI characters.
bool IsPlayerStart(std::string_view uid) {
  return uid.starts_with(Constants::TEAM_PREFIX) && uid.find("npc") == std::string_view::npos;
}

Ref<SceneObject> GetSimObject(const Entity* entity) {
  const auto* location = entity ? entity->Get<LocationSimComponent>() : nullptr;
  return location ? location->GetSimObject() : nullptr;
}

}  // namespace

ActionPoint::ActionPoint(std::string_view uid, const Vector3& position, const Vector3& angles,
                         std::string_view script_id)
    : MapPlace(uid) {
  // The component comes first because position and angles are set through it; the script runs last
  // and so finds the point in place.
  auto& location = CreateEntity().Attach<LocationSimComponent>();
  location.MoveTo(position);
  location.GetSimObject()->SetEulerAngles(angles);
  RunScript(script_id);
}

Vector3 ActionPoint::GetPosition() const {
  const Ref<SceneObject> object = GetSimObject(GetEntity());
  return object ? object->GetPosition() : Vector3();
}

Quaternion ActionPoint::GetRotation() const {
  const Ref<SceneObject> object = GetSimObject(GetEntity());
  return object ? object->GetRotation() : Quaternion();
}

ActionPoint* ActionPointManager::GetStartPositionAt(std::string_view team, int index) {
  const std::vector<ActionPoint*> points = FindStartPositions(team);
  return index >= 0 && index < std::ssize(points) ? points[static_cast<size_t>(index)] : nullptr;
}

ActionPoint* ActionPointManager::GetRandomStartPosition(std::string_view team) {
  const std::vector<ActionPoint*> points = FindStartPositions(team);
  // Returns before drawing, so a team without points doesn't use up a number of the simulation's
  // random sequence.
  if (points.empty()) return nullptr;
  const int place = Service::GetSim().GetSimRand().Range(0, static_cast<int>(points.size()));
  return points[static_cast<size_t>(place)];
}

std::vector<ActionPoint*> ActionPointManager::FindStartPositions(std::string_view team) {
  std::vector<ActionPoint*> points;
  bool has_any = false;
  for (ActionPoint& point : places_) {
    if (!IsPlayerStart(point.GetUid())) continue;
    has_any = true;
    // The team is a prefix of the uid: "team_a" matches "team_a_1", and an empty team matches each
    // player start.
    if (point.GetUid().starts_with(team)) points.push_back(&point);
  }
  if (!has_any) Debug::LogError("No start positions registered.");
  return points;
}

}  // namespace Vantor
