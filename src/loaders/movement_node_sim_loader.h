#pragma once

#include "entities/entity.h"

namespace Vantor {

class NodePoint;

class MovementNodeSimLoader {
 public:
  /// Makes the entity stand for a point of the current simulation's map, at its place and with its
  /// facing. Nobody can walk until every point has one.
  static void SetUpMovementNode(Entity& entity, NodePoint& point);
  static void TearDownMovementNode(Entity& entity);
};

}  // namespace Vantor
