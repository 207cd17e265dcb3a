#pragma once

#include "entities/entity.h"

namespace Pellix {

/// Detaches the entity's components of these families, in this order, unless the entity is
/// destroyed meanwhile. The classes need only be declared.
template <class... Families>
void DetachFamilies(const EntityHandle& entity) {
  for (const int family : {Vantor::ComponentFamilies::Find<Families>()...}) {
    ComponentBase* component = entity ? entity.Get()->GetComponents()[family] : nullptr;
    if (component) entity.Get()->Detach(*component);
  }
}

}  // namespace Pellix
