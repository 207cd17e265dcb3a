// Nodes for an entity's kind, position and relationship to others.

#include "combat/entity_utils.h"
#include "content/configs/constants.h"
#include "content/schema/sheet_id.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/location.h"
#include "entities/movement/rotation_components.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "script/nodes/generic/register_node.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"
#include "teams/character_utils.h"

namespace Vantor {

namespace {

// A null entity counts as having no tag. The null check has to stay on the left, since the right
// side dereferences the pointer.
bool HasTag(Entity* entity, const NameOf<SheetId::Tags>& tag) {
  return entity && EntityTagUtils::HasTag(*entity, tag.Get());
}

// Gives empty text when no group component is found, so a script can't tell a missing group from
// one whose id is empty.
TextValue GetGroupId(KeptText& text, Self self) {
  const auto* group = ComponentOf<GroupComponent>(self.Entity);
  return text.Give(group ? std::string_view(group->GetDataUid()) : "");
}

/// Such as "team_a"; "team_x" for entities without a team.
TextValue GetCharacterTeam(KeptText& text, Self self) {
  // A missing entity gets the letter `TEAM_INVALID`, so the result still consists of the prefix
  // and one character. The prefix becomes a `std::string` first because `+ team` must append a
  // character; on a plain C string it would move the pointer.
  const char team = self.Entity ? CharacterUtils::GetTeam(*self.Entity) : Constants::TEAM_INVALID;
  return text.Give(std::string(Constants::TEAM_PREFIX) + team);
}

// False if either entity is missing. The target is the first argument of the check, whereas
// `FilterTeamEntitiesNode` passes its source first; keep the order, as the two questions needn't
// have the same answer.
bool IsEnemyOf(Self source, Entity* target) {
  return source.Entity && target && CharacterUtils::IsCharacterAnEnemy(*target, *source.Entity);
}

/// An ally is any other entity that doesn't regard the source as an enemy.
class FilterTeamEntitiesNode final : public ScriptNode {
  // Both outputs are built from this template and differ only in the answer they keep. With source
  // A and input {A, B, null, C}, where only C counts as an enemy, the allies are {B} and the
  // enemies {C}; A and the null end up in neither.
  template <bool are_enemies>
  ListValue<Entity*> Filter() {
    const Entity* source = source_.GetValue();
    const ListValue<Entity*> input = input_.GetValue();
    // `false` selects slot 0 and `true` slot 1. With a slot for each output, reading the enemies
    // doesn't refill the list that was handed out for the allies.
    ListValue<Entity*> list = lists_[are_enemies].Take();
    if (!source || !input) return list;
    for (Entity* entity : *input) {
      // The null check comes first because the enemy check dereferences the entity. The source is
      // left out by pointer, so it isn't reported as its own ally.
      if (entity && entity != source &&
          CharacterUtils::IsCharacterAnEnemy(*source, *entity) == are_enemies) {
        list->push_back(entity);
      }
    }
    return list;
  }

  bool Renew() override { return true; }

  KeptEntities lists_[2];
  SelfInput source_{this, "Source"};
  ValueInput<ListValue<Entity*>> input_{this, "Input Entities"};
  ValueOutput<&FilterTeamEntitiesNode::Filter<false>> allies_{this, "Ally Entities"};
  ValueOutput<&FilterTeamEntitiesNode::Filter<true>> enemies_{this, "Enemy Entities"};
};

// The player characters come first and, if `with_others` is set, the remaining ones follow.
// Without a battle the list is returned with nothing appended.
template <bool with_others>
ListValue<Entity*> GetPlayerCharacters(KeptEntities& kept) {
  ListValue<Entity*> list = kept.Take();
  if (const BattleContext* battle = GameService::GetSim().BattleContext.Get()) {
    AppendEntities(list, battle->GetPlayerCharacters());
    if (with_others) AppendEntities(list, battle->GetNonPlayerCharacters());
  }
  return list;
}

// Compares squares, which saves the square root. The border counts as inside: an offset of (3, 0,
// 4) gives 25, which is within a range of 5. Without a simulated location on both sides the answer
// is false.
bool IsWithinRange(Self source, Self target, float range) {
  const auto* from = ComponentOf<LocationSimComponent>(source.Entity);
  const auto* to = ComponentOf<LocationSimComponent>(target.Entity);
  if (!from || !to) return false;
  const Vector3 way = to->GetPosition() - from->GetPosition();
  return Dot(way, way) <= range * range;
}

/// `point`: relative to the entity's pose in the view or, without one, in the simulation.
Vector3 ToWorldSpaceInView(Self self, const Vector3& point) {
  const Location* location = ComponentOf<LocationViewComponent>(self.Entity);
  const Facing* facing = ComponentOf<RotationViewComponent>(self.Entity);
  // If either view component is missing, both are replaced. Position and rotation thus come from
  // the same pose and never mix view with simulation.
  if (!location || !facing) {
    location = ComponentOf<LocationSimComponent>(self.Entity);
    facing = ComponentOf<RotationSimComponent>(self.Entity);
  }
  // The point is rotated before the position is added; the other order would swing the entity's
  // own position around the origin. For an entity at (10, 0, 0) whose rotation turns (0, 0, 1)
  // into (1, 0, 0), that point becomes (11, 0, 0).
  return location && facing ? location->GetPosition() + facing->GetCurrentFacingRot() * point
                            : Vector3();
}

// The order of the tuple must match the output names "Position" and "Rotation" in the table below.
// If the component or the locator is missing, both values are defaults.
std::tuple<Vector3, Vector3> GetLocatorPose(Self self, const TextValue& id) {
  const auto* locators = ComponentOf<ModelLocatorComponent>(self.Entity);
  const Ref<SceneObject> locator = locators ? locators->Get(id.Get()) : nullptr;
  if (!locator) return {};
  return {locator->GetPosition(), locator->GetRotation().ToEuler()};
}

// The names in braces are the inputs in the order of the function's parameters. Storage parameters
// such as `KeptText&` and `KeptEntities&` aren't inputs and so have no name, which is why the
// nodes for all characters list none.
const NodeFunction kEntityQueries[] = {
    {"EntityExistsValueNode",
     {"Entity"},
     [](Entity* entity) { return entity != nullptr; },
     "Entity Exists"},
    {"GetEntityHasTagNode", {"Entity", "Tag"}, HasTag, "HasTag"},
    {"EntityGroupIdNode", {"Entity"}, GetGroupId, "Group Id"},
    {"GetCharacterTeamNode", {"Entity"}, GetCharacterTeam, "Team"},
    {"GetRootSourceEntityNode",
     {"Entity"},
     [](Self self) { return EntityUtils::TraceRootSourceEntity(self.Entity); },
     "Source"},
    {"IsEnemyNode", {"Source", "Target"}, IsEnemyOf, "Is Enemy"},
    {"GetAllCharactersNode", {}, GetPlayerCharacters<true>, "Entities"},
    {"GetAllPlayerCharactersNode", {}, GetPlayerCharacters<false>, "Entities"},
    {"EntityWithinRangeOfEntityNode",
     {"Source", "Target", "Range"},
     IsWithinRange,
     "Target in Range"},
    {"EntityLocalToWorldSpaceViewNode",
     {"Entity", "Local Space Position"},
     ToWorldSpaceInView,
     "World Space Position"},
    NodeFunction::Several("EntityModelLocatorNode", {"Entity", "Model Locator ID"}, GetLocatorPose,
                          {"Position", "Rotation"}),
};

}  // namespace

void AddEntityQueryNodes(NodeTypes& types) {
  // The `{0}` is replaced by each name in the table, as in
  // "Vantor.Script.Nodes.Queries.Entities.IsEnemyNode".
  types.AddFunctions("Vantor.Script.Nodes.Queries.Entities.{0}", kEntityQueries);
  types.Add<FilterTeamEntitiesNode>("Vantor.Script.Nodes.Queries.Entities.FilterTeamEntitiesNode");
  types.Add<RegisterNode<Entity*>>("Vantor.Script.Nodes.Registers.EntityRegisterNode");
}

}  // namespace Vantor
