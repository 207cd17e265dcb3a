#include <algorithm>
#include <filesystem>

#include "backend/args/account_args.h"
#include "backend/args/battle_args.h"
#include "backend/client/auth_helper.h"
#include "backend/records/auth_records.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "content/schema/economy_sheets.h"
#include "platform/system/crypto.h"
#include "platform/text/format.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/loot_rules.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/store_refresh.h"
#include "services/command_server/address_shares.h"
#include "services/command_server/alliances.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/command.h"
#include "services/command_server/matches.h"

namespace Vantor {

namespace {

using namespace TarvoShared;
using Corvane::Tarvo::CommandStatusCode;
using DateTimeUtils::ONE_DAY_MS;

/// Creates the id and the secret of a new player. Stores nothing; the account is created at the
/// first login.
Corvane::Tarvo::JsonGeneratePlayerResponse GeneratePlayer(
    Call& call, const Corvane::Tarvo::JsonGeneratePlayerCommand&) {
  const std::string id = Crypto::ToHex(Crypto::RandomBytes(12));
  return {id, call.Backend.Keys.GetPlayerSecret(id)};
}

/// Whether `GetAuthToken` accepts a device without the player's secret. This is only possible on
/// the backend's machine, with the option `AdoptsUnknown`. If the player is unknown, creates an
/// account. Accounts that were created in another way require the secret.
bool Adopts(Call& call, std::string_view id) {
  constexpr size_t kMaxIdLength = 64;
  if (!call.Backend.Options.AdoptsUnknown || !call.IsLocal || id.empty() ||
      id.size() > kMaxIdLength) {
    return false;
  }
  const std::optional<Account> account = Account::Find(call.Backend, id);
  if (!account) OpenAccount::Create(call.Backend, std::string(id), true);
  return !account || account->IsAdopted;
}

std::string GetAuthToken(Call& call, const Corvane::Tarvo::JsonGetAuthTokenCommand& args) {
  Backend& backend = call.Backend;
  const std::optional<int64_t> signed_at =
      backend.Keys.ReadRequestToken(View(args.RequestToken), View(args.PlayerId));
  // The signature's time may differ from the backend's by up to a day, because the clocks of
  // devices can be wrong. If a tester has changed the backend's time, any difference is allowed.
  const bool is_fresh =
      signed_at && (!backend.Clock.IsTrue() || (*signed_at > (call.Now - ONE_DAY_MS) / 1000 &&
                                                *signed_at < (call.Now + ONE_DAY_MS) / 1000));
  if (!is_fresh && !Adopts(call, View(args.PlayerId))) {
    backend.WriteLog(Format("The login of {0} from {1} was refused",
                            View(args.PlayerId).substr(0, 100), call.SenderAddress),
                     "", call.SenderAddress);
    throw Refusal(CommandStatusCode::SecurityAuthenticationFailed,
                  "The player is unknown, or the request is not signed with the player's secret");
  }
  return backend.Keys.CreateAuthToken(View(args.PlayerId), call.Now);
}

/// Deletes accounts that were created but never played. If such a player returns, a new account is
/// created and nothing is lost.
void ForgetUnused(Call& call) {
  Database& database = call.Backend.Database;
  for (const Database::Row& row :
       database.Run("SELECT player, time FROM new_accounts WHERE time < ? ORDER BY time LIMIT 10",
                    {call.Now - ONE_DAY_MS})) {
    const std::string& player = row.GetText("player");
    database.Run(
        "DELETE FROM accounts WHERE id = ?1 AND level = 1 AND login_time < ?2 AND "
        "NOT EXISTS (SELECT * FROM latest_actions WHERE player = ?1)",
        {player, row.GetInt("time") + DateTimeUtils::ONE_HOUR_MS});
    database.Run("DELETE FROM new_accounts WHERE player = ?", {player});
  }
}

void MakeAccount(Call& call) {
  constexpr int64_t kMaxOfAddress = 50;  // New accounts per network address and hour.
  constexpr uintmax_t kMinFreeBytes = 100 << 20;
  Backend& backend = call.Backend;
  const std::uintmax_t free_bytes = std::filesystem::space(backend.Folder.GetPath()).available;
  if (free_bytes < kMinFreeBytes) throw Exception("The disk is nearly full: no new accounts");
  if (!AddressShares::TryTake(call, "account", kMaxOfAddress,
                              call.Now + DateTimeUtils::ONE_HOUR_MS)) {
    constexpr const char* kReason = "Too many new accounts of one address";
    backend.ReportError(kReason, call.SenderAddress);
    throw ModelException(GameStatus::TooManyNewPlayers, kReason);
  }
  ForgetUnused(call);
  OpenAccount::Create(backend, call.PlayerId);
  backend.Database.Run("INSERT OR REPLACE INTO new_accounts (player, time) VALUES (?, ?)",
                       {call.PlayerId, call.Now});
  backend.WriteLog(Format("{0} is new, from {1}", call.PlayerId, call.SenderAddress));
}

void GrantLoginReward(PlayerModel& player, const Row& reward, SharedRandom& random) {
  if (!reward.Exists()) return;
  Redeem(player, RewardUtils::ResolveLootItems(reward.GetString(RewardsColumnId::ItemUid, ""),
                                               reward.GetInt(RewardsColumnId::Amount), random));
}

/// Grants two daily rewards: one for logins on consecutive days, and one for the number of days
/// with a login in this month.
void GrantLoginRewards(PlayerModel& player) {
  using Portway::Calendar;
  const auto get_date = [&](int64_t time) {
    return DateTimeUtils::GetCalendarFromDate(DateTime::FromUnixMilliseconds(time),
                                              player.TimeZoneOffset);
  };
  const int64_t last_time = std::exchange(player.LastDailyLoginRewardTimestamp, GetNow());
  const Calendar today = get_date(GetNow());
  const Calendar last_day = get_date(last_time);
  const int64_t yesterday =
      DateTimeUtils::GetDateAtBeginningOfDay(GetNow(), player.TimeZoneOffset) - ONE_DAY_MS;
  const bool is_same_month = last_day.Get(Calendar::Month) == today.Get(Calendar::Month) &&
                             last_day.Get(Calendar::Year) == today.Get(Calendar::Year);
  player.ConsecutiveLiveDays = (last_time >= yesterday ? player.ConsecutiveLiveDays : 0) + 1;
  player.LiveDaysThisMonth = (is_same_month ? player.LiveDaysThisMonth : 0) + 1;
  player.PlayerMonthRewardStartDay = RewardUtils::CalculateMonthlyRewardStartDay(
      today, today, last_day, player.PlayerMonthRewardStartDay);

  const auto get_row = [](const std::string& uid) -> const Row& {
    return GetContent().GetRow(SheetId::Rewards, uid);
  };
  SharedRandom random = RewardUtils::GetLootRandom();
  GrantLoginReward(
      player, get_row(RewardUtils::ConstructWeeklyRewardUid(player.ConsecutiveLiveDays)), random);
  const int32_t day = player.LiveDaysThisMonth + player.PlayerMonthRewardStartDay - 1;
  const Row& of_this_month = get_row(RewardUtils::ConstructMonthlyRewardUid(
      static_cast<int32_t>(today.Get(Calendar::Month)), day));
  const Row& usual = get_row(RewardUtils::ConstructMonthlyRewardUid(-1, day));
  GrantLoginReward(player, of_this_month.Exists() ? of_this_month : usual, random);
}

template <class Result>
Result DescribeContent(const Backend& backend) {
  Result result;
  result.ManifestVersion = backend.ManifestVersion;
  result.ManifestPath = Constants::CONTENT_MANIFEST;
  result.ContentBaseUrl = backend.Options.ContentUrl;
  result.Patches.emplace();
  for (const std::string patch : Constants::DEFAULT_PATCHES) {
    result.Patches->emplace_back(Constants::PATCHES_SUBDIR + ("/" + patch));
  }
  return result;
}

void AddTimeMessage(Call& call, const char* channel, const char* key, int64_t time) {
  Corvane::Tarvo::JsonObject message;
  message.Add(key, time);
  call.AddMessage(channel, std::move(message));
}

void KeepAlive(Call& call, const PlayerIdArgs&) {
  AddTimeMessage(call, "keepAlive", "keepAliveTime", call.Now);
}

LoginResult Login(Call& call, const LoginArgs& args) {
  Require(args.TimeZoneOffset >= -12 && args.TimeZoneOffset <= 14, GameStatus::InvalidArgument,
          "There is no such time zone");
  std::optional<Account> found = Account::Find(call.Backend, call.PlayerId);
  if (!found) {
    MakeAccount(call);
    found = Account::Find(call.Backend, call.PlayerId);
  }
  // A game that stays open logs in again each day. That must not end the newer session of another
  // device.
  call.RequireLatestLogin(*found);
  if (!call.LoginTime) {
    call.Backend.Database.Run(
        "INSERT OR REPLACE INTO started_games (player, content) VALUES (?, ?)",
        {call.PlayerId, int64_t{call.Backend.ManifestVersion}});
  }
  OpenAccount& account = call.Account.emplace(call.Backend, std::move(*found), call.Now);
  PlayerModel& player = *account.Player;
  ForgetTheFuture(player);
  UpdateTimeZoneOffset(player, args.TimeZoneOffset);

  auto result = DescribeContent<LoginResult>(call.Backend);
  result.HasLoginRewards = RewardUtils::CanGrantDailyLoginRewards(
      player.LastDailyLoginRewardTimestamp, player.TimeZoneOffset);
  if (result.HasLoginRewards) {
    GrantLoginRewards(player);
    account.LoginsToday = 0;
  }
  AutoRefreshAllStoresAsNeeded(player);
  // Usually the home screen refreshes the operations, but new players fight a battle first.
  if (player.DailyOperations->ExpireTimestamp == 0) RefreshOperations(player);
  // The player may have closed the game before it could request a match's result.
  Matches::BookMissed(call);
  ArenaEvents::CloseEndedEvent(call.Backend, account);

  result.PlayerModel = account.Player;
  result.PlatformManifestPath = Constants::PLATFORM_CONTENT_MANIFEST;
  result.LastLoginTime = DateTime::FromUnixMilliseconds(account.LoginTime);
  result.DailyLoginCount = ++account.LoginsToday;
  result.GuildInfo = Alliances::GetInfo(call.Backend, account.Id);
  result.BattleToken = call.Backend.Keys.GetBattleToken(account.Id);
  // Each session must have a different login time, even if the clock was stopped for a test.
  const bool is_taken = account.LoginTime >= call.Now && account.LoginTime < call.Now + 1000;
  account.LoginTime = is_taken ? account.LoginTime + 1 : call.Now;
  AddTimeMessage(call, "login", "loginTime", account.LoginTime);
  KeepAlive(call, args);
  return result;
}

GetClientSettingsResult GetClientSettings(Call& call, const PlayerIdArgs&) {
  GetClientSettingsResult result = call.Backend.ClientSettings;
  // Later settings override earlier ones. The address of the chat server comes first, so that
  // testers can override it.
  result.Settings->insert(result.Settings->begin(),
                          std::make_shared<ClientSetting>(ClientSetting{
                              std::string(Settings::GetName(&Settings::RelayChatServer)),
                              call.Backend.Options.ChatServer}));
  return result;
}

BattleInitResult InitBattleServer(Call& call, const BattleInitArgs&) {
  return DescribeContent<BattleInitResult>(call.Backend);
}

}  // namespace

Commands GetLoginCommands() {
  using enum Sender;
  namespace AuthUtils = Corvane::Tarvo::AuthUtils;
  return {
      {AuthUtils::AUTH_GENERATE_PLAYER_END_POINT, Anybody, GeneratePlayer},
      {AuthUtils::AUTH_GET_TOKEN_END_POINT, Anybody, GetAuthToken},
      {"player.login", Device, Login},
      {"player.keepAlive", Player, KeepAlive},
      {"player.getClientSettings", Player, GetClientSettings},
      {"external2.battle.init", BattleServer, InitBattleServer},
  };
}

}  // namespace Vantor
