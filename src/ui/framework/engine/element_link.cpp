/*
 * Attaches an element to its scene object through a component, either as a plain link or with
 * ownership, so that later lookups find the same element.
 */
#include "ui/framework/engine/element_link.h"

#include "platform/scenes/scene_object.h"

namespace Pellix::inline UI::inline Elements {

Ref<IElement> ElementLink::Find(const SceneObject& object) {
  const Ref<ElementLink> link = object.Get<ElementLink>();
  return link ? link->element_ : nullptr;
}

void ElementLink::Link(IElement& element) { GetOrAdd(element).element_ = &element; }

IElement& ElementLink::Adopt(std::unique_ptr<IElement> element) {
  ElementLink& link = GetOrAdd(*element);
  // Must come before the move, which leaves `element` null.
  link.element_ = element.get();
  link.owned_ = std::move(element);
  return *link.owned_;
}

ElementLink& ElementLink::GetOrAdd(const IElement& element) {
  const Ref<SceneObject> object = element.GetSceneObject();
  const Ref<ElementLink> link = object->Get<ElementLink>();
  return link ? *link : *object->Add<ElementLink>();
}

void ElementLink::OnDestroyed() {
  // Runs from the destructor too. `CleanUp` turns `element_` null, so a second call does nothing.
  if (owned_ && element_) owned_->CleanUp();
}

}  // namespace Pellix::inline UI::inline Elements
