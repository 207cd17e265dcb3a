#pragma once

#include "entities/entity.h"

namespace Vantor {

class NodePoint;

class MovementNodeSimLoader {
 public:
  /// Makes the entity represent a point of the current simulation's map, with its position and
  /// facing. Nobody can walk until every point has an entity.
  static void SetUpMovementNode(Entity& entity, NodePoint& point);
  static void TearDownMovementNode(Entity& entity);
};

}  // namespace Vantor
