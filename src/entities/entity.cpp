#include "entities/entity.h"

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/text/format.h"

namespace Pellix {

void Entity::EnterCurrentSim() { sim_ = &Service::GetSim(); }

void Entity::Attach(ComponentBase& component) {
  const char* refusal =
      components_[component.type_id_] ? "Cannot attach more than one {0} to entity {1}"
      : component.IsAttached()        ? "Cannot attach a component {0} to more than one entity {1}"
                                      : nullptr;
  if (refusal) {
    throw Exception(Format(refusal, Type::Of(component).GetShortName(), std::to_string(id_)));
  }
  AttachComponent(component);
}

bool Entity::Detach(ComponentBase& component) {
  if (component.attached_entity_ != this) return false;
  DetachComponent(component);
  return true;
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
  // `OnDetached` may run code that tries to detach the same component again.
  if (component.is_detaching_) return;
  component.is_detaching_ = true;
  const bool is_clean = Debug::Guard([&] { component.OnDetached(*this); });
  component.is_detaching_ = false;
  component.attached_entity_ = nullptr;
  components_[component.type_id_] = nullptr;
  // A component that has thrown may still have old state, which the next entity must not get.
  if (IPool* pool = component.GetPool(); pool && is_clean) pool->ReturnToPool(&component);
}

void Entity::DetachAll() {
  // Repeated for components that are attached meanwhile, since the entity will be reused.
  for (bool has_found = true; std::exchange(has_found, false);) {
    for (ComponentBase* component : components_) {
      if (!component || component->is_detaching_) continue;
      DetachComponent(*component);
      has_found = true;
    }
  }
}

std::string Entity::ToText() const { return "Entity " + std::to_string(id_); }

}  // namespace Pellix
