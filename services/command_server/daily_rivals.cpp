#include "services/command_server/daily_rivals.h"

#include <algorithm>
#include <utility>

#include "player_model/context/game_constants.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "services/command_server/account.h"
#include "services/command_server/alliances.h"
#include "services/command_server/backend.h"
#include "shared_support/integers.h"

namespace Vantor {

using namespace TarvoShared;

namespace {

/// The result of the player's previous daily rivalry, as stored in `DailyRival::PreviousStatus`.
enum class RivalryOutcome : int32_t { Victory = 1, Draw, Defeat };

int32_t CountWinsOfRival(Backend& backend, const DailyRival& rivalry) {
  return static_cast<int32_t>(backend.Database.GetInt(
      "SELECT count(*) FROM arena_wins WHERE player = ? AND time >= ? AND time < ?",
      {View(rivalry.DailyRivalId), rivalry.Timestamp, rivalry.EndTimestamp}));
}

/// Determines the result of a finished rivalry. Returns false for a defeat.
bool DecideRivalry(Backend& backend, DailyRival& rivalry) {
  using enum RivalryOutcome;
  const int32_t rival_wins = CountWinsOfRival(backend, rivalry);
  const int32_t wins = std::exchange(rivalry.Wins, 0);
  const RivalryOutcome outcome = wins == 0 || wins < rival_wins ? Defeat
                                 : wins == rival_wins           ? Draw
                                                                : Victory;
  rivalry.DailyRivalId.reset();
  // An unclaimed reward can only be claimed while the result that earned it is stored.
  if (outcome == Defeat && rivalry.HasReward()) return false;
  rivalry.PreviousStatus = static_cast<int32_t>(outcome);
  rivalry.PreviousTimestamp = rivalry.Timestamp;
  rivalry.PreviousOpponentWins = rival_wins;
  rivalry.PreviousWins = wins;
  if (outcome == Defeat) return false;
  // If an earlier reward wasn't claimed yet, this one is added to it.
  rivalry.Reward = Portway::SharedUtils::AddSaturated(rivalry.Reward, rivalry.NextReward);
  rivalry.PreviousVictoryTimestamp =
      std::max(rivalry.EndTimestamp, rivalry.LastClaimedRewardTimestamp + 1);
  return true;
}

void BeginRivalry(Backend& backend, const Account& account) {
  const PlayerModel& player = *account.Player;
  const int32_t unlock_level = ConstantUtils::Get(GameConstants::DAILY_RIVAL_UNLOCK_LEVEL);
  if (player.GetAccountLevel() < unlock_level) return;
  const auto find_nearest = [&](int32_t lowest_level) {
    return backend.Database.Run(
        "SELECT id FROM accounts WHERE id != ? AND level >= ? ORDER BY abs(rating - ?), id LIMIT 1",
        {account.Id, lowest_level, player.Arena->GetRating()});
  };
  auto nearest = find_nearest(unlock_level);
  // Beginners are only chosen if there is nobody else. They have no daily rivalries themselves, and
  // there can be very many of them.
  if (nearest.empty()) nearest = find_nearest(0);
  if (nearest.empty()) return;
  DailyRival& rivalry = *player.DailyRival;
  rivalry.DailyRivalId = nearest[0].GetText("id");
  rivalry.Timestamp = GetNow();
  rivalry.EndTimestamp = RewardUtils::GetNextDailyLoginRewardTime(player.TimeZoneOffset);
  rivalry.NextReward = Portway::SharedUtils::MultiplySaturated(
      player.GetAccountLevel(), ConstantUtils::Get(GameConstants::DAILY_RIVAL_REWARD_MULTIPLIER));
}

}  // namespace

void DailyRivals::CountWin(Backend& backend, OpenAccount& account) {
  // How long wins are stored. A rivalry is only decided when the player returns to the game, and
  // the rival's wins are needed for that.
  constexpr int64_t kMemory = 90 * DateTimeUtils::ONE_DAY_MS;
  backend.Database.Run("INSERT INTO arena_wins (player, time) VALUES (?, ?)",
                       {account.Id, GetNow()});
  backend.Database.Run("DELETE FROM arena_wins WHERE player = ? AND time < ?",
                       {account.Id, GetNow() - kMemory});
  Alliances::CountWin(backend, account.Id);
  DailyRival& rivalry = *account.Player->DailyRival;
  if (rivalry.DailyRivalId && GetNow() < rivalry.EndTimestamp) rivalry.IncrementWins();
}

GetDailyRivalOpponentResults DailyRivals::Update(Backend& backend, OpenAccount& account) {
  DailyRival& rivalry = *account.Player->DailyRival;
  GetDailyRivalOpponentResults result;
  result.DailyRival = account.Player->DailyRival;
  if (rivalry.IsOver(GetNow())) {
    result.PreviousStatusChanged = true;
    result.DidBeatDailyRival = DecideRivalry(backend, rivalry);
    if (result.DidBeatDailyRival) TrackOperation(*account.Player, OperationTypes::BEAT_DAILY_RIVAL);
  }
  std::optional<Account> rival = Account::Find(backend, View(rivalry.DailyRivalId));
  if (!rival) {
    // The player has no rival now, or the rival's account was deleted because it was never used.
    BeginRivalry(backend, account);
    rival = Account::Find(backend, View(rivalry.DailyRivalId));
  }
  if (rival) {
    result.PlayerUid = rival->Id;
    result.PlayerName = rival->Player->AccountDetails->Name;
    result.AvatarUid = rival->Player->AccountDetails->CurrentAvatar;
    result.Level = rival->Player->GetAccountLevel();
    result.Wins = CountWinsOfRival(backend, rivalry);
  }
  return result;
}

ClaimDailyRivalRewardResults DailyRivals::Claim(OpenAccount& account) {
  DailyRival& rivalry = *account.Player->DailyRival;
  ClaimDailyRivalRewardResults result;
  result.DailyRival = account.Player->DailyRival;
  if (!rivalry.HasReward()) return result;
  result.Rewards = std::exchange(rivalry.Reward, 0);
  rivalry.LastClaimedRewardTimestamp = std::max(GetNow(), rivalry.PreviousVictoryTimestamp);
  const std::string_view item = ConstantUtils::Get(GameConstants::DAILY_RIVAL_REWARD_UID);
  if (result.Rewards > 0 && !item.empty()) AddResource(*account.Player, item, result.Rewards);
  return result;
}

}  // namespace Vantor
