// Nodes that fire for any entity of their simulation. To react to one entity only, a script must
// compare "Entity" with it.

#include "battle/flow/battle_manager.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/entity_create_info.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/payload_event_nodes.h"
#include "script/nodes/queries/query_nodes.h"
#include "teams/character_utils.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {

namespace {

/// A node for an event whose payload is an entity.
struct EntityEvent {
  // The part of the node's name after the common prefix, including a group such as "Characters."
  // where there is one.
  std::string_view Name;
  EventId Id;
  std::string_view Output;
  // Decides whether an entity sent with the event concerns this node. Rows that give no filter
  // accept all entities. As a plain function pointer it can't hold a lambda with captures.
  bool (*IsMeant)(const Entity& entity) = [](const Entity&) { return true; };
};

// Turns one row of `kEntityEvents` into a node. The constructor takes what it needs from the row
// and keeps no reference to it.
class EntityEventNode final : public BaseEventWithCookieNode<Entity*> {
 public:
  explicit EntityEventNode(const EntityEvent& event)
      : BaseEventWithCookieNode(event.Id, event.Output, "Entity"), is_meant_(event.IsMeant) {}

 private:
  // The order of the tests matters: the filter takes a reference, so null must be ruled out first,
  // and the base sees only entities that have passed the filter.
  bool Accept(Object* cookie) override {
    const auto* entity = dynamic_cast<Entity*>(cookie);
    return entity && is_meant_(*entity) && BaseEventWithCookieNode::Accept(cookie);
  }

  decltype(EntityEvent::IsMeant) is_meant_;
};

bool HasCharacter(const Entity& entity) { return entity.Has<CharacterComponent>(); }

// Readiness sent before the battle itself is ready doesn't fire the node. The manager is tested
// first because it may not be set.
bool IsCharacterInReadyBattle(const Entity& entity) {
  const auto& battle = GameService::Get().BattleManager;
  return battle && battle->IsReady() && HasCharacter(entity);
}

// Splits one death event between two nodes. A summoned character passes the `true` filter and
// fails the `false` one. An entity that is no character fails both, since that is tested first;
// comparing the summoned state alone would let it through one of them.
template <bool is_summoned>
bool IsCharacterSummoned(const Entity& entity) {
  return HasCharacter(entity) && CharacterUtils::IsSummonedCharacter(entity) == is_summoned;
}

/// For events that are sent both when `T` is disabled and when it is enabled.
template <class T>
bool IsSwitchedOff(const Entity& entity) {
  // The payload is only the entity and doesn't say which way the switch went, so the current state
  // is read. This works only if the component already has its new state when the event is sent.
  return !EntityUtils::IsEnabled<T>(entity);
}

// Several rows rely on their filter for their meaning. The two death rows share an id, and each
// row with an "EnabledOrDisabled" id would also fire on enabling if its `IsSwitchedOff` were
// dropped. A filter must name the component that its event is about, which the compiler can't
// check.
constexpr EntityEvent kEntityEvents[] = {
    {"Characters.OnCharacterReadyEventNode", EventId::EntityReady, "Ready",
     IsCharacterInReadyBattle},
    {"Characters.OnCharacterRevivedEventNode", EventId::EntityRevived, "Revived", HasCharacter},
    {"Characters.OnCharacterSpawnedEventNode", EventId::CharacterSetupFinished, "Spawned",
     HasCharacter},
    {"Characters.OnDiedEventNode", EventId::CharacterDeathTriggered, "Died",
     IsCharacterSummoned<false>},
    {"Characters.OnSummonDiedEventNode", EventId::CharacterDeathTriggered, "Died",
     IsCharacterSummoned<true>},

    {"OnAbilityEventNode", EventId::AbilityActivated, "Ability Used"},
    {"OnCoverEnteredEventNode", EventId::EntityEnteredCover, "Entered"},
    {"OnCoverExitedEventNode", EventId::EntityExitedCover, "Exited"},
    {"OnMovedEventNode", EventId::CharacterMoved, "Moved"},
    {"OnTransitionToDeflectEventNode", EventId::StanceTransitionToDeflectStarted, "Deflect"},
    {"OnTransitionToIdleEventNode", EventId::StanceTransitionToIdleStarted, "Idle"},
    {"OnTransitionToReadyEventNode", EventId::StanceTransitionToReadyStarted, "Ready"},
    {"OnWeaponCooledEventNode", EventId::WeaponCooled, "Cooled"},
    {"OnWeaponOverheatEventNode", EventId::WeaponOverHeated, "Overheated"},
    {"OnWeaponUsedEventNode", EventId::WeaponShotFired, "WeaponUsed"},

    {"Characters.OnTagTeamUsageDisabledEventNode", EventId::TagTeamSwapEnabledOrDisabled,
     "TagTeamUsageDisabled", IsSwitchedOff<TagTeamSwapComponent>},
    {"OnAbilityDisabledEventNode", EventId::AbilityEnabledOrDisabled, "AbilityDisabled",
     IsSwitchedOff<AbilitySimComponent>},
    {"OnAimDisabledEventNode", EventId::AimEnabledOrDisabled, "AimDisabled",
     IsSwitchedOff<LookSimComponent>},
    {"OnCoverUsageDisabledEventNode", EventId::CoverUsageEnabledOrDisabled, "CoverUsageDisabled",
     IsSwitchedOff<CoverUserComponent>},
    {"OnMovementDisabledEventNode", EventId::MovementEnabledOrDisabled, "MovementDisabled",
     IsSwitchedOff<MovementSimComponent>},
    {"OnWeaponDisabledEventNode", EventId::WeaponEnabledOrDisabled, "WeaponDisabled",
     IsSwitchedOff<WeaponSimComponent>},
};

// Needs its own class because the payload carries two entities, while a row of `kEntityEvents` has
// a single "Entity" output.
class OnTagTeamSwappedEventNode final : public BaseEventNode {
 public:
  OnTagTeamSwappedEventNode() : BaseEventNode(EventId::CharacterSwapped, "Swapped") {}

 private:
  bool Accept(Object* cookie) override {
    const auto* swap = dynamic_cast<CharacterSwapEventInfo*>(cookie);
    if (!swap) return false;
    old_entity_.Value = swap->OldEntity;
    new_entity_.Value = swap->NewEntity;
    return true;
  }

  StoredOutput<Entity*> old_entity_{this, "Tagged Out Entity"};
  StoredOutput<Entity*> new_entity_{this, "Tagged In Entity"};
};

// The payload here is an `EntityCreateInfo` and not the entity itself, so a row of `kEntityEvents`
// would reject it.
class OnDynamicObjectSpawnedEventNode final : public BaseEventWithCookieNode<Entity*> {
 public:
  OnDynamicObjectSpawnedEventNode()
      : BaseEventWithCookieNode(EventId::DynamicObjectCreated, "Spawned", "Entity") {}

 private:
  bool Accept(Object* cookie) override {
    const auto* info = dynamic_cast<EntityCreateInfo*>(cookie);
    // The base is given the entity taken out of the payload, not the payload. Entities without a
    // `DynamicObjectComponent` are dropped first.
    return info && ComponentOf<DynamicObjectComponent>(info->Entity) &&
           BaseEventWithCookieNode::Accept(info->Entity);
  }
};

class OnDamagedEventNode final : public BaseEventNode {
 public:
  OnDamagedEventNode() : BaseEventNode(EventId::EntityDamaged, "Damaged") {
    // Gives the output a list from the start, so it is empty rather than null before the first
    // hit, and `Accept` can use it without a null test.
    tags_.Value = ListValue<TextValue>::Create();
  }

 private:
  bool Accept(Object* cookie) override {
    const auto* info = dynamic_cast<EntityDamagedEventInfo*>(cookie);
    if (!info) return false;
    entity_.Value = info->Attacked;
    amount_.Value = static_cast<float>(info->DamageDealt);
    source_.Value = info->Source;
    // If someone else still holds the list of an earlier hit, it is left to them and a new one is
    // made. Clearing it would change the tags under a script that kept them. Otherwise the list is
    // reused.
    if (!tags_.Value.IsUnique()) tags_.Value = ListValue<TextValue>::Create();
    tags_.Value->clear();
    // Grows but never shrinks: after a hit with three tags, one with a single tag still finds
    // three entries and uses the first. Growing before the loop means that no entry moves while
    // texts are being handed out.
    if (texts_.size() < info->DamageTags.size()) texts_.resize(info->DamageTags.size());
    for (const std::string_view tag : info->DamageTags) {
      // The list's size before the push is the index of the tag: 0 for the first, 1 for the
      // second. Each tag thus gets its own `KeptText`, and the index stays below the size ensured
      // above.
      tags_.Value->push_back(texts_[tags_.Value->size()].Give(tag));
    }
    return true;
  }

  // One for each position in the list, not for each distinct tag, so a tag that occurs twice uses
  // two.
  std::vector<KeptText> texts_;
  StoredOutput<Entity*> entity_{this, "Entity"};
  StoredOutput<float> amount_{this, "Damage Amount"};
  StoredOutput<Entity*> source_{this, "Source"};
  StoredOutput<ListValue<TextValue>> tags_{this, "Damage Tags"};
};

// Serves both adding and removing a tag. The payload type is the same for both, so only the event
// id given at registration tells the two nodes apart.
class TagEventNode final : public BaseEventNode {
 public:
  explicit TagEventNode(EventId id) : BaseEventNode(id, "Out") { tag_.Value.Assign(""); }

 private:
  bool Accept(Object* cookie) override {
    const auto* info = dynamic_cast<TagEventInfo*>(cookie);
    if (!info) return false;
    entity_.Value = info->Target;
    tag_.Value.Assign(info->Tag);
    return true;
  }

  StoredOutput<Entity*> entity_{this, "Entity"};
  StoredOutput<TextValue> tag_{this, "Tag"};
};

/// Has an output for each phase of a melee attack.
class OnMeleeEventNode final : public ScriptNode {
  // Listening starts with the graph, without any call to "Enable". That input is for a script that
  // has used "Disable" before.
  void OnGraphStarting() override { Enable({}); }
  // Stops the listeners even if the script never used "Disable", so that no handler runs for a
  // stopped graph.
  void OnGraphStopped() override { Disable({}); }

  // Ties each listener to its phase. A listener's type already fixes which output it calls, so a
  // swapped id here would fire the wrong output without a compile error.
  void Enable(Flow) {
    on_started_.Start(EventId::MeleeAttackStarted);
    on_ended_.Start(EventId::MeleeAttackEnded);
    on_landed_.Start(EventId::MeleeAttackerLanded);
    on_way_there_.Start(EventId::MeleeAttackerReachedMidAirToTarget);
    on_way_back_.Start(EventId::MeleeAttackerReachedMidAirBack);
  }
  // The listeners have five different types, one for each handler, so the loop reaches them
  // through their common base. A new phase must be added here as well as in `Enable`, or it would
  // go on listening after "Disable".
  void Disable(Flow) {
    for (EventListenerBase* listener : std::initializer_list<EventListenerBase*>{
             &on_started_, &on_ended_, &on_landed_, &on_way_there_, &on_way_back_}) {
      listener->Stop();
    }
  }
  // The output is a template argument, so each phase gets a handler of its own that needs no
  // lookup at run time.
  template <ScriptOutput OnMeleeEventNode::*output>
  void Fire(Object* cookie) {
    auto* entity = dynamic_cast<Entity*>(cookie);
    if (!entity) return;
    // Set before the output is called, because nodes that run from the output may read "Entity"
    // right away.
    entity_.Value = entity;
    (this->*output).Call(Flow());
  }

  ScriptOutput started_{this, "Started"};
  ScriptOutput ended_{this, "Ended"};
  ScriptOutput landed_{this, "Landed"};
  ScriptOutput way_there_{this, "mid air to target"};
  ScriptOutput way_back_{this, "mid air back"};
  ScriptInput<&OnMeleeEventNode::Enable> enable_{this, "Enable"};
  ScriptInput<&OnMeleeEventNode::Disable> disable_{this, "Disable"};
  // Shared by all five outputs, so it holds the entity of the latest phase event, whichever output
  // that fired. With two attackers at once, a script that waits before reading it may get the
  // other one.
  StoredOutput<Entity*> entity_{this, "Entity"};

  template <ScriptOutput OnMeleeEventNode::*output>
  using Listener = EventListener<&OnMeleeEventNode::Fire<output>>;
  // Declared after the outputs and `entity_`, which the handlers use. Members are destroyed in
  // reverse order, so the listeners go first.
  Listener<&OnMeleeEventNode::started_> on_started_{this};
  Listener<&OnMeleeEventNode::ended_> on_ended_{this};
  Listener<&OnMeleeEventNode::landed_> on_landed_{this};
  Listener<&OnMeleeEventNode::way_there_> on_way_there_{this};
  Listener<&OnMeleeEventNode::way_back_> on_way_back_{this};
};

}  // namespace

// The rows are passed as constructor arguments. `kEntityEvents` has static storage, so a reference
// to a row stays valid for as long as the program runs.
void AddEntityEventNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.Events.Entities.";
  for (const EntityEvent& event : kEntityEvents) {
    types.Add<EntityEventNode>(prefix + std::string(event.Name), event);
  }
  types.Add<OnTagTeamSwappedEventNode>(prefix + "Characters.OnTagTeamSwappedEventNode");
  types.Add<OnDynamicObjectSpawnedEventNode>(prefix +
                                             "Damageables.OnDynamicObjectSpawnedEventNode");
  types.Add<OnDamagedEventNode>(prefix + "OnDamagedEventNode");
  types.Add<OnMeleeEventNode>(prefix + "OnMeleeEventNode");
  // The id is the only difference between these two; exchanging them would make each node report
  // the opposite change.
  types.Add<TagEventNode>(prefix + "OnTagAddedEventNode", EventId::TagAdded);
  types.Add<TagEventNode>(prefix + "OnTagRemovedEventNode", EventId::TagRemoved);
}

}  // namespace Vantor
