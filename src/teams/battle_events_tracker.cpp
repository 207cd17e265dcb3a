/*
 * Records selected simulation events in a queue of limited length and prints them as text. The
 * constructor registers one handler for each entry of a table, which pairs an event with a
 * function that reads its payload. When an event arrives, the handler notes the battle time, lets
 * that function name the entity and the details, and appends the result. The details are turned
 * into text at once, so the queue holds no pointers to entities that may be gone when it is
 * printed.
 */
#include "teams/battle_events_tracker.h"

#include <functional>

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_info.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/nodes/node_movement_component.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "match/battle_context.h"
#include "network/replication/network_utils.h"
#include "platform/text/format.h"

namespace Vantor {
namespace {

/// What is logged about an event: the entity to which the event refers, and further details.
struct Remark {
  const Entity* About = nullptr;
  std::string Details = {};
};

// A payload that is null or no entity gives a null `About`; the event is saved all the same.
Remark NameEntity(const Object* cookie) { return {dynamic_cast<const Entity*>(cookie)}; }

/// Describes an event whose payload `cookie` is an entity. The description consists of `name` and
/// the text that `read` returns for the entity's component `T`.
template <class T>
Remark NameComponent(const Object* cookie, std::string_view name, auto read) {
  const auto* entity = dynamic_cast<const Entity*>(cookie);
  const T* component = entity ? entity->Get<T>() : nullptr;
  return {entity, Format(" {0}:{1}", name,
                         component ? std::string_view(std::invoke(read, *component)) : "null")};
}

Remark NameAbility(const Object* cookie) {
  return NameComponent<AbilitySimComponent>(cookie, "AbilityUid",
                                            &AbilitySimComponent::GetAbilityUid);
}

Remark NameCharacter(const Object* cookie) {
  return NameComponent<CharacterComponent>(cookie, "CharacterUid", &CharacterInfo::CharacterUid);
}

Remark NameWeapon(const Object* cookie) {
  return NameComponent<WeaponSimComponent>(cookie, "WeaponUid", &WeaponSimComponent::GetWeaponId);
}

Remark NameBuff(const Object* cookie) {
  const auto* update = dynamic_cast<const BuffUpdateInfo*>(cookie);
  // Without the expected payload the remark stays empty, and the event is saved without details.
  if (!update) return {};
  return {update->Target,
          Format(" BuffUid:{0} IsApplied:{1}", update->Info->Uid, update->IsApplied())};
}

Remark NameSwap(const Object* cookie) {
  const auto* swap = dynamic_cast<const CharacterSwapEventInfo*>(cookie);
  if (!swap) return {};
  // The event's own net id is that of the entity coming in; the one it replaces appears in the
  // details.
  return {swap->NewEntity, Format(" PreviousNetId:{0} IsAutoSwap:{1}",
                                  NetworkUtils::GetNetId(swap->OldEntity).Value, swap->IsAutoSwap)};
}

Remark NameDestination(const Object* cookie) {
  const auto* entity = dynamic_cast<const Entity*>(cookie);
  const auto* nodes = entity ? entity->Get<NodeMovementComponent>() : nullptr;
  // Covers both a missing component and a component without a destination.
  const auto name = [](const NodePoint* point) { return point ? point->Id : "null"; };
  return {entity, Format(" NodeDestination:{0} NodeDestinationSpot:{1}",
                         name(nodes ? nodes->GetNodeDestination() : nullptr),
                         name(nodes ? nodes->GetNodeDestinationSpot() : nullptr))};
}

// `Describe` has to suit the payload that is sent with `Id`: the payload arrives as a plain
// `Object`, and a mismatch shows up as missing details, not as a compiler error.
struct TrackedEvent {
  EventId Id;
  /// Null for events that concern no entity.
  Remark (*Describe)(const Object* cookie);
};

constexpr TrackedEvent kTrackedEvents[] = {{EventId::AbilityActivated, NameAbility},
                                           {EventId::BuffUpdated, NameBuff},
                                           {EventId::CharacterDeathTriggered, NameEntity},
                                           {EventId::CharacterSetupFinished, NameCharacter},
                                           {EventId::CharacterSwapStarted, NameSwap},
                                           {EventId::EntityRevived, NameEntity},
                                           {EventId::NodeMovementOrderIssued, NameDestination},
                                           {EventId::WeaponShotFired, NameWeapon},
                                           {EventId::MapLoaded, nullptr},
                                           {EventId::MissionCompleted, nullptr}};

}  // namespace

BattleEventsTracker::BattleEventsTracker() {
  const int32_t size = GameUtils::GetGameConstantAsInt("PVP_GAME_EVENT_QUEUE_SIZE");
  // No handlers are registered in these cases, so the queue stays empty. The test must come before
  // the cast, which would turn a negative size into a huge limit.
  if (Service::GetSim().IsClient() || size < 1) return;
  queue_size_ = static_cast<size_t>(size);
  for (const TrackedEvent& tracked : kTrackedEvents) {
    // The handler keeps `this` and a reference into the table. The table lives as long as the
    // program, but the tracker must stay at its address while events can arrive.
    events_.OnSim(tracked.Id, [this, &tracked](Object* cookie) {
      const BattleContext* battle = GameService::GetSim().BattleContext.Get();
      // Events outside a battle, for which there is no battle time, get -1.
      BattleEvent event{battle ? battle->GetBattleTime() : -1, tracked.Id, std::nullopt, ""};
      if (tracked.Describe) {
        Remark remark = tracked.Describe(cookie);
        event.NetId = NetworkUtils::GetNetId(remark.About).Value;
        event.Details = std::move(remark.Details);
      }
      SaveBattleEvent(std::move(event));
    });
  }
}

void BattleEventsTracker::SaveBattleEvent(BattleEvent event) {
  // Makes room before appending: with a limit of 3, the fourth event pushes out the first. As
  // handlers exist only for limits of at least 1, the queue is not empty here.
  if (battle_events_.size() >= queue_size_) battle_events_.pop_front();
  battle_events_.push_back(std::move(event));
}

std::string BattleEventsTracker::GetAllSavedEvents() const {
  std::string text;
  int number = 0;
  for (const BattleEvent& event : battle_events_) {
    // The numbers are positions in the current queue, counted from 0 in each call, so an event's
    // number falls as older ones drop out.
    text += Format("{0}: Time:{1} EventId:{2}", number++, event.BattleTime, event.Id);
    if (event.NetId) text += Format(" NetId:{0}", *event.NetId);
    // Details bring their own leading space, so events without any leave no blank at the end of
    // the line.
    text += event.Details + "\n";
  }
  return text;
}

}  // namespace Vantor
