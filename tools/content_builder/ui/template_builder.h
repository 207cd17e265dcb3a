#pragma once

#include "platform/system/bytes.h"
#include "ui/framework/template_description.h"
#include "ui/layout_book.h"
#include "ui/theme.h"

namespace Vantor {

/// The bundle of a template: its layout, with all that its binding needs. A template without a
/// layout consists of stand-ins, and shows nothing.
Pellix::Bytes BuildTemplate(const Pellix::TemplateDescription& binding, const LayoutBook& book,
                            const Theme& theme);

}  // namespace Vantor
