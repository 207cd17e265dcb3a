// Nodes by which abilities change fighters, for example their height, tags and buffs.

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/melee/melee_utils.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/targetable_sim_component.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/vertical_motion.h"
#include "network/replication/network_utils.h"
#include "player_model/rules/passive_abilities.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"
#include "teams/player_manager_component.h"

namespace Vantor {

namespace {

// Gives an entity a new height offset at a given speed. Choose picks the entity once per trigger,
// and the same result goes to the levitation component and to the TargetEntity output. An entity
// without LevitationSimComponent is left as it is, and the script still goes on at Out.
class AbilityLevitateNode final : public ScriptNode {
  void Trigger(Flow flow) {
    Entity* chosen = Choose();
    // Stored before Out is called, so that the nodes behind it read this trigger's entity and not
    // the previous one. It may be null.
    chosen_.Value = chosen;
    if (auto* levitation = ComponentOf<LevitationSimComponent>(chosen)) {
      levitation->SetHeight(height_.GetValue(), speed_.GetValue());
    }
    out_.Call(flow);
  }

  // A connected TargetEntity wins, even if it yields null. Otherwise Entity is taken, or with
  // OnTarget its target: first the one in the ability's parameters, then the one it currently aims
  // at, if that is valid. Without either the result is null.
  Entity* Choose() const {
    if (target_entity_.IsConnected()) return target_entity_.GetValue();
    Entity* entity = entity_.GetValue();
    if (!entity || !on_target_.GetValue()) return entity;
    const auto* ability = entity->Get<AbilitySimComponent>();
    // Throwing here skips the rest of Trigger, so Out is not called.
    if (!ability) throw ArgumentException("The entity has no ability whose target could rise");
    if (Entity* target = ability->GetParamTarget()) return target;
    const auto* aim = entity->Get<TargetSimComponent>();
    return aim && aim->IsCurrentTargetValid() ? aim->GetLatestTarget() : nullptr;
  }

  ScriptInput<&AbilityLevitateNode::Trigger> trigger_{this, "Trigger"};
  SelfInput entity_{this, "Entity"};
  ValueInput<Entity*> target_entity_{this, "TargetEntity"};
  ValueInput<bool> on_target_{this, "OnTarget"};
  ValueInput<float> height_{this, "Height"};
  ValueInput<float> speed_{this, "Speed"};
  ScriptOutput out_{this, "Out"};
  StoredOutput<Entity*> chosen_{this, "TargetEntity"};
};

/// Any other word counts as "Remove".
constexpr std::string_view kTagFunctions[] = {"Add", "Remove"};
constexpr ColumnType kTagFunction{.Means = ColumnType::Meaning::Word, .Words = kTagFunctions};

// Compares with the first word of kTagFunctions letter for letter, so swapping the two words there
// would swap what the nodes do. "Add" adds the tag, but "add" removes it. A null entity is
// ignored.
void SetTag(Entity* entity, const TextValue& function, std::string_view tag) {
  if (!entity) return;
  function.Get() == kTagFunctions[0] ? EntityTagUtils::AddTag(*entity, tag)
                                     : EntityTagUtils::RemoveTag(*entity, tag);
}

void TagEntity(Self target, const NameOf<&kTagFunction>& function,
               const NameOf<SheetId::Tags>& tag) {
  SetTag(target.Entity, function, tag.Get());
}

void LockLook(Self target, const NameOf<&kTagFunction>& function) {
  SetTag(target.Entity, function, "_lockLook");
}

// Limbs go first: if an entity has both components, its pieces keep their colliders as they are.
// An entity with neither is left unchanged.
void SetCollidable(Self self, bool is_collidable) {
  if (auto* limbs = ComponentOf<CharacterLimbSimComponent>(self.Entity)) {
    limbs->SetCollidersEnabled(is_collidable);
  } else if (auto* pieces = ComponentOf<DamageableSimComponent>(self.Entity)) {
    pieces->SetCollidersEnabled(is_collidable);
  }
}

void SetTargetable(Self self, bool is_targetable) {
  auto* targetable = ComponentOf<TargetableSimComponent>(self.Entity);
  if (targetable) targetable->SetTargetable(is_targetable);
}

// The result picks the exit: RollSuccess for true, RollFailure for false. The counters belong to
// the player's manager and not to the script, so bad rolls add up over separate scripts. With
// probability 25 and a roll of 30, four calls in a row fail, the fifth succeeds and the sixth
// fails again.
bool TryStreakBreak(Self target, const NameOf<SheetId::Abilities>& ability, int32_t probability,
                    int32_t roll) {
  using TarvoShared::PassiveAbilityUtils::CheckRollAndStreakBreak;
  if (auto* player = PlayerManagerComponent::Of(&Require(target.Entity))) {
    return CheckRollAndStreakBreak(ability.Get(), probability, roll, player->StreakBreakCounters);
  }
  Debug::LogError("No player manager found for entity; streakbreaking disabled.");
  // These counters last for this call alone, so the roll is still judged, but no streak can build
  // up.
  decltype(PlayerInfo::StreakBreakCounters) counters;
  return CheckRollAndStreakBreak(ability.Get(), probability, roll, counters);
}

/// Clients leave this to the server, since the events that scripts react to may reach them late.
void SetAbilityCooldown(Self self, float pct) {
  if (!NetworkUtils::IsAuthoritativeSim()) return;
  if (auto* ability = ComponentOf<AbilitySimComponent>(self.Entity)) ability->SetCooldown(pct);
}

/// A spawned object's buffs count as those of its spawner.
InstanceId GetBuffSource(const Script& script) {
  // ApplyBuff and RemoveBuff must agree on this id, or a script could not take back what it gave.
  return EntityUtils::GetInstanceId(EntityUtils::TraceRootSourceEntity(script.GetEntity()));
}

void ApplyBuff(Script& script, Self self, const NameOf<SheetId::Buffs>& uid) {
  // Entities that are no characters are skipped silently, and so is an empty uid, which
  // PreloadBuff warns about.
  if (!ComponentOf<CharacterComponent>(self.Entity) || uid.Get().empty()) return;
  GameService::GetSim().BuffController->ApplyBuffStack(GetBuffSource(script), *self.Entity,
                                                       uid.Get());
}

void PreloadBuff(Script& script, std::string_view uid) {
  if (uid.empty()) {
    Debug::LogWarning("[ApplyBuffNode]: Missing buff uid for " + script.GetName());
  } else if (BattleNeeds* needs = GetBattleNeeds()) {
    // Applying the buff can start the script named in its row, so that script has to be registered
    // too.
    needs->RegisterScript(
        Service::GetContentDatabase().GetString(uid, BuffsColumnId::ApplyScriptId, ""));
    // The buff itself is registered in a client's simulation alone, unlike its script.
    if (Service::GetSim().IsClient()) needs->RegisterBuff(uid);
  }
}

/// Buffs from other sources than the script's stay, unless the script has no source.
void RemoveBuff(Script& script, Self self, const NameOf<SheetId::Buffs>& uid) {
  const auto* buffs = ComponentOf<BuffSimComponent>(self.Entity);
  const InstanceId source = GetBuffSource(script);
  // Checked under the same source as the removal below, so that the controller is not asked for a
  // stack that this source does not have.
  if (!buffs || !buffs->HasBuff(source, uid.Get())) return;
  GameService::GetSim().BuffController->RemoveBuffStack(source, *self.Entity, uid.Get());
}

// True leads to Out, false to Out Failed. A missing entity counts as a failed attack, while a null
// target is handed on to StartMeleeAttack.
bool TriggerMeleeAttack(Self self, Entity* target) {
  return self.Entity && MeleeUtils::StartMeleeAttack(*self.Entity, target);
}

// Port names pair with the function's parameters in order, skipping a leading Script: for
// RemoveBuff, "Entity" feeds self and "Buff Uid" feeds uid. Scripts refer to ports and exits by
// these names, so renaming one breaks the scripts that use it. "Function" is a word for the tag
// nodes, but a bool for SetCollidable and SetTargetable.
const NodeFunction kAbilityActions[] = {
    {"Abilities.AbilityLockLookNode", {"Target", "Function"}, LockLook},
    {"Abilities.AbilitySetCollidableNode", {"Entity", "Function"}, SetCollidable},
    {"Abilities.AbilitySetTargetableNode", {"Entity", "Function"}, SetTargetable},
    {"Abilities.AbilityTagNode", {"Target", "Function", "Tag"}, TagEntity},
    NodeFunction::Branch("Abilities.AbilityTryStreakBreakNode",
                         {"Target", "AbilityUid", "Probability", "RandomRoll"}, TryStreakBreak,
                         "RollSuccess", "RollFailure"),
    {"Abilities.SetAbilityCooldownNode", {"Entity", "Pct"}, SetAbilityCooldown},
    NodeFunction("Buffs.ApplyBuffNode", {"Entity", "Buff Uid"}, ApplyBuff)
        .Preloading("Buff Uid", PreloadBuff),
    {"Buffs.RemoveBuffNode", {"Entity", "Buff Uid"}, RemoveBuff},
    NodeFunction::Branch("Melee.TriggerMeleeAttackNode", {"Entity", "Target"}, TriggerMeleeAttack,
                         "Out", "Out Failed"),
};

}  // namespace

void AddAbilityActionNodes(NodeTypes& types) {
  types.Add<AbilityLevitateNode>("Vantor.Script.Nodes.Actions.Abilities.AbilityLevitateNode");
  // The names in the table fill {0}, so "Buffs.ApplyBuffNode" becomes
  // "Vantor.Script.Nodes.Actions.Buffs.ApplyBuffNode".
  types.AddFunctions("Vantor.Script.Nodes.Actions.{0}", kAbilityActions);
}

}  // namespace Vantor
