#pragma once

#include "entities/entity.h"

namespace Pellix {

/// Tells whether a component is still attached to the same entity as when this was created. Check
/// this after sending an event or starting a timeline: scripts may have destroyed the entity, and
/// another entity may already use the component.
template <class T>
class Presence {
 public:
  explicit Presence(const T& component)
      : component_(&component), entity_(component.GetAttachedEntity()) {}

  explicit operator bool() const { return entity_.Find<T>() == component_; }

 private:
  const T* component_;
  EntityHandle entity_;
};

}  // namespace Pellix
