#pragma once

#include "platform/system/bytes.h"
#include "ui/framework/template_description.h"
#include "ui/layout_book.h"
#include "ui/theme.h"

namespace Vantor {

/// Builds a template's bundle from its layout. Elements of the binding that the layout lacks become
/// invisible stand-ins.
Pellix::Bytes BuildTemplate(const Pellix::TemplateDescription& binding, const LayoutBook& book,
                            const Theme& theme);

}  // namespace Vantor
