#pragma once

#include "player_model/context/model_event_manager.h"

namespace Vantor::TarvoShared {

/// Counts what rules track (`operation_tracking.h`) for the operations that ask for it. To be
/// registered for `OperationTrackingEvent::GROUP`; a battle server goes without.
class OperationTrackingManager : public IModelEventListener {
 public:
  void HandleEvent(const ModelEvent& event) override;
};

}  // namespace Vantor::TarvoShared
