#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "platform/text/enum_table.h"

namespace Pellix::inline UI {

inline namespace Elements {
class GeneratedElements;
}

PELLIX_ENUM(ElementType, Element, Button, InputField, Label, ListBox, ProgressImage, Slider,
            SpriteImage, Template, TextureImage);

struct TemplateDescription;

struct ElementDescription {
  ElementType Type = ElementType::Element;
  /// Usually also the name of the element's object.
  std::string_view Name;
  /// No code uses the element, so a layout may omit it.
  bool IsSpare = false;
  /// The template that fills the element; null unless `Type` is `Template`.
  const TemplateDescription* Slot = nullptr;
};

/// The elements that a binding expects in its template. The content builder checks layouts with it.
struct TemplateDescription {
  std::string_view AssetName;
  std::string_view ClassName;
  /// The first is the root.
  std::span<const ElementDescription> Elements;
  /// Creates a binding that has no elements yet.
  std::unique_ptr<GeneratedElements> (*Create)() = nullptr;
};

}  // namespace Pellix::inline UI
