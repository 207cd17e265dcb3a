#pragma once

#include <memory>

#include "ui/framework/element.h"
#include "ui/framework/template_description.h"

namespace Pellix::inline UI::inline Elements {

/// Makes the elements of templates, and must outlive the elements.
class IElementFactory {
 public:
  virtual ~IElementFactory() = default;

  /// Throws if the object lacks the component that `type` needs.
  virtual std::unique_ptr<IElement> CreateElement(const Ref<SceneObject>& object,
                                                  ElementType type) = 0;
  /// For an object that no binding lists: returns its element, or creates one that suits its
  /// components and is destroyed with the object.
  virtual IElement& CreateElementSlowly(const Ref<SceneObject>& object) = 0;
};

}  // namespace Pellix::inline UI::inline Elements
