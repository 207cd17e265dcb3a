/*
 * Passes changes of the player model on to the client's event manager, under the client's own
 * event ids. One listener is registered for two groups of events; it finds the concrete type of
 * each event and hands it to the matching overload. Player model updates are translated through a
 * table, and types without a row are dropped. Operation updates need no table, since one flag
 * decides between two events.
 */
#include "app/client_shared_events_listener.h"

#include <memory>
#include <string>

#include "content/schema/economy_sheets.h"
#include "core/collections/tuples.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "game/event_id.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/operation_rules.h"
#include "shared_support/development_status.h"

namespace Vantor {
namespace {

using Pellix::Boxed;
using Pellix::Service;
using TarvoShared::OperationUpdatedEvent;
using TarvoShared::PlayerModelUpdatedEvent;
using Update = TarvoShared::PlayerModelUpdateType;

// One row of the table. Without `HasUid` the event is sent with a null payload, so its receivers
// must not expect a uid.
struct Translation {
  Update From;
  EventId To;
  bool HasUid = true;
};

// Rows that leave out the third value send the uid. A new update type stays unknown to the
// client's observers until it gets a row here.
constexpr Translation kTranslations[] = {
    {Update::ResourceUpdated, EventId::InventoryResourceUpdated},
    {Update::UnlockedCharacter, EventId::CharacterUnlocked},
    {Update::UnlockedSquad, EventId::SquadUnlocked},
    {Update::RankedUpCharacter, EventId::CharacterRankedIncremented},
    {Update::AddedCharacterXP, EventId::CharacterXpIncremented},
    {Update::AddedAccountXP, EventId::AccountXpIncremented, false},
    {Update::IncreasedAccountLevel, EventId::AccountLevelIncremented, false},
    {Update::IncreasedCharacterLevel, EventId::CharacterLevelIncremented},
    {Update::IncreasedAbilityLevel, EventId::CharacterAbilitySlotUpgraded},
    {Update::CharacterSlotUnlocked, EventId::CharacterAbilitySlotUnlocked},
    {Update::RefreshedDailyOperations, EventId::DailyOperationsRefreshed, false},
};

/// Logs an error for an item that players should not have.
void OnResourcesUpdated(const std::string& item) {
  using namespace Portway::SharedUtils;
  // An update without an item has nothing to check. A bad item is only reported; the caller still
  // forwards the update.
  if (item.empty() || IsInventoryItemWithValidDevelopmentStatus(item)) return;
  Debug::LogErrorFormat(
      "Invalid item is being modified in player account! itemUid:{0} devStatus:{1}", item,
      GetDevelopmentStatus(TarvoShared::GetContent(), item,
                           InventoryItemsColumnId::DevelopmentStatus));
}

void Forward(const PlayerModelUpdatedEvent& update) {
  if (update.Type == Update::ResourceUpdated) OnResourcesUpdated(update.Uid);
  // The loop does not stop at a match, so a type with several rows would send several events, in
  // the order of the table.
  for (const Translation& translation : kTranslations) {
    if (translation.From != update.Type) continue;
    // The payload lives until the end of this pass, so the pointer to it must not be kept beyond
    // that.
    Boxed uid(update.Uid);
    Service::GetClientEventManager().SendEvent(translation.To, translation.HasUid ? &uid : nullptr);
  }
}

void Forward(const OperationUpdatedEvent& update) {
  Boxed payload(update);
  // The update that completes an operation is sent only as completed, without a progress event
  // beside it.
  Service::GetClientEventManager().SendEvent(
      update.Completed ? EventId::OperationCompleted : EventId::OperationProgressUpdated, &payload);
}

}  // namespace

// Registers with the context that is current now, so that context must exist. Each call makes
// another listener, so one call per context is enough.
void ClientSharedEventsListener::Register() {
  TarvoShared::ModelEventManager& events = TarvoShared::ContextLocator::GetContext().EventManager;
  const auto listener = std::make_shared<ClientSharedEventsListener>();
  events.AddListener(OperationUpdatedEvent::GROUP, listener);
  events.AddListener(PlayerModelUpdatedEvent::GROUP, listener);
}

void ClientSharedEventsListener::HandleEvent(const TarvoShared::ModelEvent& event) {
  // The cast gives null for another type, so an event that is neither of the two is ignored.
  if (const auto* update = dynamic_cast<const PlayerModelUpdatedEvent*>(&event)) Forward(*update);
  if (const auto* update = dynamic_cast<const OperationUpdatedEvent*>(&event)) Forward(*update);
}

}  // namespace Vantor
