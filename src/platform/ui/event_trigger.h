#pragma once

#include "platform/scenes/component.h"
#include "platform/ui/callback_list.h"
#include "platform/ui/event_system.h"

namespace Pellix::inline Platform {

/// Tells when its object, or something below that does not listen itself, is pressed and released.
class EventTrigger final : public CopyableComponent<EventTrigger> {
 public:
  Event<PointerData> OnPointerDown;
  Event<PointerData> OnPointerUp;
};

}  // namespace Pellix::inline Platform
