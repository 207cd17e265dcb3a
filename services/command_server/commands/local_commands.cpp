/*
 * Gives testers commands to inspect and change accounts and the state of the backend. One group
 * acts on the backend as a whole: its clock, faults, client settings, director answer and the
 * growth kept for new accounts. The other loads the account of the player in the arguments. Cheats
 * put it into the call's account slot and run a rule from PlayerCheatsUtils on its player model,
 * mostly through the Cheat template, or through a small handler where the arguments need more
 * preparation.
 */
#include <utility>

#include "backend/args/account_args.h"
#include "backend/args/arena_args.h"
#include "backend/args/character_args.h"
#include "backend/args/store_args.h"
#include "backend/results/cheat_results.h"
#include "content/schema/sheet_id.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/date_time_utils.h"
#include "services/command_server/command.h"
#include "services/command_server/commands/rule_command.h"
#include "shared_support/dates.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

// Refuses an unknown player instead of creating an account, so a mistyped id leaves no new account
// behind.
Account RequireAccount(Call& call, const OptionalText& id) {
  std::optional<Account> account = Account::Find(call.Backend, View(id));
  Require(account.has_value(), GameStatus::PlayerNotFound, "There is no such player");
  return std::move(*account);
}

PlayerModel GetAccount(Call& call, const PlayerIdArgs& args) {
  // Returns a copy of the model, since the loaded account is a temporary that ends with this
  // statement. The call's account slot stays untouched.
  return *RequireAccount(call, args.PlayerId).Player;
}

void Grow(Call& call, const GrowArgs& args) {
  if (args.Items) {
    // Checks all items before anything is changed, so one unknown item refuses the whole command
    // and no part of it is applied.
    for (const auto& [item, amount] : *args.Items) {
      Require(call.Backend.Content.HasUid(SheetId::InventoryItems, item),
              GameStatus::InvalidArgument, Format("There is no item \"{0}\"", item));
    }
  }
  if (args.PlayerId) {
    call.Account.emplace(call.Backend, RequireAccount(call, args.PlayerId), call.Now).Grow(args);
  } else {
    // Without a player, the arguments are kept in the backend and replace those of an earlier
    // command.
    call.Backend.NewAccounts = args;
  }
}

void SetClock(Call& call, const SetClockArgs& args) {
  // The offset is added to the given date, or to the time of this command if there is none.
  const int64_t time = args.Date ? Portway::SharedUtils::ParseEpoch(*args.Date) : call.Now;
  // The seconds are widened before the multiplication: 30 days are 2,592,000 seconds, and their
  // 2,592,000,000 milliseconds do not fit into a signed 32-bit number.
  call.Backend.Clock.Set(time + int64_t{args.PlusSeconds} * 1000);
}

void Fail(Call& call, const FailArgs& args) {
  const std::string_view action = View(args.Action);
  // "director" is accepted by name, without a lookup among the commands. Anything else must be a
  // registered command, and the kind must be a name in the table of FaultKind.
  Require(
      (action == "director" || FindCommand(action)) && EnumTable<FaultKind>::Find(View(args.Kind)),
      GameStatus::InvalidArgument, "A fault needs a command that there is, and a kind");
  // There is one entry per action, so a second fault for the same action replaces the first.
  call.Backend.Faults[*args.Action] = args;
}

void SetClientSettings(Call& call, const GetClientSettingsResult& settings) {
  // Replaces the whole list. A missing list becomes an empty one, because GetClientSettings
  // inserts into the list without checking that it exists.
  call.Backend.ClientSettings.Settings = settings.Settings.value_or(RecordList<ClientSetting>());
}

void SetDirector(Call& call, const Tarvo::DirectorResult& wanted) {
  // Takes over just these three fields; anything else in the wanted result is ignored.
  Tarvo::DirectorResult& director = call.Backend.Director;
  director.ShouldForceUpdate = wanted.ShouldForceUpdate;
  director.IsGameDown = wanted.IsGameDown;
  director.GameDownMessage = wanted.GameDownMessage;
}

// Cheats for testers. They change the account of the player in the arguments.

PlayerModel& Open(Call& call, const PlayerIdArgs& args) {
  // Puts the account into the call's slot, replacing one that is already there. The reference
  // leads to the player of that account, so a handler opens it once and finishes its work before
  // the slot changes again.
  return *call.Account.emplace(call.Backend, RequireAccount(call, args.PlayerId), call.Now).Player;
}

/// Implements a command that calls the function `Run`, a cheat. `Fields`: the command's arguments
/// that are passed to the function.
template <class Args, auto Run, auto... Fields>
constexpr auto Cheat = +[](Call& call, const Args& args) {
  PlayerModel& player = Open(call, args);
  // The fields are passed in the order in which the table lists them, which must be that of the
  // rule's parameters: the rank cheat becomes SetCharacterRank(player, uid, rank). Without fields,
  // as for ResetPlayer, the player is the sole argument.
  Run(player, ToRuleArgument(args.*Fields)...);
  // A cheat may have removed characters. They must also be removed from the selected team.
  std::erase_if(player.CharSelection, [&](const OptionalText& character) {
    // If the team is A, B, C and B was locked, A and C remain: the list gets shorter and keeps no
    // gap.
    return !player.Characters.ContainsKey(View(character));
  });
};

// Not made with the Cheat template, because each average and its range must be joined into one
// argument.
void SetCharacterFull(Call& call, const SetCharacterFullArgs& args) {
  PlayerCheatsUtils::SetCharacterFull(
      Open(call, args), View(args.CharacterUid), {args.RankAvg, args.RankRange},
      {args.UpgradeAvg, args.UpgradeRange}, {args.LevelAvg, args.LevelRange});
}

void SetDailyRival(Call& call, const DailyRivalArgs& args) {
  PlayerCheatsUtils::SetDailyRival(Open(call, args), args.DailyRivalId);
}

// The end is counted from the time of the command: 5 minutes give the current time plus 300,000
// milliseconds. A negative number puts the end into the past.
void SetDailyRivalTime(Call& call, const DailyRivalTimeArgs& args) {
  PlayerCheatsUtils::SetDailyRivalEndTime(Open(call, args),
                                          call.Now + args.Minutes * DateTimeUtils::ONE_MINUTE_MS);
}

void SetLoginDays(Call& call, const LoginDaysSetArgs& args) {
  PlayerModel& player = Open(call, args);
  // The next daily reward adds one to these numbers: 6 consecutive days become 7 at the next
  // login. The monthly number starts again at 1 instead if yesterday was in another month.
  PlayerCheatsUtils::SetLoginDays(player, args.ConsecutiveDays, args.MonthlyDays);
  // Pretends that the last login was yesterday. After an earlier one, the next login would reset
  // the number of consecutive days.
  player.LastDailyLoginRewardTimestamp = call.Now - DateTimeUtils::ONE_DAY_MS;
}

CheatListCheatsResult ListCheats(Call& call, const PlayerIdArgs& args) {
  CheatListCheatsResult result;
  // Creates the list before the query, so a player without cheats gets an empty list and not a
  // missing one.
  result.CheatList.emplace();
  // The row id orders the cheats as they were inserted, even if the clock was set back between
  // them. The player is not looked up, so an unknown one is no error.
  for (const Database::Row& row :
       call.Backend.Database.Run("SELECT command, time FROM cheats WHERE player = ? ORDER BY rowid",
                                 {View(args.PlayerId)})) {
    const DateTime time = DateTime::FromUnixMilliseconds(row.GetInt("time"));
    result.CheatList->push_back(std::make_shared<PlayerCheat>(
        PlayerCheat{row.GetText("command"), time.Format("yyyy-MM-ddTHH:mm:ss")}));
  }
  return result;
}

}  // namespace

Commands GetLocalCommands() {
  using enum Sender;
  using namespace PlayerCheatsUtils;
  using LevelArgs = CharacterLevelSetArgs;
  using RankArgs = CharacterRankSetArgs;
  using XpArgs = CharacterXpSetArgs;
  using SlotArgs = CharacterSlotSetArgs;
  using ShardArgs = SetCharacterShardsArgs;
  using ItemArgs = InventoryItemSetArgs;
  using BundleArgs = BundleExpirationArgs;
  // The prefix Vantor:: picks the handlers above where PlayerCheatsUtils has a function of the
  // same name; without it the name would be ambiguous. SetDailyRivalTime needs no prefix, as its
  // rule is named differently.
  return {
      {"local.getAccount", Tester, GetAccount},
      {"local.grow", Tester, Grow},
      {"local.setClock", Tester, SetClock},
      {"local.fail", Tester, Fail},
      {"local.setClientSettings", Tester, SetClientSettings},
      {"local.setDirector", Tester, SetDirector},

      {"local.listCheats", Tester, ListCheats},
      {"local.resetPlayer", Tester, Cheat<PlayerIdArgs, ResetPlayer>},
      {"local.lockCharacter", Tester,
       Cheat<LockCharacterArgs, LockCharacter, &LockCharacterArgs::CharacterUid>},
      {"local.setCharacterLevel", Tester,
       Cheat<LevelArgs, SetCharacterLevel, &LevelArgs::CharacterUid, &LevelArgs::Level>},
      {"local.setCharacterRank", Tester,
       Cheat<RankArgs, SetCharacterRank, &RankArgs::CharacterUid, &RankArgs::Rank>},
      {"local.setCharacterXp", Tester,
       Cheat<XpArgs, SetCharacterXp, &XpArgs::CharacterUid, &XpArgs::Xp>},
      {"local.setCharacterSlot", Tester,
       Cheat<SlotArgs, SetCharacterSlot, &SlotArgs::CharacterUid, &SlotArgs::Slot,
             &SlotArgs::Tier>},
      {"local.setCharacterFull", Tester, Vantor::SetCharacterFull},
      {"local.setCharacterShards", Tester,
       Cheat<ShardArgs, SetCharacterShards, &ShardArgs::CharacterUid, &ShardArgs::Quantity>},
      {"local.setInventoryItem", Tester,
       Cheat<ItemArgs, SetInventoryItem, &ItemArgs::ItemUid, &ItemArgs::Type, &ItemArgs::Quantity>},
      {"local.setPlayerPower", Tester,
       Cheat<PlayerPowerSetArgs, SetPlayerPower, &PlayerPowerSetArgs::Power>},
      {"local.setLoginDays", Tester, Vantor::SetLoginDays},
      {"local.setArenaStats", Tester,
       Cheat<ArenaStatsArgs, SetArenaStats, &ArenaStatsArgs::Rating, &ArenaStatsArgs::Streak,
             &ArenaStatsArgs::DidWin>},
      {"local.grantArenaWins", Tester, Cheat<ArenaWinsArgs, GrantArenaWins, &ArenaWinsArgs::Wins>},
      {"local.setDailyRival", Tester, Vantor::SetDailyRival},
      {"local.setDailyRivalTime", Tester, SetDailyRivalTime},
      {"local.setBundleExpirationTimes", Tester,
       Cheat<BundleArgs, SetAllBundleExpirationTimes, &BundleArgs::ExpireInSecondsFromNow>},
  };
}

}  // namespace Vantor
