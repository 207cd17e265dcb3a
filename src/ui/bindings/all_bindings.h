#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "ui/framework/template_description.h"

namespace Vantor {

std::span<const Pellix::TemplateDescription* const> GetAllBindings();
/// Null for an unknown template.
const Pellix::TemplateDescription* FindBinding(std::string_view asset_name);

}  // namespace Vantor

/// Defines the `DESCRIPTION` of a binding. Use it in the namespace `Vantor`, but not for the
/// bindings in this folder, whose descriptions `all_bindings.cpp` defines.
#define VANTOR_DEFINE_BINDING(Class)                         \
  constinit const TemplateDescription Class::DESCRIPTION = { \
      ASSET_NAME, #Class, ROWS,                              \
      []() -> std::unique_ptr<GeneratedElements> { return std::make_unique<Class>(); }};
