#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "entities/component_base.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// The named points of an entity's model: the objects in it whose names begin with "locator_".
class ModelLocatorComponent final : public CustomComponent<ModelLocatorComponent> {
 public:
  static constexpr std::string_view LOCATOR_PREFIX = "locator_";

  /// To be called with each new model; null for none.
  void UpdateLocators(const Ref<SceneObject>& model);
  /// `name`: without `LOCATOR_PREFIX`. Null if the model has no such point.
  Ref<SceneObject> Get(std::string_view name) const;

 private:
  void OnDetached(Entity&) override { locators_.clear(); }
  void AddBelow(const Ref<SceneObject>& object);

  std::vector<Ref<SceneObject>> locators_;
};

}  // namespace Vantor
