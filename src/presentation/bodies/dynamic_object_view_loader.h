#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Gives the objects of the client's simulation their models. Then sends
/// `EventId::DynamicObjectViewLoaded` for each, or `DynamicObjectEmptyAssetLoaded` if it gets no
/// model.
class DynamicObjectViewLoader {
 public:
  DynamicObjectViewLoader();

 private:
  EventObservers events_;
};

}  // namespace Vantor
