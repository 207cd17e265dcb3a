#include "entities/entity.h"

#include "platform/format.h"

namespace Pellix {

int ComponentPools::GetInitialCapacity(std::type_index type) const {
  const auto capacity = initial_capacities_.find(type);
  return capacity == initial_capacities_.end() ? default_initial_capacity_ : capacity->second;
}

void Entity::RefuseSecond(const Type& type) const {
  throw Exception(
      Format("Cannot multi attach {0} to entity {1}", type.GetShortName(), std::to_string(id_)));
}

void Entity::AttachComponent(ComponentBase& component) {
  components_[component.type_id_] = &component;
  component.attached_entity_ = this;
  component.OnAttached(*this);
}

void Entity::DetachComponent(ComponentBase& component) {
  // A component may lead to the end of its entity while it is being detached itself.
  if (component.is_detaching_) return;
  component.is_detaching_ = true;
  component.OnDetached(*this);
  component.is_detaching_ = false;
  component.attached_entity_ = nullptr;
  components_[component.type_id_] = nullptr;
  component.GetPool()->ReturnToPool(&component);
}

void Entity::DetachAll() {
  for (ComponentBase* component : components_) {
    if (component) DetachComponent(*component);
  }
}

std::string Entity::ToText() const { return "Entity " + std::to_string(id_); }

}  // namespace Pellix
