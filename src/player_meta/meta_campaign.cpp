#include "backend/args/battle_args.h"
#include "player_meta/meta_support.h"
#include "player_model/rules/campaign_rules.h"

namespace Vantor::PlayerMetaUtils {

bool IsAdventureUnlocked(Uid adventure) {
  return Rules::IsAdventureUnlocked(*GetPlayer()->Campaign, adventure);
}

bool IsMissionUnlocked(Uid mission) {
  return Rules::IsMissionUnlocked(*GetPlayer()->Campaign, mission);
}

bool IsMissionSimulationAvailable(Uid mission) { return Rules::IsSimulationAvailable(mission); }

bool IsMissionSimulationUnlocked(Uid mission) {
  return Rules::IsSimulationUnlocked(*GetPlayer()->Campaign, mission);
}

bool IsMissionSimulationPlayableToday(Uid mission) {
  return Rules::IsSimulationPlayableToday(*GetPlayer(), mission);
}

bool IsMissionRivalryComplete(Uid mission) {
  return Rules::IsMissionRivalryComplete(*GetPlayer()->Campaign, mission);
}

bool IsMissionPowerRequirementMet(Uid mission, int32_t total_power) {
  return Rules::IsMissionPowerRequirementMet(*GetPlayer()->Campaign, mission, total_power);
}

int32_t GetMissionStars(Uid mission) { return Rules::GetStarsFor(*GetPlayer()->Campaign, mission); }

static std::shared_ptr<Rules::MissionEndResult> PredictMission(
    PlayerCommand command, const std::function<Rules::MissionEndResult(PlayerModel&)>& rule) {
  auto result = std::make_shared<Rules::MissionEndResult>();
  const bool is_sent =
      Predict(std::move(command), [&](PlayerModel& player) { *result = rule(player); });
  return is_sent ? result : nullptr;
}

std::shared_ptr<Rules::MissionEndResult> SimulateMission(Uid mission) {
  Rules::MissionSimulateArgs args;
  args.MissionUid = mission;
  return PredictMission({"mission.simulate", std::move(args)}, [&](PlayerModel& player) {
    return Rules::SimulateMission(player, mission);
  });
}

std::shared_ptr<Rules::MissionEndResult> EndMission(Uid mission,
                                                    const Rules::BattleResult& battle) {
  Rules::MissionEndArgs args;
  args.MissionUid = mission;
  args.BattleResult = std::make_shared<Rules::BattleResult>(battle);
  return PredictMission({"mission.end", std::move(args)}, [&](PlayerModel& player) {
    return Rules::FinishMission(player, mission, battle);
  });
}

bool RegisterBattle(const Rules::BattleResult& battle) {
  Rules::BattleRegisterArgs args;
  args.MissionUid = battle.MissionUid;
  args.Stars = battle.Stars;
  args.Stats = battle.Stats;
  return Request({"battle.register", std::move(args)});
}

}  // namespace Vantor::PlayerMetaUtils
