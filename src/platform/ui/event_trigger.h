#pragma once

#include "platform/scenes/component.h"
#include "platform/ui/callback_list.h"
#include "platform/ui/event_system.h"

namespace Pellix::inline Platform {

/// Sends events for touches of its object, and of objects below it that don't handle touches.
class EventTrigger final : public CopyableComponent<EventTrigger> {
 public:
  Event<PointerData> OnPointerDown;
  Event<PointerData> OnPointerUp;
};

}  // namespace Pellix::inline Platform
