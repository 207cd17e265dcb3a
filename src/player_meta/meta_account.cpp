#include "backend/args/account_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/login_results.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/sheet_id.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "platform/system/preferences.h"
#include "player_meta/meta_support.h"
#include "player_model/game_status.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/tutorial_ids.h"

namespace Vantor::PlayerMetaUtils {

std::string GetName(bool raw) {
  const std::string name = GetPlayer()->AccountDetails->Name.value_or("");
  return raw || !name.empty() ? name : Service::GetLang().Get(StringId::DEFAULT_PLAYER_NAME);
}

std::string GetCurrentAvatar(bool raw) {
  std::string avatar = GetPlayer()->AccountDetails->CurrentAvatar.value_or("");
  if (!raw && avatar.empty()) avatar = Rules::ConstantUtils::Get(GameConstants::DEFAULT_AVATAR_ID);
  return avatar;
}

Uids GetUnlockedAvatars() { return ToUids(GetPlayer()->AccountDetails->UnlockedAvatars); }
int32_t GetLevel() { return GetPlayer()->AccountDetails->Level; }
int32_t GetXp() { return GetPlayer()->AccountDetails->Xp; }
double GetTimeZoneOffset() { return GetPlayer()->TimeZoneOffset; }

bool AreLoginRewardsDue() {
  UpdateTime();
  return Rules::RewardUtils::CanGrantDailyLoginRewards(GetPlayer()->LastDailyLoginRewardTimestamp,
                                                       GetTimeZoneOffset());
}

bool LogInAgain() {
  return Debug::Guard([] {
    UpdateTime();
    PlayerCommandUtils::GetClient().LogInAgain();
  });
}

int32_t GetPlayerMonthRewardStartDay() { return GetPlayer()->PlayerMonthRewardStartDay; }
int32_t GetPlayerConsecutiveLiveDays() { return GetPlayer()->ConsecutiveLiveDays; }
int32_t GetPlayerLiveDaysThisMonth() { return GetPlayer()->LiveDaysThisMonth; }

int64_t GetPlayerLastDailyCrateRedeemedTimestamp() {
  return GetPlayer()->LastDailyCrateRedeemedTimestamp;
}

int64_t GetPlayerLastEnergyRewardsRedeemedTimestamp() {
  return GetPlayer()->LastEnergyRewardsRedeemedTimestamp;
}

// Name and avatar

static void OnAccountDetailsChanged(Reply& reply) {
  switch (static_cast<Rules::GameStatus>(reply.GetStatus())) {
    case Rules::GameStatus::Ok:
    case Rules::GameStatus::Unsynchronized:
      break;
    case Rules::GameStatus::FailedToValidateReservedWord:
      return SendClientEvent(EventId::AccountDisplayNameRejectedBadWord);
    case Rules::GameStatus::FailedToUpdateDisplayName:
      return SendClientEvent(EventId::AccountDisplayNameRejected);
    case Rules::GameStatus::FailedToUpdateAvatar:
      return SendClientEvent(EventId::AccountAvatarImageRejected);
    default:
      return;
  }
  const auto& asked = *reply.GetArgs<Rules::AccountSettingsArgs>();
  const auto details = GetPlayer()->AccountDetails;
  const bool has_avatar = !View(asked.Avatar).empty();
  const bool has_name = !View(asked.Name).empty();
  // Sets avatar and name before any event: observers may send commands, whose checksum covers both.
  if (has_avatar) Rules::UpdateAvatar(*details, *asked.Avatar);
  if (has_name) Rules::UpdateDisplayName(*details, asked.Name);
  if (has_avatar) SendClientEvent(EventId::AccountAvatarImageChanged);
  if (has_name) SendClientEvent(EventId::AccountDisplayNameChanged);
}

bool UpdateAccountDetails(std::string_view display_name, Uid avatar) {
  using enum Rules::GameStatus;
  Rules::AccountSettingsArgs args;
  args.Name = display_name;
  args.Avatar = avatar;
  return Request({.Suffix = "account.update",
                  .Args = std::move(args),
                  .OnReply = OnAccountDetailsChanged,
                  .IsBlocking = true,
                  .Expected = {static_cast<int32_t>(FailedToValidateReservedWord),
                               static_cast<int32_t>(FailedToUpdateDisplayName),
                               static_cast<int32_t>(FailedToUpdateAvatar)}});
}

// Tutorials

bool HasCompletedTutorial(Uid tutorial) {
  return Settings::GetInstance().IsTutorialDisabled ||
         Rules::HasCompletedTutorial(*GetPlayer(), tutorial);
}

bool HasCompletedFue() { return HasCompletedTutorial(TutorialIds::INITIAL_FUE_LAST_STEP); }

bool HasCompletedFullTutorial() {
  // Buttons of dialogs also call this after the login and before the content is loaded.
  if (!HasPlayer() || Service::GetContentDatabase().GetRows(SheetId::GameConstants).empty()) {
    return false;
  }
  const Uid last = Rules::ConstantUtils::Get(GameConstants::PLAYER_LAST_TUTORIAL_STEP);
  if (!last.empty()) return HasCompletedTutorial(last);
  Debug::LogError(
      "The last tutorial step is empty or null! Please check the CMS value in GameConstants.");
  return false;
}

static void CompleteTutorialNow(Uid tutorial, const std::function<void(Reply*)>& on_complete) {
  constexpr const char* kTutorialKeyPrefix = "tut_";
  if (Rules::HasCompletedTutorial(*GetPlayer(), tutorial)) {
    if (on_complete) on_complete(nullptr);
    return;
  }
  Rules::TutorialArgs args;
  args.TutorialUid = tutorial;
  PlayerCommand command{"tutorial.complete", std::move(args)};
  if (on_complete) {
    command.OnReply = [on_complete](Reply& reply) { on_complete(&reply); };
  }
  PlayerCommandUtils::PredictOrThrow(
      std::move(command), [&](PlayerModel& player) { Rules::CompleteTutorial(player, tutorial); });
  Preferences::SetInt(kTutorialKeyPrefix + std::string(tutorial), 1);
  Preferences::Save();
  SendClientEvent(EventId::TutorialCompleted, Boxed(std::string(tutorial)));
}

void CompleteTutorial(Uid tutorial, std::function<void(Reply*)> on_complete) {
  PlayerCommandUtils::GetClient().CallPotentiallyPostponedAction(
      [tutorial = std::string(tutorial), on_complete = std::move(on_complete)] {
        CompleteTutorialNow(tutorial, on_complete);
      });
}

// Questions and hints that the player has seen

bool CanAskToRateGame() { return Rules::CanAskToRateGame(*GetPlayer()); }

bool AskToRateGame(bool said_yes) {
  Rules::AskToRateTheGameArgs args;
  args.SaidYes = said_yes;
  return Predict({"askToRateTheGame", std::move(args)},
                 [&](PlayerModel& player) { Rules::AskToRateGame(player, said_yes); });
}

bool MarkAsSeen(std::string_view key, bool is_seen) {
  Rules::SeenArgs args;
  args.Seeable = key;
  args.IsSeen = is_seen;
  return Predict({"markSeen", std::move(args)},
                 [&](PlayerModel& player) { Rules::MarkSeen(player, key, is_seen); });
}

bool HasSeenAllianceCrateEventActive() {
  return Rules::HasSeen(*GetPlayer(), Rules::Seeable::GUILD_CRATE_EVENT_ACTIVE);
}

bool MarkAllianceCrateEventActiveAsSeen() {
  return MarkAsSeen(Rules::Seeable::GUILD_CRATE_EVENT_ACTIVE, true);
}

bool HasSeenAllianceCrateReady() {
  return Rules::HasSeen(*GetPlayer(), Rules::Seeable::GUILD_CRATE_READY);
}

bool MarkAllianceCrateReadyAsSeen() { return MarkAsSeen(Rules::Seeable::GUILD_CRATE_READY, true); }

int64_t LastSeenAllianceMessages() {
  return Rules::LastSeen(*GetPlayer(), Rules::Seeable::GUILD_MESSAGES);
}

bool MarkAllianceMessagesAsSeen(bool is_seen) {
  return MarkAsSeen(Rules::Seeable::GUILD_MESSAGES, is_seen);
}

bool GetClientSettings(std::function<void(const Rules::GetClientSettingsResult&)> callback) {
  const auto on_reply = [callback = std::move(callback)](Reply& reply) {
    callback(*TakeResult<Rules::GetClientSettingsResult>(reply));
  };
  return Request({.Suffix = "getClientSettings", .OnReply = on_reply});
}

}  // namespace Vantor::PlayerMetaUtils
