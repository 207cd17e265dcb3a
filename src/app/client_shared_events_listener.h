#pragma once

#include "player_model/context/model_event_manager.h"

namespace Vantor {

/// Tells the client's observers what the rules have done to the account. The payload of an update
/// is a `Boxed<std::string>` with the uid of the item, character or squad, and none for the account
/// itself; that of an operation is a `Boxed<OperationUpdatedEvent>`.
///
/// What an observer throws is logged and goes no further: it would break off a rule halfway, or
/// keep its command from the backend.
class ClientSharedEventsListener final : public TarvoShared::IModelEventListener {
 public:
  /// Gives one to the current context, which must be there.
  static void Register();

  void HandleEvent(const TarvoShared::ModelEvent& event) override;
};

}  // namespace Vantor
