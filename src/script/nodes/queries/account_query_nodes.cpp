// Nodes that ask the account of this device's player. They fail while nobody is logged in.

#include "core/logging/debug.h"
#include "player_meta/alliance_utils.h"
#include "player_meta/player_meta_utils.h"
#include "script/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

bool IsArenaSquadOwned(const TextValue& squad) {
  if (squad.Get().empty()) {
    Debug::LogError(
        "[SetArenaSquadNode] - SetSquad(): Squad ID Input value cannot be null or empty.");
    return false;
  }
  return PlayerMetaUtils::GetSquadDataIfUnlocked(squad.Get()) != nullptr;
}

bool IsTutorialComplete(const TextValue& tutorial) {
  return tutorial.Get().empty() || PlayerMetaUtils::HasCompletedTutorial(tutorial.Get());
}

const NodeFunction kAccountQueries[] = {
    {"Features.IsAlliancesAvailableNode", {}, AllianceUtils::IsAllianceUnlocked, "Available"},
    {"Health.GetIsArenaSquadOwnedNode", {"Squad ID"}, IsArenaSquadOwned, "Is Owned"},
    {"Tutorials.IsTutorialCompleteNode", {"Tutorial ID"}, IsTutorialComplete, "Is Complete"},
};

}  // namespace

void AddAccountQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kAccountQueries);
}

}  // namespace Vantor
