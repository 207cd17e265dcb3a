/*
 * Applies the rules for the account's own data: name, avatars, experience, time zone, things seen,
 * tutorials and the question whether to rate the game. Checks that throw run before the first
 * write to the account. Times are in milliseconds from `GetNow`, and 0 marks something that has
 * not been seen or rated. Validators such as `ValidateAvatar` and `ValidateAccountXp` repeat the
 * checks of the changing functions without changing anything, and `CanAskToRateGame` decides how
 * `AskToRateGame` treats an answer.
 */
#include "player_model/rules/account_rules.h"

#include "content/schema/characters_sheets.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/name_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/tutorial_ids.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Portway::SharedUtils::AddSaturated;
using Portway::SharedUtils::AddWrapped;
using Portway::SharedUtils::Saturate;

// Within a year of the last question, the player can be asked again at 0, 1 or 2 counted refusals,
// but not at 3.
static constexpr int32_t kMaxRefusalsToRate = 3;

void UpdateDisplayName(AccountDetails& account, const OptionalText& name) {
  const auto require = [](bool is_valid, const char* problem) {
    if (!is_valid) throw FatalException(GameStatus::FailedToUpdateDisplayName, problem);
  };
  // Must come first, since the next two checks dereference the name.
  require(name.has_value(), "Can't set empty display name!");
  require(MetadataUtils::IsAccountNameLengthValid(*name), "Display name has an invalid length");
  require(MetadataUtils::IsAccountNameValid(*name), "Display name contains invalid characters");
  account.Name = name;
}

void ValidateAvatar(std::string_view avatar) {
  if (avatar.empty()) {
    throw FatalException(GameStatus::FailedToUpdateAvatar, "Avatar UID is empty!");
  }
  if (!GetContent().HasUid(SheetId::Avatars, avatar)) {
    throw FatalException(GameStatus::FailedToUpdateAvatar,
                         "Avatar doesn't exist: " + std::string(avatar));
  }
}

static bool IsAvatarUnlocked(const AccountDetails& account, std::string_view avatar) {
  return Contains(account.UnlockedAvatars, avatar);
}

void UpdateAvatar(AccountDetails& account, std::string_view avatar) {
  // An unknown uid is a `FatalException`, while a known avatar that the player lacks is a
  // `ModelException`.
  ValidateAvatar(avatar);
  if (!IsAvatarUnlocked(account, avatar)) {
    throw ModelException(GameStatus::FailedToUpdateAvatar,
                         "Avatar not unlocked yet: " + std::string(avatar));
  }
  account.CurrentAvatar = avatar;
}

void UnlockAvatar(AccountDetails& account, std::string_view avatar) {
  ValidateAvatar(avatar);
  // The test keeps the list free of duplicates, so unlocking an avatar twice is harmless.
  if (!IsAvatarUnlocked(account, avatar)) account.UnlockedAvatars.emplace_back(avatar);
}

/// The experience that the account needs for the next level.
static int32_t GetXpNeeded(const AccountDetails& account) {
  const Pellix::Row& row = GetAccountLevelRow(account.Level);
  if (row.Exists()) return row.GetInt(AccountLevelColumnId::Xp);
  throw FatalException(GameStatus::MetaInconsistent,
                       "Account level not found: " + std::to_string(account.Level));
}

void ValidateAccountXp(const AccountDetails& account) {
  // Both results are dropped. The calls are made for their exceptions, so that a caller can find
  // out before it changes anything else.
  GetXpNeeded(account);
  ConstantUtils::Get(GameConstants::ACCOUNT_XP_EARNED_PER_CHAR);
}

void IncrementAccountXp(PlayerModel& player) {
  AccountDetails& account = *player.AccountDetails;
  // Read before the level changes: the cost belongs to the level that the account is leaving.
  const int32_t needed = GetXpNeeded(account);
  const int32_t gain = ConstantUtils::Get(GameConstants::ACCOUNT_XP_EARNED_PER_CHAR);
  if (gain > 0) PostUpdate(PlayerModelUpdateType::AddedAccountXP);
  // A sum above the range of `int32_t` stays at the maximum.
  account.Xp = AddSaturated(account.Xp, gain);
  const int32_t next = AddWrapped(account.Level, 1);
  // At the last level of the content the experience goes on growing, but the level stays.
  if (account.Xp < needed || !GetAccountLevelRow(next).Exists()) return;
  account.Level = next;
  // The rest carries over: with 90 experience, a gain of 30 and 100 needed, the account rises one
  // level and keeps 20. The subtraction is done in 64 bits so that it cannot overflow.
  account.Xp = Saturate(int64_t{account.Xp} - needed);
  PostUpdate(PlayerModelUpdateType::IncreasedAccountLevel);
  // Passes the level reached, not a step of one.
  SetOperationProgress(player, OperationTypes::REACH_PLAYER_ACCOUNT_LEVEL, account.Level);
}

void UpdateTimeZoneOffset(PlayerModel& player, double offset) {
  const int64_t throttle =
      ConstantUtils::Get(GameConstants::TIME_ZONE_SYNC_THROTTLE_HOURS) * DateTimeUtils::ONE_HOUR_MS;
  // With a throttle of 12 hours, a change 5 hours after the last one is dropped silently. Dropped
  // calls leave the timestamp alone, so they don't prolong the wait.
  if (DateTimeUtils::GetElapsed(player.TimeZoneChangeTimestamp) < throttle) return;
  player.TimeZoneOffset = offset;
  player.TimeZoneChangeTimestamp = GetNow();
}

void ForgetTheFuture(PlayerModel& player) {
  const int64_t now = GetNow();
  const int64_t tomorrow = now + DateTimeUtils::ONE_DAY_MS;
  // Lowers times that are later than `latest` and never raises one, so a 0 stays 0.
  const auto limit = [](int64_t latest, auto&... times) {
    ((times = std::min(times, latest)), ...);
  };
  limit(now, player.TimeZoneChangeTimestamp, player.LastDailyCrateRedeemedTimestamp,
        player.LastDailyLoginRewardTimestamp, player.LastEnergyRewardsRedeemedTimestamp,
        player.LastTimeAskedToRateGame, player.DailyRival->Timestamp);
  // These times may rightly lie ahead, so they get a day of leeway instead of being cut to now.
  limit(tomorrow, player.NextCharacterRefreshTime, player.DailyOperations->ExpireTimestamp,
        player.DailyRival->EndTimestamp);
  for (const auto& [uid, character] : player.Characters) {
    limit(tomorrow, character->NextRewardEligibleTimestamp);
  }
  for (const auto& [uid, store] : player.Store->PurchaseHistory) limit(now, store->LastRefreshTime);
  for (const auto& [uid, mission] : player.Campaign->MissionResults) {
    limit(now, mission->LastSimTime);
  }
  for (const auto& [key, seeable] : player.Seeables) limit(now, seeable->Timestamp);
}

bool HasSeen(const PlayerModel& player, std::string_view key) {
  const auto* seeable = player.Seeables.Find(key);
  // `Find` gives a pointer to the shared pointer, hence the double dereference. A key without an
  // entry counts as unseen.
  return seeable && (*seeable)->IsSeen;
}

int64_t LastSeen(const PlayerModel& player, std::string_view key) {
  const auto* seeable = player.Seeables.Find(key);
  return seeable ? (*seeable)->Timestamp : 0;
}

void MarkSeen(PlayerModel& player, std::string_view key, bool is_seen) {
  // The entry is created even when the key is being marked as unseen.
  if (!player.Seeables.ContainsKey(key)) player.Seeables.Add(key, std::make_shared<Seeable>());
  Seeable& seeable = *player.Seeables.Get(key);
  seeable.IsSeen = is_seen;
  // Resetting the time to 0 keeps `LastSeen` in step with `IsSeen`.
  seeable.Timestamp = is_seen ? GetNow() : 0;
}

bool HasCompletedTutorial(const PlayerModel& player, std::string_view tutorial) {
  return Contains(player.CompletedTutorials, tutorial);
}

void CompleteTutorial(PlayerModel& player, std::string_view tutorial) {
  if (!HasCompletedTutorial(player, tutorial)) player.CompletedTutorials.emplace_back(tutorial);
}

bool HasCompletedFue(const PlayerModel& player) {
  return HasCompletedTutorial(player, TutorialIds::INITIAL_FUE_LAST_STEP);
}

static bool WasAskedToRateThisYear(const PlayerModel& player) {
  return DateTimeUtils::GetElapsed(player.LastTimeAskedToRateGame) < DateTimeUtils::ONE_YEAR_MS;
}

bool CanAskToRateGame(const PlayerModel& player) {
  // A player who has rated is never asked again. For the others the count of refusals matters only
  // within a year of the last question.
  return player.RatedGameTimestamp == 0 && HasCompletedFue(player) &&
         (!WasAskedToRateThisYear(player) ||
          player.TimesAskedToRateGameSinceLastYear < kMaxRefusalsToRate);
}

void AskToRateGame(PlayerModel& player, bool said_yes) {
  if (!CanAskToRateGame(player)) {
    if (WasAskedToRateThisYear(player)) return;
    // Reached only if the last question is at least a year old and the player has already rated or
    // not finished the guided hour. The answer is then recorded as the first of a new count.
    player.TimesAskedToRateGameSinceLastYear = 0;
  }
  const int64_t now = GetNow();
  player.LastTimeAskedToRateGame = now;
  if (said_yes) {
    player.RatedGameTimestamp = now;
  } else {
    // The third refusal brings the count to 3 and ends the questions for a year. A refusal after
    // that year makes it 4, so the next wait is a year again.
    player.TimesAskedToRateGameSinceLastYear++;
  }
}

}  // namespace Vantor::TarvoShared
