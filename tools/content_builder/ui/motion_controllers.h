#pragma once

#include "platform/bundles/bundle_writer.h"
#include "ui/layout.h"
#include "ui/theme.h"

namespace Vantor {

/// Gives each object that has motions an animator, and the bundle their controllers and clips.
void AddAnimators(Layout& layout, const Theme& theme, Pellix::BundleWriter& bundle);

}  // namespace Vantor
