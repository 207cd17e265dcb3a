#pragma once

#include "player_model/context/model_event_manager.h"

namespace Vantor {

/// Sends the rules' changes of the account to the client's observers, as events. The payload of an
/// update is a `Boxed<std::string>` with the uid of the item, character or squad, and none for the
/// account or its daily operations; that of an operation is a `Boxed<OperationUpdatedEvent>`.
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
