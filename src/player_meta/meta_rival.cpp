#include "backend/results/daily_rival_results.h"
#include "game/event_observers.h"
#include "game/payloads/menu_payloads.h"
#include "player_meta/meta_support.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"

namespace Vantor::PlayerMetaUtils {

int32_t GetDailyRivalWins() { return GetPlayer()->DailyRival->Wins; }
int32_t GetDailyRivalPreviousWins() { return GetPlayer()->DailyRival->PreviousWins; }
int32_t GetDailyRivalPreviousOpponentWins() {
  return GetPlayer()->DailyRival->PreviousOpponentWins;
}
int64_t GetDailyRivalEndTimestamp() { return GetPlayer()->DailyRival->EndTimestamp; }
int32_t GetDailyRivalPreviousStatus() { return GetPlayer()->DailyRival->PreviousStatus; }
int64_t GetDailyRivalLastClaimedRewardTimestamp() {
  return GetPlayer()->DailyRival->LastClaimedRewardTimestamp;
}
int64_t GetDailyRivalPreviousVictoryTimestamp() {
  return GetPlayer()->DailyRival->PreviousVictoryTimestamp;
}
int32_t GetDailyRivalReward() { return GetPlayer()->DailyRival->Reward; }

static void ReplaceRival(PlayerModel& player, const std::shared_ptr<Rules::DailyRival>& rival) {
  player.DailyRival = rival ? rival : std::make_shared<Rules::DailyRival>();
}

void ProcessDailyRivalResult(const std::shared_ptr<Rules::GetDailyRivalOpponentResults>& result) {
  const auto player = GetPlayer();
  ReplaceRival(*player, result->DailyRival);
  if (result->DidBeatDailyRival) {
    Rules::TrackOperation(*player, Rules::OperationTypes::BEAT_DAILY_RIVAL);
  }
  if (View(result->PlayerUid).empty()) return;
  DailyRivalOpponentInfo opponent;
  opponent.Name = View(result->PlayerName);
  opponent.AvatarUid = View(result->AvatarUid);
  opponent.Level = result->Level;
  opponent.Wins = result->Wins;
  opponent.DidStatusChange = result->PreviousStatusChanged;
  SendClientEvent(EventId::DailyRivalOpponentInfoReceived, opponent);
}

bool GetDailyRivalOpponent(Callback callback) {
  return Fetch("arena.getDailyRivalOpponent", ProcessDailyRivalResult, std::move(callback));
}

static void ProcessRivalReward(const std::shared_ptr<Rules::ClaimDailyRivalRewardResults>& result) {
  const auto player = GetPlayer();
  ReplaceRival(*player, result->DailyRival);
  if (result->Rewards > 0) {
    const Uid item = Rules::ConstantUtils::Get(GameConstants::DAILY_RIVAL_REWARD_UID);
    if (!item.empty()) Rules::AddResource(*player, item, result->Rewards);
    FlushEvents();
  }
  if (result->DidBeatDailyRival) {
    Rules::TrackOperation(*player, Rules::OperationTypes::BEAT_DAILY_RIVAL);
  }
}

bool ClaimDailyRivalRewards() { return Fetch("arena.claimDailyRival", ProcessRivalReward, {}); }

}  // namespace Vantor::PlayerMetaUtils
