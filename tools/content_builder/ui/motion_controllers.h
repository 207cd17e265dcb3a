#pragma once

#include "platform/bundles/bundle_writer.h"
#include "ui/layout.h"
#include "ui/theme.h"

namespace Vantor {

/// Adds an animator to each object with motions, and their controllers and clips to the bundle.
void AddAnimators(Layout& layout, const Theme& theme, Pellix::BundleWriter& bundle);

}  // namespace Vantor
