#pragma once

#include "entities/entity.h"

namespace Pellix {

/// Tells whether a component is still with the entity that it had when this was made. Ask it after
/// each event or timeline that a component starts: scripts may have taken the entity apart, and the
/// component may be somebody else's by now.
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
