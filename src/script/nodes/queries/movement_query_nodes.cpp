// Nodes for positions on the map's network, and for the height of the ground.

#include "combat/entity_utils.h"
#include "content/schema/shared_names.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/nodes/node_point_component.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "match/running_battle.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Searches only when triggered. The outputs hold the result of the last search and don't follow
// later changes of the inputs.
class CheckForGroundNode final : public ScriptNode {
  void DoRaycast(Flow flow) {
    const Vector3 source = source_.GetValue();
    const float max_distance = max_distance_.GetValue();
    const auto ground = GroundCheckUtils::FindGround(source, max_distance, lowest_.GetValue());
    point_.Value = ground.Point;
    is_found_.Value = ground.IsFound;
    distance_.Value = ground.Distance;
    // Called last, so that the nodes behind "Out" read the new point, flag and distance together.
    out_.Call(flow);
  }

  ScriptInput<&CheckForGroundNode::DoRaycast> trigger_{this, "Trigger"};
  ValueInput<Vector3> source_{this, "Raycast Source Point"};
  ValueInput<float> max_distance_{this, "Max Raycast Distance"};
  ValueInput<bool> lowest_{this, "Return Lowest Point If No Ground"};
  StoredOutput<Vector3> point_{this, "Ground Hit Point"};
  StoredOutput<bool> is_found_{this, "Found Ground"};
  StoredOutput<float> distance_{this, "Distance"};
  ScriptOutput out_{this, "Out"};
};

/// Where a character's summoned allies appear: at the summon point that is linked to his
/// destination, or else beside his cover.
class GetSummonOrientationNode final : public ScriptNode {
  // A linked summon point is used exactly as it is, and "Offset" applies only to the fallback
  // beside the cover. With neither, the position is the default vector.
  Vector3 GetPosition() const {
    const Entity* entity = entity_.GetValue();
    if (const NodePoint* point = GetSummonPoint(entity)) return point->Position;
    const NodePoint* spot = GetCharacterSpot(entity, "position");
    if (!spot) return {};
    // The offset is relative to the cover, so it is turned by the cover's facing around the up
    // axis before it is added. With a facing of 0, a cover at (2, 0, 3) and an offset of (1, 0, 0)
    // give (3, 0, 3).
    return spot->Position + Quaternion::FromAxis(spot->Facing, Vector3::Up()) * offset_.GetValue();
  }

  // Must try the same points in the same order as `GetPosition`; otherwise the angle could belong
  // to a different point than the position. Without any point it is 0.
  float GetAngle() const {
    const Entity* entity = entity_.GetValue();
    const NodePoint* point = GetSummonPoint(entity);
    if (!point) point = GetCharacterSpot(entity, "facing");
    return point ? point->Facing : 0;
  }

  static const NodePoint* GetSummonPoint(const Entity* entity) {
    const auto* walker = ComponentOf<NodeMovementComponent>(entity);
    const auto* node = ComponentOf<NodePointComponent>(entity);
    // A movement component takes precedence, even if it has no destination. Only an entity without
    // one is looked up as a point of the network itself.
    const NodePoint* from = walker ? walker->GetNodeDestination()
                            : node ? node->GetNodePointInfo()
                                   : nullptr;
    // The condition accepts every candidate, so the type `Summon` is the only requirement for the
    // adjacent point.
    return from ? from->GetAdjacent(NodePointType::Summon, [](const NodePoint&) { return true; })
                : nullptr;
  }

  /// The character's cover; null if it has none. `wanted`: what is missing, for the error log.
  static const NodePoint* GetCharacterSpot(const Entity* entity, std::string_view wanted) {
    const auto* walker = ComponentOf<NodeMovementComponent>(entity);
    // The normal case returns before anything is logged; the lookups after it only supply details
    // for the error message.
    if (walker && walker->GetNodeDestinationSpot()) return walker->GetNodeDestinationSpot();
    const auto* character = ComponentOf<CharacterComponent>(entity);
    const auto& battle = GameService::Get().Battle;
    const NodePoint* destination = walker ? walker->GetNodeDestination() : nullptr;
    // Position and angle are separate outputs and each reports its own failure, so a script that
    // reads both logs two errors.
    Debug::LogErrorFormat(
        "No valid {0} for summon! Retrieving defaults. SummonerCharId:{1}, MapId:{2}, NodeId:{3}",
        wanted, character ? character->CharacterUid : "null", battle ? battle->GetMapCmsId() : "",
        destination ? destination->Id : "null");
    return nullptr;
  }

  SelfInput entity_{this, "Entity"};
  ValueInput<Vector3> offset_{this, "Offset"};
  ValueOutput<&GetSummonOrientationNode::GetPosition> position_{this, "Position"};
  ValueOutput<&GetSummonOrientationNode::GetAngle> angle_{this, "Angle"};
};

// The getter is a template argument, so one function serves the nodes for the current point, the
// destination and the spot. No movement component and no point both give empty text.
template <auto get_point>
TextValue GetPointId(KeptText& text, Self self) {
  const auto* walker = ComponentOf<NodeMovementComponent>(self.Entity);
  // The parentheses around `walker->*get_point` are required, because a call binds more tightly
  // than `->*`.
  const NodePoint* point = walker ? (walker->*get_point)() : nullptr;
  return text.Give(point ? std::string_view(point->Id) : "");
}

Entity* GetMovementNodeEntity(const NameOf<&kMapNode>& id) {
  const NodeNetworkManager* networks = NodeNetworkManager::GetCurrent();
  const NodePoint* point = networks ? networks->GetPoint(id.Get()) : nullptr;
  // A point can only have been found through an existing network, so `networks` isn't null where
  // it is dereferenced.
  return point ? networks->GetNodeEntity(*point) : nullptr;
}

// A missing entity is neither in cover nor, in the function below, moving.
bool IsSelfInCover(Self self) { return self.Entity && EntityUtils::IsInCover(*self.Entity); }

bool IsSelfMoving(Self self) { return self.Entity && EntityUtils::IsMoving(*self.Entity); }

// Shared because it names an output of three nodes and the input of "MovementNode", which goes the
// opposite way, from the id to the entity.
constexpr std::string_view kPointId = "MovementNode Id";

const NodeFunction kMovementQueries[] = {
    {"GetCurrentNode", {"Entity"}, GetPointId<&NodeMovementComponent::GetCurrentNode>, kPointId},
    {"GetDestinationNode",
     {"Entity"},
     GetPointId<&NodeMovementComponent::GetNodeDestination>,
     kPointId},
    {"GetSpotNode",
     {"Entity"},
     GetPointId<&NodeMovementComponent::GetNodeDestinationSpot>,
     kPointId},
    {"MovementNode", {kPointId}, GetMovementNodeEntity, "Entity"},
    {"IsInCoverNode", {"Entity"}, IsSelfInCover, "Is In Cover"},
    {"IsMovingNode", {"Entity"}, IsSelfMoving, "Is Moving"},
};

}  // namespace

// The two classes are registered under full names, the ground check in the "Level" group; the
// table's entries all go under "Movement".
void AddMovementQueryNodes(NodeTypes& types) {
  types.Add<CheckForGroundNode>("Vantor.Script.Nodes.Queries.Level.CheckForGroundNode");
  types.Add<GetSummonOrientationNode>(
      "Vantor.Script.Nodes.Queries.Movement.GetSummonOrientationNode");
  types.AddFunctions("Vantor.Script.Nodes.Queries.Movement.{0}", kMovementQueries);
}

}  // namespace Vantor
