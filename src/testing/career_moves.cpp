/*
 * Turns random numbers into a player's moves: a weighted draw picks a row of the table, its method
 * picks the arguments, and the returned action applies the rule and checks the result. Random
 * numbers are drawn while an action is made, not while it runs, so it can be repeated with the
 * same arguments. The moves share the set of grants, which catches a reward paid twice, and the
 * season last seen, which `EndTheSeason` must record before its milestones can be claimed. Loot is
 * checked by drawing it again from an equal generator, so the order of draws matters.
 */
#include "testing/career_moves.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "content/schema/economy_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/whole_records.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/store_refresh.h"
#include "player_model/rules/team_rules.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {

using Action = CareerMoves::Action;
using Pellix::Format;

static constexpr bool kOnce = true;
// As an amount, this makes a 32-bit product with a price overflow, unless the rule guards against
// it.
static constexpr int32_t kHuge = std::numeric_limits<int32_t>::max();

// Weights are relative to their sum, here 50: `finish mission`, with 8, comes up in 16 of 100
// draws. `claim persistent operation` is not marked `kOnce`, since a repeated claim may pay
// another tier.
std::span<const CareerMoves::Move> CareerMoves::GetAll() {
  // Static, so that the span and the references returned by `DrawMove` stay valid.
  static constexpr Move kMoves[] = {
      {"end the season", &CareerMoves::EndTheSeason, EACH_VISIT},
      {"refresh operations", &CareerMoves::RefreshOperations, EACH_VISIT, kOnce},
      {"refresh heals", &CareerMoves::RefreshHeals, EACH_VISIT, kOnce},
      {"grow energy", &CareerMoves::GrowEnergy, EACH_VISIT, kOnce},
      {"refresh stores", &CareerMoves::RefreshStores, 1, kOnce},
      {"finish mission", &CareerMoves::FinishMission, 8},
      {"simulate mission", &CareerMoves::SimulateMission, 2, kOnce},
      {"fight in the arena", &CareerMoves::FightInTheArena, 5},
      {"claim milestones", &CareerMoves::ClaimMilestones, 1, kOnce},
      {"claim season", &CareerMoves::ClaimSeason, 1, kOnce},
      {"claim daily operation", &CareerMoves::ClaimDailyOperation, 5, kOnce},
      {"claim persistent operation", &CareerMoves::ClaimPersistentOperation, 2},
      {"claim daily crate", &CareerMoves::ClaimDailyCrate, 2, kOnce},
      {"buy item", &CareerMoves::BuyItem, 5},
      {"buy bundle", &CareerMoves::BuyBundle, 1},
      {"convert", &CareerMoves::Convert, 1},
      {"heal", &CareerMoves::Heal, 5, kOnce},
      {"unlock", &CareerMoves::Unlock, 2, kOnce},
      {"rank up", &CareerMoves::RankUp, 2},
      {"learn", &CareerMoves::Learn, 2},
      {"upgrade slot", &CareerMoves::UpgradeSlot, 3},
      {"choose team", &CareerMoves::ChooseTeam, 1, kOnce},
      {"change profile", &CareerMoves::ChangeProfile, 1, kOnce},
  };
  return kMoves;
}

const CareerMoves::Move& CareerMoves::DrawMove() {
  int total = 0;
  for (const Move& move : GetAll()) total += move.Weight;
  int rest = Draw(std::max(total, 1));
  // `rest` starts between 0 and 49 and falls by each weight until it is negative: 0 ends at
  // `refresh stores`, 8 at `finish mission` (8 - 1 - 8 = -1), 9 at `simulate mission`. A weight of
  // 0 cannot make it negative, so moves of `EACH_VISIT` are passed over. The predicate changes
  // `rest`, so it relies on being called in the table's order.
  return *std::find_if(GetAll().begin(), GetAll().end(),
                       [&](const Move& move) { return (rest -= move.Weight) < 0; });
}

// Looked up at each call, since the account's `Player` may be replaced between days; an action
// must not keep a reference from when it was chosen.
PlayerModel& CareerMoves::GetPlayer() const { return *account_.Player; }

// One pick in ten is invalid, half of these an empty uid. Otherwise each row is equally likely;
// the sheet must have rows, since `Draw(0)` would divide by zero.
std::string CareerMoves::PickRow(Pellix::SheetIndex sheet) {
  if (TriesNonsense()) return Draw(2) == 0 ? "nonsense" : "";
  const auto& rows = account_.Content.GetRows(sheet);
  return std::string(rows[Draw(rows.size())].GetUid());
}

// One pick in ten may be a character that the player doesn't own. As `PickRow` tries nonsense
// again, about one in a hundred is no character at all. The player must own at least one.
std::string CareerMoves::PickCharacter() {
  if (TriesNonsense()) return PickRow(SheetId::Characters);
  const auto& owned = GetPlayer().Characters;
  return std::next(owned.begin(), Draw(owned.GetCount()))->first;
}

// Falls back to the sheet of daily operations, also for the persistent group, so the result need
// not be in `group`.
std::string CareerMoves::PickOperation(const OperationProgressGroup& group) {
  const auto& operations = group.OperationTaskList;
  if (operations.IsEmpty() || TriesNonsense()) return PickRow(SheetId::OperationsDaily);
  return std::next(operations.begin(), Draw(operations.GetCount()))->first;
}

// Grants are kept for the whole career, so the text must name all that sets one payment apart from
// the next, such as the tier or the end of the period.
void CareerMoves::RequireFirst(const std::string& grant) {
  if (!grants_.insert(grant).second) throw CareerFault("paid twice: " + grant);
}

/// The random generator that rules create for rewards. It only depends on the player and the time.
static SharedRandom GetExpectedRandom(const TestAccount& account) {
  // The time must still be the one at which the rule ran, so checks belong in the same action,
  // right after the rule.
  return RewardUtils::GetLootRandom(account.Context.PlayerId, account.Context.Time);
}

static void RequireCrates(const TestAccount& account, std::string_view crate, int32_t count,
                          const LootItems& rewards) {
  // One generator serves all crates. A rule that started a new one for each crate would draw the
  // same loot again and fail the comparison.
  SharedRandom random = GetExpectedRandom(account);
  LootItems expected;
  for (int32_t i = 0; i < count; i++) {
    std::ranges::copy(RewardUtils::ResolveCrateLoot(crate, random), std::back_inserter(expected));
  }
  // The rules hand out crate loot with duplicates merged, so the expected loot is merged before it
  // is compared.
  CareerFault::Require(
      WholeRecords::AreEqual(rewards, RewardUtils::AggregateDuplicateLoot(expected)),
      "crates were not drawn one after the other");
}

// Changes that client and backend make without the player.

Action CareerMoves::EndTheSeason() {
  // The standing is from 1 to 200.
  return [this, standing = 1 + Draw(200)] {
    const SharedContext& context = account_.Context;
    const auto event = ArenaUtils::GetEvent(context.Time);
    // Stores the current season and yields the one before it. On the first visit, and when a
    // season starts after a pause, the old value is empty and there is nothing to settle. If a
    // season ends without a successor, `season_` becomes empty, but the ended one is still
    // settled.
    const std::string ended = std::exchange(season_, event ? event->EventId : "");
    if (ended.empty() || ended == season_) return;
    PlayerModel& player = GetPlayer();
    const auto results = std::make_shared<ArenaEventResults>();
    results->EventId = ended;
    results->FinalRank = standing;
    results->Rewards = ArenaUtils::CalculateRewardsById(
        context.PlayerId, ended,
        ArenaUtils::GetArenaRewardId(ended, player.AccountDetails->Level, standing), context.Time);
    results->RankRewards.emplace();
    // The same rewards are listed a second time, as `Loot` objects.
    for (const auto& [uid, quantity] : *results->Rewards) {
      results->RankRewards->push_back(std::make_shared<Loot>(Loot{uid, quantity}));
    }
    results->MilestoneRewards.emplace();
    // Must come before the resets below, which drop the wins and claimed milestones of the ended
    // season. What is still unclaimed goes into the results, from where `ClaimSeason` collects it.
    for (const std::string_view milestone : GetUnclaimedMilestoneRewards(player, ended)) {
      results->MilestoneRewards->emplace_back(milestone);
    }
    player.Arena->PreviousEventResults = results;
    player.Arena->EventWins = 0;
    player.Arena->MilestoneRewards.clear();
  };
}

Action CareerMoves::RefreshOperations() {
  // The qualified name reaches the rule; without it, the name would find this member function.
  return [this] { TarvoShared::RefreshOperations(GetPlayer()); };
}

// Unlike the refreshes of operations and heals, this one has a weight, so it also happens among
// the player's own moves.
Action CareerMoves::RefreshStores() {
  return [this] { AutoRefreshAllStoresAsNeeded(GetPlayer()); };
}

Action CareerMoves::RefreshHeals() {
  return [this] { RefreshCharactersEnergyCost(GetPlayer()); };
}

Action CareerMoves::GrowEnergy() {
  return [this] {
    PlayerModel& player = GetPlayer();
    // Without a positive timestamp, both the claim and its check are skipped.
    if (player.LastEnergyRewardsRedeemedTimestamp <= 0) return;
    const int32_t before = GetEnergy(player);
    // Energy may already be above the maximum, but must not grow further then. With a maximum of
    // 100, 90 may become 90 to 100, while 130 must stay 130.
    const int32_t limit = std::max(ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX), before);
    TryClaimEnergyReward(player);
    CareerFault::Require(GetEnergy(player) >= before && GetEnergy(player) <= limit,
                         "energy has left its limits");
  };
}

// Battles.

/// Rewards are rolled for the heroes in the team's order, and the bonus last.
static void RequireMissionDraws(const TestAccount& account, const MissionEndResult& result) {
  using Missions = StoryMissionsColumnId;
  const Pellix::Row& row = account.Content.GetRow(SheetId::StoryMissions, View(result.MissionUid));
  SharedRandom random = GetExpectedRandom(account);
  const auto require = [&](const Loot& earned, Pellix::Column reward, Pellix::Column quantity) {
    // A hero without a reward uses up no random number here; otherwise all later draws would be
    // shifted against those of the rule.
    if (View(earned.Uid).empty()) return;
    const LootItems loot =
        RewardUtils::ResolveLootItems(row.GetString(reward, ""), row.GetInt(quantity), random);
    // `back` needs at least one resolved item; it is the last one that must match what was earned.
    CareerFault::Require(WholeRecords::AreEqual(loot.back(), earned), "a reward was drawn amiss");
  };
  for (const auto& update : *result.CharacterUpdates) {
    require({update->RewardUidEarned, update->RewardAmountEarned}, Missions::Rewards,
            Missions::RewardQuantity);
  }
  require({result.RivalBonusUidEarned, result.RivalBonusAmountEarned}, Missions::RivalRewards,
          Missions::RivalRewardQuantity);
}

Action CareerMoves::FinishMission() {
  const std::string mission = PickRow(SheetId::StoryMissions);
  BattleResult battle;
  // One battle in ten reports a mission picked anew, which need not be the one being finished.
  battle.MissionUid = TriesNonsense() ? PickRow(SheetId::StoryMissions) : mission;
  // Valid results have 0 to 3 stars; the others range from -2 to 4.
  battle.Stars = TriesNonsense() ? Draw(7) - 2 : Draw(4);
  return [=, this] {
    const MissionEndResult result = TarvoShared::FinishMission(GetPlayer(), mission, battle);
    RequireMissionDraws(account_, result);
    // The action may be repeated, and the mission won again, but the bonus and the first win must
    // each be reported no more than once per mission.
    if (result.RivalBonusUidEarned) RequireFirst("the bonus of " + mission);
    if (result.IsFirstTimeCompleted) RequireFirst("the first win of " + mission);
  };
}

Action CareerMoves::SimulateMission() {
  return [this, mission = PickRow(SheetId::StoryMissions)] {
    RequireMissionDraws(account_, TarvoShared::SimulateMission(GetPlayer(), mission));
  };
}

Action CareerMoves::FightInTheArena() {
  // Two of three matches are won, and one in four has a rivalry.
  const bool did_win = Draw(3) > 0;
  const bool has_rivalry = Draw(4) == 0;
  return [=, this] {
    PlayerModel& player = GetPlayer();
    // Counted before the match is settled, so the rewards go by the heroes' state at its start.
    const auto rested = std::ranges::count_if(
        GetCharacterSelection(player),
        [](const auto& member) { return IsCharacterRewardEligible(*member); });
    ProcessArenaRewards(player, did_win, has_rivalry, static_cast<int32_t>(rested));
    FinishArenaMatch(player, did_win);
    if (did_win) player.Arena->IncrementWins();
    // A smaller team leaves the last used characters as they were.
    if (player.CharSelection.size() == Arena::ARENA_CHARACTERS_COUNT) {
      player.Arena->SetLastUsedCharacters(player.CharSelection);
    }
  };
}

// Claims.

Action CareerMoves::ClaimMilestones() {
  // The season is fixed when the move is chosen; it is empty between seasons, as it is for
  // nonsense.
  return [this, event = TriesNonsense() ? "" : season_] {
    for (const std::string_view milestone : ClaimMilestoneRewards(GetPlayer(), event)) {
      // `ClaimSeason` records milestones in the same form, so one claimed during the season cannot
      // be paid again with the season's results.
      RequireFirst(Format("{0} of {1}", milestone, event));
    }
  };
}

Action CareerMoves::ClaimSeason() {
  return [this] {
    // A copy of the pointer, which keeps the results readable even if the claim removes them from
    // the player. The claim is also tried when there are none.
    const auto results = GetPlayer().Arena->PreviousEventResults;
    ClaimPreviousEventRewards(GetPlayer());
    if (!results) return;
    for (const OptionalText& milestone : results->MilestoneRewards.value_or(TextList())) {
      RequireFirst(Format("{0} of {1}", View(milestone), View(results->EventId)));
    }
  };
}

Action CareerMoves::ClaimDailyOperation() {
  return [this, operation = PickOperation(*GetPlayer().DailyOperations)] {
    // Read first, since the claim may replace expired operations by new ones.
    const int64_t end = GetPlayer().DailyOperations->ExpireTimestamp;
    if (!TarvoShared::ClaimDailyOperation(GetPlayer(), operation)) return;
    // The end is part of the grant, since the same operation may be paid again in a later period.
    RequireFirst(Format("{0} until {1}", operation, end));
  };
}

Action CareerMoves::ClaimPersistentOperation() {
  return [this, operation = PickOperation(*GetPlayer().PersistentOperations)] {
    const int32_t tier = TarvoShared::ClaimPersistentOperation(GetPlayer(), operation);
    // A negative tier means that nothing was paid.
    if (tier >= 0) RequireFirst(Format("tier {0} of {1}", tier, operation));
  };
}

Action CareerMoves::ClaimDailyCrate() {
  return [this] {
    const LootItems rewards = TryClaimDailyCrate(account_.Player);
    if (rewards.empty()) return;
    const Pellix::Row& row = account_.Content.GetRow(SheetId::Rewards, "reward_daily_crate");
    RequireCrates(account_, row.GetString(RewardsColumnId::ItemUid, ""),
                  row.GetInt(RewardsColumnId::Amount), rewards);
  };
}

// The shop.

Action CareerMoves::BuyItem() {
  const std::string store = PickRow(SheetId::Stores);
  const auto offers = LookupAllStoreItems(GetPlayer(), store);
  // Without offers, a default item is tried, which the rule has to cope with.
  const StoreItem offer = offers.empty() ? StoreItem() : *offers[Draw(offers.size())];
  // Two of three purchases use the offer's own index, the others one from -3 to 8, which may be
  // right by chance.
  const int32_t index = Draw(3) > 0 ? offer.StoreIndex : Draw(12) - 3;
  const bool is_pack = Draw(8) == 0;
  return [=, this] {
    const PurchaseResult result =
        PurchaseItem(GetPlayer(), store, offer.ItemUid, offer.Quantity, index, is_pack);
    const StoreItem& item = *result.StoreItem;
    if (!RewardUtils::IsChestItem(item.ItemUid)) return;
    // A pack must draw `PackQuantity` crates in a row, a single purchase one. The item is the one
    // that the purchase returned, not the offer picked before.
    RequireCrates(account_, item.ItemUid, is_pack ? item.PackQuantity : 1, result.Rewards);
  };
}

Action CareerMoves::BuyBundle() {
  const std::string store = Draw(3) > 0 ? "store_featured" : PickRow(SheetId::Stores);
  const auto sold = LookupAvailableStoreBundles(GetPlayer(), store);
  const std::string bundle = sold.empty() || TriesNonsense() ? PickRow(SheetId::StoreBundles)
                                                             : sold[Draw(sold.size())]->ItemUid;
  // Nine in ten purchases pass -1, the others 0 to 11.
  const int32_t index = TriesNonsense() ? Draw(12) : -1;
  return [=, this] { PurchaseBundle(GetPlayer(), store, bundle, index); };
}

Action CareerMoves::Convert() {
  const auto rule = Draw(2) == 0 ? ConvertHardToSoftCurrency : ConvertHardToEnergyCurrency;
  // Besides `kHuge`, amounts run from -1 to 4, so zero and a negative amount are tried too.
  const int32_t amount = TriesNonsense() ? kHuge : Draw(6) - 1;
  return [=, this] {
    const int32_t before = GetHardCurrency(GetPlayer());
    const int32_t cost = rule(GetPlayer(), amount);
    // The cost that the rule returns must be exactly what the player lost: with 50 before and a
    // cost of 20, 30 must remain.
    CareerFault::Require(GetHardCurrency(GetPlayer()) == before - cost, "the price was not paid");
  };
}

// Characters.

Action CareerMoves::Heal() {
  const TextList& team = GetPlayer().CharSelection;
  // Mostly heals a member of the team. The name is copied, since the team may have changed when
  // the action runs.
  const std::string character =
      team.empty() || TriesNonsense() ? PickCharacter() : *team[Draw(team.size())];
  return [=, this] {
    const int32_t before = GetEnergy(GetPlayer());
    const int32_t cost = HealCharacter(GetPlayer(), character);
    CareerFault::Require(GetEnergy(GetPlayer()) == before - cost, "the price was not paid");
  };
}

Action CareerMoves::Unlock() {
  return [this, character = PickRow(SheetId::Characters)] {
    UnlockCharacter(GetPlayer(), character);
    // Reached only if the rule did not throw, so a refused unlock is not recorded.
    RequireFirst(character);
  };
}

Action CareerMoves::RankUp() {
  return [this, character = PickCharacter()] { RankUpCharacter(GetPlayer(), character); };
}

Action CareerMoves::Learn() {
  const std::string character = PickCharacter();
  // From -1 to 7 items, or `kHuge`.
  const int32_t items = TriesNonsense() ? kHuge : Draw(9) - 1;
  return [=, this] { ApplyXpItemsToCharacter(GetPlayer(), character, items); };
}

Action CareerMoves::UpgradeSlot() {
  const std::string character = PickCharacter();
  const int slot = TriesNonsense() ? Draw(9) - 2 : Draw(CharacterData::SLOT_COUNT);
  // Slot and character may already be invalid here, so the lookup has to bear an unowned character
  // and slots from -2 to 6. Its result is copied, because the action runs later.
  const std::string item =
      TriesNonsense() ? PickRow(SheetId::InventoryItems)
                      : std::string(GetOwnedCharacterUpgradeItem(GetPlayer(), character, slot));
  return [=, this] { UpgradeCharacterSlot(GetPlayer(), character, slot, item); };
}

Action CareerMoves::ChooseTeam() {
  if (Draw(4) == 0) {
    return [this, squad = PickRow(SheetId::Squads)] { UpdateSquadSelection(GetPlayer(), squad); };
  }
  // The three picks are independent, so the team may contain duplicates or unowned characters.
  // Braces guarantee evaluation from left to right, which the same seed needs to give the same
  // team.
  const TextList team = {PickCharacter(), PickCharacter(), PickCharacter()};
  return [=, this] { UpdateCharacterSelection(GetPlayer(), team); };
}

Action CareerMoves::ChangeProfile() {
  // Besides plain names, there are some with quotes, a backslash and characters of several bytes,
  // which must survive being saved as JSON.
  static constexpr const char* kNames[] = {"Ann", "Zo\u00EB \"Z\"", "\U0001F98A\\fox", "x"};
  switch (Draw(4)) {
    case 0:
      return [this, name = kNames[Draw(std::size(kNames))]] {
        UpdateDisplayName(*GetPlayer().AccountDetails, name);
      };
    case 1:
      return [this, avatar = PickRow(SheetId::Avatars)] {
        UpdateAvatar(*GetPlayer().AccountDetails, avatar);
      };
    // `Draw(241)` gives 0 to 240, hence -12.0 to 12.0 hours in steps of 0.1.
    case 2:
      // Rounded, since the login's JSON text has only one decimal.
      return [this, hours = (Draw(241) - 120) / 10.0] { UpdateTimeZoneOffset(GetPlayer(), hours); };
    default:
      return [this, tutorial = Format("tutorial_{0}", Draw(5))] {
        CompleteTutorial(GetPlayer(), tutorial);
      };
  }
}

}  // namespace Vantor::TarvoShared
