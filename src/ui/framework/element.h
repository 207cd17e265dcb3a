#pragma once

#include "platform/scenes/ref.h"

namespace Pellix::inline UI::inline Elements {

/// One thing on a screen that code or scripts can touch. It goes with its screen, so others hold it
/// by `Ref`.
class IElement : public EngineObject {};

}  // namespace Pellix::inline UI::inline Elements
