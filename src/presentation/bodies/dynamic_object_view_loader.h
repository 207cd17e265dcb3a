#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Gives the objects of the client's simulation their models. Afterwards it sends
/// `EventId::DynamicObjectViewLoaded` for each, or `DynamicObjectEmptyAssetLoaded` if it has no
/// art.
class DynamicObjectViewLoader {
 public:
  DynamicObjectViewLoader();

 private:
  EventObservers events_;
};

}  // namespace Vantor
