#pragma once

#include <vector>

#include "entities/component_base.h"
#include "entities/state_hash.h"
#include "platform/math/vector.h"

namespace Vantor {

/// The points of an entity that others can see, as offsets from its position.
class VisibleComponent final : public CustomComponent<VisibleComponent> {
 public:
  void AddPoint(const Vector3& offset) { points_.push_back(offset); }
  const std::vector<Vector3>& GetPoints() const { return points_; }

 private:
  void AddState(StateHash& hash) const override { hash.Add(points_); }
  void OnDetached(Entity&) override { points_.clear(); }

  std::vector<Vector3> points_;
};

}  // namespace Vantor
