/*
 * Collects the locators once per model, depth first, so that `Get` searches only that list instead
 * of the whole tree.
 */
#include "entities/characters/model_locator_component.h"

namespace Vantor {

void ModelLocatorComponent::UpdateLocators(const Ref<SceneObject>& model) {
  locators_.clear();
  if (model) AddBelow(model);
}

void ModelLocatorComponent::AddBelow(const Ref<SceneObject>& object) {
  // The model itself is tested too.
  if (object->GetName().starts_with(LOCATOR_PREFIX)) locators_.push_back(object);
  for (int i = 0; i < object->GetChildCount(); i++) AddBelow(object->GetChild(i));
}

Ref<SceneObject> ModelLocatorComponent::Get(std::string_view name) const {
  Ref<SceneObject> found;
  // A locator destroyed since then reads as null and is skipped.
  for (const Ref<SceneObject>& locator : locators_) {
    // If several locators have this name, the last one is used.
    if (locator && locator->GetName().substr(LOCATOR_PREFIX.size()) == name) found = locator;
  }
  return found;
}

}  // namespace Vantor
