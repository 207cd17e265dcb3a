#pragma once

#include "player_model/context/model_event_manager.h"

namespace Vantor::TarvoShared {

/// Counts the player's actions that rules track (`operation_tracking.h`) for the operations that
/// require them. Must be registered for `OperationTrackingEvent::GROUP`. Not needed on a battle
/// server.
class OperationTrackingManager : public IModelEventListener {
 public:
  void HandleEvent(const ModelEvent& event) override;
};

}  // namespace Vantor::TarvoShared
