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

  // Scripts may move the point. Zero and unrotated if they have detached its location.
  Vector3 GetPosition() const;
  Quaternion GetRotation() const;
};

class ActionPointManager final : public MapPlaces<ActionPoint> {
 public:
  // The start positions of a team, such as "team_a"; null if there is no such point, with an error
  // in the log if no team has any.

  ActionPoint* GetFirstStartPosition(std::string_view team) { return GetStartPositionAt(team, 0); }
  ActionPoint* GetStartPositionAt(std::string_view team, int index);
  /// Uses the simulation's random generator, so that both peers agree.
  ActionPoint* GetRandomStartPosition(std::string_view team);

 private:
  std::vector<ActionPoint*> FindStartPositions(std::string_view team);
};

}  // namespace Vantor
