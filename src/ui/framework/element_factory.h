#pragma once

#include <memory>

#include "ui/framework/element.h"
#include "ui/framework/template_description.h"

namespace Pellix::inline UI::inline Elements {

/// Makes the elements of templates. Must outlive all elements that have an object.
class IElementFactory {
 public:
  virtual ~IElementFactory() = default;

  /// Throws if the object lacks the component that `type` needs.
  virtual std::unique_ptr<IElement> CreateElement(const Ref<SceneObject>& object,
                                                  ElementType type) = 0;
  /// Returns the element that is linked to the object, see `ElementLink`. If there is none, creates
  /// a button, a list or a plain element, which is destroyed with the object.
  virtual IElement& CreateElementSlowly(const Ref<SceneObject>& object) = 0;
};

}  // namespace Pellix::inline UI::inline Elements
