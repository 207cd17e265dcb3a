/*
 * Decides when two account updates are equal, and posts updates through the current context's
 * event manager, which uses that to drop duplicates.
 */
#include "player_model/context/player_model_updated_event.h"

#include "player_model/context/shared_context.h"

namespace Vantor::TarvoShared {

bool PlayerModelUpdatedEvent::SaysTheSameAs(const ModelEvent& other) const {
  // Null for other kinds of events, which therefore never match.
  const auto* update = dynamic_cast<const PlayerModelUpdatedEvent*>(&other);
  return update && update->Type == Type && update->Uid == Uid;
}

void PostUpdate(PlayerModelUpdateType type, std::string_view uid) {
  ContextLocator::GetContext().EventManager.PostUniqueEvent(
      std::make_shared<PlayerModelUpdatedEvent>(type, uid));
}

}  // namespace Vantor::TarvoShared
