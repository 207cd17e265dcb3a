#pragma once

#include <span>

#include "entities/navigation/navigation_mesh.h"

namespace Vantor {

/// Restrictions for a walker. By default there are none.
struct NavCriteria {
  bool RestrictToAI = false;
  bool RestrictToPlayer = false;
  bool RestrictUsingObstacles = false;
};

/// Which walkers may use one triangle.
struct NavRegion {
  bool IsTraversable(const NavCriteria& criteria) const {
    return (HasAILayer || !criteria.RestrictToAI) &&
           (HasPlayerLayer || !criteria.RestrictToPlayer) &&
           !(HasObstacleLayer && criteria.RestrictUsingObstacles);
  }

  bool HasAILayer = true;
  bool HasPlayerLayer = true;
  bool HasObstacleLayer = false;
  /// The triangle's index.
  int Index = 0;
};

/// The floor with the restrictions of one walker.
struct NavTerrain {
  /// False for null.
  bool IsTraversable(const Triangle* triangle) const {
    return triangle && Regions[static_cast<size_t>(triangle->Index)].IsTraversable(Criteria);
  }

  std::span<const NavRegion> Regions;
  NavCriteria Criteria;
};

}  // namespace Vantor
