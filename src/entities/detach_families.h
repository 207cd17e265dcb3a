#pragma once

#include "entities/entity.h"

namespace Pellix {

/// Those that the entity has, in this order, for as long as it lasts. The classes need only be
/// declared.
template <class... Families>
void DetachFamilies(const EntityHandle& entity) {
  for (const int family : {Vantor::ComponentFamilies::Find<Families>()...}) {
    ComponentBase* component = entity ? entity.Get()->GetComponents()[family] : nullptr;
    if (component) entity.Get()->Detach(*component);
  }
}

}  // namespace Pellix
