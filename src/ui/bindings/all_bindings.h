#pragma once

#include <span>
#include <string_view>

#include "ui/framework/template_description.h"

namespace Vantor {

std::span<const Pellix::TemplateDescription* const> GetAllBindings();
/// Null if no template bears the name.
const Pellix::TemplateDescription* FindBinding(std::string_view asset_name);

}  // namespace Vantor
