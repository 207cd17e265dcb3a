#pragma once

#include <memory>

#include "ui/framework/element.h"
#include "ui/framework/template_description.h"

namespace Pellix::inline UI::inline Elements {

/// Makes the elements of templates. It must outlive them.
class IElementFactory {
 public:
  virtual ~IElementFactory() = default;

  /// Throws if the object lacks the component that its type needs.
  virtual std::unique_ptr<IElement> CreateElement(const Ref<SceneObject>& object,
                                                  ElementType type) = 0;
  /// For an object that no binding lists: the element that it already has, or else a new one of the
  /// kind that its components suggest, which belongs to the object.
  virtual IElement& CreateElementSlowly(const Ref<SceneObject>& object) = 0;
};

}  // namespace Pellix::inline UI::inline Elements
