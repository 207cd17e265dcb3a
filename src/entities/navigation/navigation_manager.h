#pragma once

#include <optional>
#include <vector>

#include "entities/navigation/nav_path.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// Answers where one can stand and walk on the mesh of the `SharedMap`, seen from above. So far no
/// map has a mesh: characters walk on node networks.
class NavigationManager {
 public:
  /// How far from a wall a move ends that slides along it.
  static constexpr float WALL_SLIDE_OFFSET_MAGNITUDE = 0.05F;
  /// A move slides along a wall if at least 0.33 of its length is parallel to the wall.
  static constexpr float WALL_SLIDE_RESOLUTION_THRESHOLD_SQR = 0.10890001F;

  /// One region for each triangle of the mesh, by index. Until this is called there is no floor.
  void Set(std::vector<NavRegion> regions);
  void Clear() { regions_.clear(); }

  /// Null off the mesh.
  const NavRegion* RegionAt(const Vector3& position) const;
  bool IsValidLocation(const Vector3& position, const NavCriteria& criteria) const;
  /// The position's own height if it is off the mesh.
  float GetHeightAt(const Vector3& position) const;

  /// The last region that a straight move reaches; null if it cannot begin.
  const NavRegion* RaycastRegion(const Vector3& start, const Vector3& end,
                                 const NavCriteria& criteria);
  /// Where a straight move ends when walls stop it or turn it aside. A move that doesn't begin on
  /// the floor is not adjusted.
  Vector3 AdjustMove(const Vector3& start, Vector3 end, const NavCriteria& criteria);
  /// The waypoints, the end first and the next point last. Empty if there is no path.
  std::optional<std::vector<Vector3>> GetPath(const Vector3& start, const Vector3& end,
                                              const NavCriteria& criteria);

 private:
  static constexpr size_t MAX_RAYCAST_HITS = 1024;

  /// Null for no collider, and for a triangle without a region.
  const Triangle* GetTriangle(const Ref<Collider>& collider) const;
  const Triangle* FindTriangle(const Vector3& position) const;
  const Triangle* RaycastTriangle(const Vector3& start, const Vector3& end,
                                  const NavCriteria& criteria);
  const NavRegion* GetRegion(const Triangle* triangle) const {
    return triangle ? &regions_[static_cast<size_t>(triangle->Index)] : nullptr;
  }

  std::vector<NavRegion> regions_;
  std::vector<RayHit> raycast_hits_;
  SolverAStar<NavSearchState> solver_;
};

}  // namespace Vantor
