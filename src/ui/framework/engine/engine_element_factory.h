/*
 * Declares the factory that wraps scene objects, either as a given kind or as the kind it detects.
 */
#pragma once

#include "ui/framework/element_factory.h"

namespace Pellix::inline UI::inline Elements {

// `unique_ptr<IButton>` is only declared here, so the full type isn't needed.
class IButton;

/// Wraps scene objects in elements.
class EngineElementFactory : public IElementFactory {
 public:
  std::unique_ptr<IElement> CreateElement(const Ref<SceneObject>& object, ElementType type) final;
  IElement& CreateElementSlowly(const Ref<SceneObject>& object) final;

 private:
  // Override this to supply another class of button to both methods above.
  virtual std::unique_ptr<IButton> CreateButton(const Ref<SceneObject>& object);
};

}  // namespace Pellix::inline UI::inline Elements
