#pragma once

#include <memory>

#include "platform/scenes/component.h"
#include "ui/framework/element.h"

namespace Pellix::inline UI::inline Elements {

/// Links an object to its element, so that no second one is created for it.
class ElementLink final : public CopyableComponent<ElementLink> {
 public:
  ElementLink() = default;
  /// The copy of an object has no element yet.
  ElementLink(const ElementLink& other) : CopyableComponent(other) {}
  ~ElementLink() override { OnDestroyed(); }

  /// Null if no element is linked to the object.
  static Ref<IElement> Find(const SceneObject& object);
  /// Links the element to its object without taking ownership.
  static void Link(IElement& element);
  /// Takes ownership of the element and destroys it with its object.
  static IElement& Adopt(std::unique_ptr<IElement> element);

 private:
  static ElementLink& GetOrAdd(const IElement& element);
  void OnDestroyed() override;

  Ref<IElement> element_;
  std::unique_ptr<IElement> owned_;
};

}  // namespace Pellix::inline UI::inline Elements
