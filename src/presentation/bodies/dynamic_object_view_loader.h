#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Gives the objects of the client's simulation their models. Each ends in
/// `EventId::DynamicObjectViewLoaded`, or `DynamicObjectEmptyAssetLoaded` if it has no art.
class DynamicObjectViewLoader {
 public:
  DynamicObjectViewLoader();

 private:
  EventObservers events_;
};

}  // namespace Vantor
