#pragma once

#include "entities/component_base.h"

namespace Vantor {

class NodePoint;

/// Makes an entity represent a point of the map, so that scripts and peers can refer to it.
class NodePointComponent final : public CustomComponent<NodePointComponent> {
 public:
  NodePoint* GetNodePointInfo() const { return point_; }
  void Initialize(NodePoint& point) { point_ = &point; }

 private:
  void OnDetached(Entity&) override { point_ = nullptr; }

  NodePoint* point_ = nullptr;
};

}  // namespace Vantor
