#pragma once

#include <vector>

#include "entities/zones/map_places.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// A spot with a facing, such as one where characters enter the battle.
class ActionPoint final : public MapPlace {
 public:
  /// `angles`: Euler angles of the facing, in degrees.
  ActionPoint(std::string_view uid, const Vector3& position, const Vector3& angles,
              std::string_view script_id = "");

  // Scripts may move the point. Zero and unrotated without a `LocationSimComponent`.
  Vector3 GetPosition() const;
  Quaternion GetRotation() const;
};

class ActionPointManager final : public MapPlaces<ActionPoint> {
 public:
  // Start positions of a team, such as "team_a". Null if the team has no such position; logs an
  // error if no team has any.

  ActionPoint* GetFirstStartPosition(std::string_view team) { return GetStartPositionAt(team, 0); }
  ActionPoint* GetStartPositionAt(std::string_view team, int index);
  /// Uses the simulation's random generator: the same seed gives the same position.
  ActionPoint* GetRandomStartPosition(std::string_view team);

 private:
  std::vector<ActionPoint*> FindStartPositions(std::string_view team);
};

}  // namespace Vantor
