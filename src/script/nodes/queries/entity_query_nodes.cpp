// Nodes that tell what an entity is.

#include "battle/entity_tag_utils.h"
#include "content/configs/constants.h"
#include "entities/characters/character_component.h"
#include "script/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

bool HasTag(Entity* entity, const TextValue& tag) {
  return entity && EntityTagUtils::HasTag(*entity, tag.Get());
}

/// Such as "team_a"; "team_x" for all who are in none.
class GetCharacterTeamNode final : public ScriptNode {
  TextValue GetTeam() {
    const auto* character = ComponentOf<CharacterComponent>(entity_.GetValue());
    const char team = character ? character->GetTeam() : Constants::TEAM_INVALID;
    name_.Assign(std::string(Constants::TEAM_PREFIX) + team);
    return name_;
  }

  TextValue name_;  // Kept, so that a read needs no memory.
  SelfInput entity_{this, "Entity"};
  ValueOutput<&GetCharacterTeamNode::GetTeam> team_{this, "Team"};
};

const NodeFunction kFunctions[] = {
    {"GetEntityHasTagNode", {"Entity", "Tag"}, HasTag, "HasTag"},
};

}  // namespace

void AddEntityQueryNodes(NodeTypes& types) {
  types.Add<GetCharacterTeamNode>("Vantor.Script.Nodes.Queries.Entities.GetCharacterTeamNode");
  types.AddFunctions("Vantor.Script.Nodes.Queries.Entities.{0}", kFunctions);
}

}  // namespace Vantor
