#include <algorithm>
#include <set>
#include <utility>

#include "backend/args/account_args.h"
#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/character_args.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"
#include "services/command_server/command.h"
#include "services/command_server/commands/rule_command.h"
#include "services/command_server/profiles.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

void UpdateAccount(Call& call, const AccountSettingsArgs& args) {
  AccountDetails& details = *call.GetPlayer().AccountDetails;
  Require(!call.Backend.IsRude(View(args.Name)), GameStatus::FailedToValidateReservedWord,
          "The name has a forbidden word");
  if (!View(args.Avatar).empty()) UpdateAvatar(details, *args.Avatar);
  if (!View(args.Name).empty()) UpdateDisplayName(details, args.Name);
}

/// Limits the length and number of the names that a client can add to a list in the account.
/// `others`: the number of names that are already in the list.
void RequireName(const OptionalText& name, size_t others) {
  constexpr size_t kMaxLength = 100;
  constexpr size_t kMaxNames = 1000;
  Require(View(name).size() <= kMaxLength && others < kMaxNames, GameStatus::InvalidArgument,
          "The name is too long, or one too many");
}

void MarkAsSeen(Call& call, const SeenArgs& args) {
  RequireName(args.Seeable, call.GetPlayer().Seeables.GetCount());
  MarkSeen(call.GetPlayer(), View(args.Seeable), args.IsSeen);
}

void EndTutorial(Call& call, const TutorialArgs& args) {
  RequireName(args.TutorialUid, call.GetPlayer().CompletedTutorials.size());
  CompleteTutorial(call.GetPlayer(), View(args.TutorialUid));
}

void UpgradeSlot(Call& call, const CharacterSlotUpgradeArgs& args) {
  // The game rule doesn't check whether the player has the item.
  Require(HasEnoughResources(call.GetPlayer(), View(args.ItemUid), 1),
          GameStatus::NotEnoughResources, "The player does not have the item");
  UpgradeCharacterSlot(call.GetPlayer(), View(args.CharacterUid), args.Slot, View(args.ItemUid));
}

void SelectCharacters(Call& call, const CharactersSelectArgs& args) {
  const TextList team = args.Characters.value_or(TextList());
  // The game rule only checks that the player has the characters. A modified game could select the
  // same one several times to multiply its rewards.
  Require(std::ssize(team) <= Arena::ARENA_CHARACTERS_COUNT &&
              std::set(team.begin(), team.end()).size() == team.size(),
          GameStatus::InvalidArgument, "The team is too large, or has a character twice");
  UpdateCharacterSelection(call.GetPlayer(), team);
}

void SelectSquad(Call& call, const SquadSelectArgs& args) {
  UpdateSquadSelection(call.GetPlayer(), args.Squad);
}

/// Limits the rate at which missions can be won. Several wins may still arrive at once, because a
/// game that was offline sends them later.
void RequireTimeToWin(Call& call) {
  constexpr int64_t kShortestMission = 10'000;
  constexpr int64_t kSaved = 300'000;
  Database& database = call.Backend.Database;
  // Ignores a stored time in the future, which means that the clock was set back.
  const int64_t used = database.GetInt(
      "SELECT time FROM mission_times WHERE player = ? AND time <= ?", {call.PlayerId, call.Now});
  const int64_t next = std::max(used, call.Now - kSaved) + kShortestMission;
  Require(next <= call.Now, GameStatus::InvalidArgument, "Nobody wins missions so fast");
  database.Run("INSERT OR REPLACE INTO mission_times (player, time) VALUES (?, ?)",
               {call.PlayerId, next});
}

/// Refuses to repeat a mission with several characters or a tired one, which no screen allows. The
/// rules would grant them experience for every win that a modified game claims. Tutorials can start
/// a mission with any team, but only until it is won.
///
/// Also refuses more repeats in 24 hours than anybody plays, because a modified game can claim the
/// best loot each time, and buy energy with it for the next repeats.
void RequireFairRepeat(Call& call, std::string_view mission) {
  constexpr int64_t kMaxInDay = 100;
  const PlayerModel& player = call.GetPlayer();
  // Local players aren't limited: they own the accounts, and tests start any mission directly.
  // Missions that can't be simulated aren't limited either, because they pay nothing.
  if (call.IsLocal || !HasMissionBeenCompleted(*player.Campaign, mission) ||
      !IsSimulationAvailable(mission)) {
    return;
  }
  const auto team = GetCharacterSelection(player);
  Require(team.size() == 1 && IsCharacterRewardEligible(*team[0]), GameStatus::InvalidArgument,
          "Only a single character who has rested can repeat a mission");
  Database& database = call.Backend.Database;
  // Times in the future are from before the clock was set back.
  database.Run("DELETE FROM repeated_missions WHERE player = ? AND time NOT BETWEEN ? AND ?",
               {call.PlayerId, call.Now - DateTimeUtils::ONE_DAY_MS, call.Now});
  Require(database.GetInt("SELECT count(*) FROM repeated_missions WHERE player = ?",
                          {call.PlayerId}) < kMaxInDay,
          GameStatus::InvalidArgument, "Nobody repeats so many missions");
  database.Run("INSERT INTO repeated_missions (player, time) VALUES (?, ?)",
               {call.PlayerId, call.Now});
}

MissionEndResult EndMission(Call& call, const MissionEndArgs& args) {
  Require(args.BattleResult != nullptr, GameStatus::BattleResultNotFound, "There is no result");
  if (args.BattleResult->Stars > 0) {
    RequireTimeToWin(call);
    RequireFairRepeat(call, View(args.MissionUid));
  }
  return FinishMission(call.GetPlayer(), View(args.MissionUid), *args.BattleResult);
}

MissionEndResult Simulate(Call& call, const MissionSimulateArgs& args) {
  RequireFairRepeat(call, View(args.MissionUid));
  return SimulateMission(call.GetPlayer(), View(args.MissionUid));
}

PublicPlayerProfileResultList GetPublicPlayers(Call& call, const PublicPlayersArgs& args) {
  constexpr size_t kMaxProfiles = 100;
  Require(View(args.PublicPlayerIds).size() <= kMaxProfiles, GameStatus::InvalidArgument,
          "Too many players");
  RecordList<PublicPlayerProfileResult> profiles;
  std::set<OptionalText> known;
  for (const OptionalText& id : View(args.PublicPlayerIds)) {
    if (!known.insert(id).second) continue;
    if (auto profile = Profiles::Find(call.Backend, View(id))) {
      profiles.push_back(std::move(profile));
    }
  }
  return {profiles};
}

}  // namespace

Commands GetPlayerCommands() {
  using enum Sender;
  using enum Command::Checksum;
  using XpArgs = CharacterApplyXpItemsArgs;
  return {
      {"player.account.update", Player, UpdateAccount, Before},
      {"player.getPublicPlayers", Player, GetPublicPlayers},
      {"player.markSeen", Player, MarkAsSeen},
      {"player.tutorial.complete", Player, EndTutorial},
      {"player.askToRateTheGame", Player, Apply<AskToRateGame, &AskToRateTheGameArgs::SaidYes>},

      {"player.character.unlock", Player, Apply<UnlockCharacter, &CharacterArgs::CharacterUid>,
       AfterPayment},
      {"player.character.rankUp", Player, Apply<RankUpCharacter, &CharacterArgs::CharacterUid>,
       AfterPayment},
      {"player.character.heal", Player, Apply<HealCharacter, &CharacterArgs::CharacterUid>,
       AfterPayment},
      {"player.character.applyXpItems", Player,
       Apply<ApplyXpItemsToCharacter, &XpArgs::CharacterUid, &XpArgs::NumXpItems>, AfterPayment},
      {"player.character.upgradeSlot", Player, UpgradeSlot, AfterPayment},
      {"player.character.refreshEnergyCost", Player, Apply<RefreshCharactersEnergyCost>},
      {"player.characters.select", Player, SelectCharacters},
      {"player.squad.select", Player, SelectSquad},

      {"player.mission.end", Player, EndMission},
      {"player.mission.simulate", Player, Simulate},

      {"player.operations.refreshOperations", Player, Apply<RefreshOperations>},
      {"player.operations.claimDailyOperation", Player,
       Apply<ClaimDailyOperation, &OperationArgs::OperationUId>},
      {"player.operations.claimPersistentOperation", Player,
       Apply<ClaimPersistentOperation, &OperationArgs::OperationUId>},
  };
}

}  // namespace Vantor
