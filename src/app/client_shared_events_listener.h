#pragma once

#include "player_model/context/model_event_manager.h"

namespace Vantor {

/// Sends client events when rules change the account. Their payload is a `Boxed<std::string>` with
/// the uid of the item, character or squad, a `Boxed<OperationUpdatedEvent>` for an operation, or
/// null for the account or a refresh of its daily operations.
///
/// Exceptions of observers are only logged. Otherwise they would interrupt a rule, or keep its
/// command from being sent.
class ClientSharedEventsListener final : public TarvoShared::IModelEventListener {
 public:
  /// Adds a listener to the current context, which must exist.
  static void Register();

  void HandleEvent(const TarvoShared::ModelEvent& event) override;
};

}  // namespace Vantor
