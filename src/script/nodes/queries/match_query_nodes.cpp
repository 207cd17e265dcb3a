// Nodes that read the battle's map, mission and time.

#include "game/game_service.h"
#include "match/battle_context.h"
#include "match/running_battle.h"
#include "player_meta/campaign_utils.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

TextValue GetCurrentMapUid(KeptText& text) {
  const auto& battle = GameService::Get().Battle;
  // Without a battle the result is a default `TextValue`, whereas the mission's id below is
  // treated as required and throws.
  return battle ? text.Give(battle->GetMapCmsId()) : TextValue();
}

TextValue GetCurrentMissionUid(KeptText& text) {
  const auto& battle = GameService::Get().Battle;
  if (!battle) throw InvalidOperationException("There has been no battle");
  return text.Give(battle->GetMissionUid());
}

int32_t GetLevelOfMission() {
  const auto& battle = GameService::Get().Battle;
  // The default level stands in both for no battle and for a battle without a mission id.
  return battle && !battle->GetMissionUid().empty()
             ? CampaignUtils::GetMissionLevel(battle->GetMissionUid())
             : CampaignUtils::DEFAULT_MISSION_LEVEL;
}

/// In whole seconds, like `limit`; may be negative.
int32_t GetMissionTimeLeft(int32_t limit) {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  // The battle time is in milliseconds, and the division drops the fraction: after 2999 ms, 2
  // seconds have passed and a limit of 60 leaves 58.
  const int32_t passed = battle ? battle->GetBattleTime() / 1000 : 0;
  // Subtracts as unsigned because overflow of signed integers is undefined, while unsigned values
  // wrap around. A limit of 60 after 75 seconds still gives -15.
  return static_cast<int32_t>(static_cast<uint32_t>(limit) - static_cast<uint32_t>(passed));
}

const NodeFunction kMatchQueries[] = {
    {"CMS.GetCurrentMapUidNode", {}, GetCurrentMapUid, "Map Uid"},
    {"Missions.CurrentMissionUidNode", {}, GetCurrentMissionUid, "Mission Uid"},
    {"Battle.GetMissionLevelNode", {}, GetLevelOfMission, "Mission Level"},
    {"Battle.GetMissionTimeLeftNode", {"Time Limit"}, GetMissionTimeLeft, "Mission Time Left"},
};

}  // namespace

void AddMatchQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kMatchQueries);
}

}  // namespace Vantor
