#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "ui/framework/template_description.h"

namespace Vantor {

std::span<const Pellix::TemplateDescription* const> GetAllBindings();
/// Null if no template bears the name.
const Pellix::TemplateDescription* FindBinding(std::string_view asset_name);

}  // namespace Vantor

/// Defines the `DESCRIPTION` of a binding; to be said in the game's namespace. Whoever declares one
/// of his own says it himself.
#define VANTOR_DEFINE_BINDING(Class)                         \
  constinit const TemplateDescription Class::DESCRIPTION = { \
      ASSET_NAME, #Class, ROWS,                              \
      []() -> std::unique_ptr<GeneratedElements> { return std::make_unique<Class>(); }};
