// Nodes that set a character's side, its AI, and the active member of a team.

#include <algorithm>

#include "ai/behavior_trees/behavior_tree_component.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "loaders/character_sim_loader.h"
#include "network/replication/network_utils.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"
#include "teams/player_manager_component.h"

namespace Vantor {

namespace {

using BehaviorName = NameOf<BehaviorContentsManifestSheetId::BehaviorsManifest>;

/// AIs exist only in the authoritative simulation.
BehaviorTreeComponent* GetAI(const Entity* entity) {
  // Callers take null as nothing to do, so in other simulations their nodes go on without effect.
  return NetworkUtils::IsAuthoritativeSim() ? ComponentOf<BehaviorTreeComponent>(entity) : nullptr;
}

void ClearOverrideBehavior(Self self) {
  if (BehaviorTreeComponent* ai = GetAI(self.Entity)) ai->ClearOverrideBehavior();
}

void SetOverrideBehavior(Self self, const BehaviorName& uid) {
  if (BehaviorTreeComponent* ai = GetAI(self.Entity)) ai->SetOverrideBehavior(uid.Get());
}

/// For a player's character, only overrides the main behaviour tree. Without a `uid`, other
/// characters lose their AI.
void SetMainBehavior(Self self, const BehaviorName& uid) {
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  // After this check, a null from GetAI can mean one thing: the character has no AI yet.
  if (!character || !NetworkUtils::IsAuthoritativeSim()) return;
  BehaviorTreeComponent* ai = GetAI(self.Entity);
  if (!ai) {
    // Comes before the test for players, so that clearing the behaviour of a player's character
    // without AI is no error.
    if (uid.Get().empty()) return;
    if (character->IsPlayer()) throw ArgumentException("The player's character has no behaviour");
    CharacterSimLoader::SetUpAI(*self.Entity, uid.Get());
  } else if (character->IsPlayer()) {
    ai->SetOverrideBehavior(uid.Get());
  } else if (uid.Get().empty()) {
    // Removes the component that `ai` points to, so `ai` must not be used afterwards. A later call
    // with a uid finds no AI and sets up a new one.
    CharacterSimLoader::TearDownAI(*self.Entity);
  } else {
    ai->SetMainBehavior(uid.Get());
  }
}

void PreloadBehavior(Script&, std::string_view uid) {
  BattleNeeds* needs = GetBattleNeeds();
  if (needs && NetworkUtils::IsAuthoritativeSim()) needs->RegisterBehavior(uid);
}

// Warns about an empty uid, which PreloadBehavior does not: for the main behaviour an empty uid is
// a valid way to remove the AI.
void PreloadOverrideBehavior(Script& script, std::string_view uid) {
  if (uid.empty() && NetworkUtils::IsAuthoritativeSim()) {
    Debug::LogWarning("[SetOverrideBehaviorNode]: Missing behavior Id for " + script.GetName());
  }
  PreloadBehavior(script, uid);
}

// Finds the player through the wanted character itself, then swaps by position in the team: in a
// team of hero and partner, the partner has index 1. A character outside the team is warned about,
// and the script still goes on.
void SwapTagTeam(Entity* wanted) {
  auto* player = NetworkUtils::IsAuthoritativeSim() ? PlayerManagerComponent::Of(wanted) : nullptr;
  if (!player) return;
  const std::vector<EntityHandle>& team = player->TagTeamInfo.Characters;
  const auto member = std::ranges::find(team, wanted, &EntityHandle::Get);
  if (member == team.end()) {
    Debug::LogWarning("[TagTeamSwapNode] - Supplied Entity is not part of the correct tag team!");
    return;
  }
  player->PerformTagTeamSwap(static_cast<int>(member - team.begin()), false, {});
}

void SetEntityGroup(Self self, const NameOf<SheetId::GroupComponentData>& id) {
  if (auto* groups = ComponentOf<GroupComponent>(self.Entity)) groups->Set(id.Get());
}

/// Adds to the entity's teams and enemies, and removes none.
void SetEntityTeam(Entity* entity, const TextValue& team, const ListValue<TextValue>& enemies) {
  // Takes a plain Entity pointer instead of Self, so an unset port does not stand for the script's
  // own entity; the node stops without calling Out.
  auto* groups = Require(entity).Get<GroupComponent>();
  if (!groups) return;
  // Repeating the call adds nothing new: triggered twice with one team and two enemies, the node
  // adds one membership and two enemies in total.
  groups->AddMembership(team.Get());
  for (const TextValue& enemy : *enemies) {
    groups->AddRelationship(GroupRelationship::RelationshipEnemy, enemy.Get());
  }
}

// The node stays registered, so scripts that contain it still load and go on at Out.
void SetCharacterLevel(Entity*, const TextValue&) {
  Debug::LogWarning("[SetCharacterLevelNode] This node does nothing and is deprecated!");
}

// Functions without a result go on at Out, unless GoingOnAt names another exit, as for the tag
// team swap. The preload functions belong to the port named beside them and get its value as
// `uid`.
const NodeFunction kAllegianceActions[] = {
    {"AI.ClearOverrideBehaviorNode", {"Entity"}, ClearOverrideBehavior},
    NodeFunction("AI.SetMainBehaviorNode", {"Entity", "Behavior UID"}, SetMainBehavior)
        .Preloading("Behavior UID", PreloadBehavior),
    NodeFunction("AI.SetOverrideBehaviorNode", {"Entity", "Behavior UID"}, SetOverrideBehavior)
        .Preloading("Behavior UID", PreloadOverrideBehavior),
    NodeFunction("TagTeam.TagTeamSwapNode", {"Swap To Entity"}, SwapTagTeam).GoingOnAt("Output"),
    {"Teams.SetCharacterLevelNode", {"Character", "LevelId"}, SetCharacterLevel},
    {"Teams.SetEntityGroupNode", {"Entity", "Group Id"}, SetEntityGroup},
    {"Teams.SetEntityTeamNode", {"Entity", "Team Id", "Enemy Team Ids"}, SetEntityTeam},
};

}  // namespace

void AddAllegianceNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.{0}", kAllegianceActions);
}

}  // namespace Vantor
