#include "combat/capabilities.h"

#include <array>

#include "entities/enable_disable_component.h"

namespace Vantor {
namespace {

template <class... Components>
constexpr std::array<size_t, sizeof...(Components)> GetFamilies(FamilyList<Components...>) {
  return {static_cast<size_t>(ComponentFamilies::Find<Components>())...};
}

IEnableDisableComponent* Find(const Entity& entity, Capability capability) {
  static constexpr auto kFamilies = GetFamilies(CapabilityComponents());
  ComponentBase* component = entity.GetComponents()[kFamilies.at(static_cast<size_t>(capability))];
  return dynamic_cast<IEnableDisableComponent*>(component);
}

}  // namespace

bool Capabilities::Has(const Entity& entity, Capability capability) {
  return Find(entity, capability) != nullptr;
}

void Capabilities::SetDisabled(Entity& entity, Capability capability, bool is_disabled) {
  IEnableDisableComponent* component = Find(entity, capability);
  if (component) is_disabled ? component->HookToDisable() : component->UnhookToEnable();
}

}  // namespace Vantor
