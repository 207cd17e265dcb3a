/*
 * Plays the game's rules day by day on an account of its own, without screens, to show how far
 * players of different styles get. A day sets the clock to each hour of the style's visits; a
 * visit claims rewards, upgrades heroes, plays and shops. Rules are tried rather than checked
 * beforehand: a refusal becomes `false`, and many loops simply run until one comes. Choices are
 * greedy, and battles are decided by random draws that depend on the seed. The statistics at the
 * end read the same account and compare what it holds with what its heroes can still use.
 */
#include "testing/simulated_player.h"

#include <algorithm>
#include <utility>

#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/store_refresh.h"
#include "player_model/rules/team_rules.h"
#include "testing/sample_files.h"

namespace Vantor::TarvoShared {

using Missions = StoryMissionsColumnId;
using Pellix::Format;
using Pellix::Row;

// One visit with two missions and one match, and no play on days 4, 8, 12 and so on.
const PlayStyle PlayStyle::BEGINNER = {.Name = "beginner",
                                       .VisitHours = {19},
                                       .Missions = 2,
                                       .Matches = 1,
                                       .WinPercent = 60,
                                       .DayOff = 4};
const PlayStyle PlayStyle::REGULAR = {.Name = "regular",
                                      .VisitHours = {12, 19},
                                      .Missions = 3,
                                      .Matches = 2,
                                      .WinPercent = 75,
                                      .UsesBroth = true,
                                      .DayOff = 7};
// Tries up to 4 * 8 = 32 missions and 4 * 6 = 24 matches a day.
const PlayStyle PlayStyle::EAGER = {.Name = "eager",
                                    .VisitHours = {8, 12, 17, 21},
                                    .Missions = 8,
                                    .Matches = 6,
                                    .WinPercent = 90,
                                    .UsesBroth = true};

SimulatedPlayer::SimulatedPlayer(const PlayStyle& style, uint32_t seed)
    : style_(style), random_(seed), begin_(account_.Context.Time) {
  account_.Context.PlayerId = Format("{0}{1}", style.Name, seed);
  // Added before the first rule runs, so that operations also track what happens during the setup.
  account_.Context.EventManager.AddListener(OperationTrackingEvent::GROUP,
                                            std::make_shared<OperationTrackingManager>());
  PlayerCheatsUtils::ResetPlayer(Player());
  Player().PlayerMonthRewardStartDay = 0;
  // Cuts the start to midnight, as `PlayDay` adds whole hours to it. With days of 86,400,000 ms, a
  // start at 100,000,000 becomes 86,400,000.
  begin_ -= begin_ % DateTimeUtils::ONE_DAY_MS;
  Try([&] { PurchaseItem(Player(), "store_first", "crate_first", 1, -1, false); });
}

// Runs a rule and tells whether it was allowed. Only a `RuleException` counts as a refusal; other
// exceptions end the simulation. Events are flushed after a refusal too, so that none wait for the
// next rule.
bool SimulatedPlayer::Try(const std::function<void()>& rule) {
  bool is_allowed = true;
  try {
    rule();
  } catch (const RuleException&) {
    is_allowed = false;
  }
  account_.Context.EventManager.Flush();
  return is_allowed;
}

void SimulatedPlayer::PlayDay() {
  // Days off count as well, so `day_` stays in step with the calendar.
  day_++;
  is_stuck_ = false;
  // The first check also keeps a zero out of the modulo.
  if (style_.DayOff > 0 && day_ % style_.DayOff == 0) return;
  for (const int hour : style_.VisitHours) {
    // Sets the clock instead of advancing it, so a visit must end before the next begins. The
    // longest one of the eager style passes 8 * 200 + 6 * 240 = 3040 seconds, well below its
    // shortest gap of four hours.
    account_.Context.Time =
        begin_ + (day_ - 1) * DateTimeUtils::ONE_DAY_MS + hour * DateTimeUtils::ONE_HOUR_MS;
    Visit();
  }
  // Counts a day once, however many of its missions found nothing to play.
  if (is_stuck_) days_stuck_++;
}

// Improves before playing, since power decides which missions are open and how likely a win is.
// Claims again after playing and after shopping, as both can complete operations, and improves
// each time with what came in.
void SimulatedPlayer::Visit() {
  Claim();
  Improve();
  for (int i = 0; i < style_.Missions; i++) PlayMission();
  if (style_.UsesBroth) SendHeroesAlone();
  for (int i = 0; i < style_.Matches; i++) PlayMatch();
  Claim();
  Improve();
  Shop();
  Claim();
  Improve();
}

// Rewards without playing

/// Grants the rewards that the backend gives at the first login of a day.
void SimulatedPlayer::TakeLoginRewards() {
  using Portway::Calendar;
  PlayerModel& player = Player();
  if (!RewardUtils::CanGrantDailyLoginRewards(player.LastDailyLoginRewardTimestamp, 0)) return;
  const auto get_date = [](int64_t time) {
    return DateTimeUtils::GetCalendarFromDate(Pellix::DateTime::FromUnixMilliseconds(time), 0);
  };
  // The old time is needed below to tell whether the streak and the month go on.
  const int64_t last_time = std::exchange(player.LastDailyLoginRewardTimestamp, GetNow());
  const Calendar today = get_date(GetNow());
  const Calendar last_day = get_date(last_time);
  // The start of yesterday, so that any login since then continues the streak.
  const int64_t yesterday =
      DateTimeUtils::GetDateAtBeginningOfDay(GetNow(), 0) - DateTimeUtils::ONE_DAY_MS;
  const bool is_same_month = last_day.Get(Calendar::Month) == today.Get(Calendar::Month);
  // After a streak of 5, a last login yesterday gives 6, and one two days ago gives 1.
  player.ConsecutiveLiveDays = (last_time >= yesterday ? player.ConsecutiveLiveDays : 0) + 1;
  player.LiveDaysThisMonth = (is_same_month ? player.LiveDaysThisMonth : 0) + 1;
  player.PlayerMonthRewardStartDay = RewardUtils::CalculateMonthlyRewardStartDay(
      today, today, last_day, player.PlayerMonthRewardStartDay);
  SharedRandom random = RewardUtils::GetLootRandom();
  // A start day of 5 and the third login of the month give day 3 + 5 - 1 = 7.
  const int32_t day = player.LiveDaysThisMonth + player.PlayerMonthRewardStartDay - 1;
  for (const std::string& uid : {RewardUtils::ConstructWeeklyRewardUid(player.ConsecutiveLiveDays),
                                 RewardUtils::ConstructMonthlyRewardUid(-1, day)}) {
    const Row& row = account_.Content.GetRow(SheetId::Rewards, uid);
    // Not every day needs to have a gift in the sheet.
    if (!row.Exists()) continue;
    Redeem(player, RewardUtils::ResolveLootItems(row.GetString(RewardsColumnId::ItemUid, ""),
                                                 row.GetInt(RewardsColumnId::Amount), random));
  }
}

// Notices the end of a season by the change of the event's id, which is empty between seasons. The
// change from one id to another, or to none, pays the reward; the change from none to an id only
// resets the counters.
void SimulatedPlayer::FollowSeason() {
  PlayerModel& player = Player();
  const auto event = ArenaUtils::GetEvent(GetNow());
  const std::string ended = std::exchange(season_, event ? event->EventId : "");
  if (ended == season_) return;
  // Pays only if a match was played, and clears the flag for the next season. The standing is 200
  // / (1 + 1 * 1) = 100 for beginners, 200 / (1 + 2 * 2) = 40 for regular and 200 / (1 + 6 * 4) =
  // 8 for eager players.
  if (!ended.empty() && std::exchange(has_fought_, false)) {
    // More matches give a higher rank.
    const int standing = 200 / (1 + style_.Matches * static_cast<int>(style_.VisitHours.size()));
    const std::string_view reward =
        ArenaUtils::GetArenaRewardId(ended, player.AccountDetails->Level, standing);
    Redeem(player, RewardUtils::ConvertRewardsToLoot(ArenaUtils::CalculateRewardsById(
                       account_.Context.PlayerId, ended, reward, GetNow())));
  }
  player.Arena->EventWins = 0;
  player.Arena->MilestoneRewards.clear();
}

// Each rule has a `Try` of its own, so that a refusal doesn't keep the others from running.
// `FollowSeason` must come before the milestone rewards, which are claimed for `season_`.
void SimulatedPlayer::Claim() {
  PlayerModel& player = Player();
  Try([&] { TakeLoginRewards(); });
  Try([&] { FollowSeason(); });
  Try([&] { RefreshOperations(player); });
  Try([&] { RefreshCharactersEnergyCost(player); });
  if (player.LastEnergyRewardsRedeemedTimestamp > 0) Try([&] { TryClaimEnergyReward(player); });
  Try([&] { AutoRefreshAllStoresAsNeeded(player); });
  Try([&] { TryClaimDailyCrate(account_.Player); });
  Try([&] { ClaimMilestoneRewards(player, season_); });
  // Repeated, since claiming one reward can complete the next task.
  for (bool has_claimed = true; std::exchange(has_claimed, false);) {
    for (const Row& row : account_.Content.GetRows(SheetId::OperationsDaily)) {
      // `|=` doesn't skip the call once something was claimed, so every operation gets its turn.
      // The outer loop ends after a round in which all claims were refused.
      has_claimed |= Try([&] { ClaimDailyOperation(player, row.GetUid()); });
    }
    for (const Row& row : account_.Content.GetRows(SheetId::OperationsPersistent)) {
      has_claimed |= Try([&] { ClaimPersistentOperation(player, row.GetUid()); });
    }
  }
}

void SimulatedPlayer::SendHeroesAlone() {
  for (const Row& mission : account_.Content.GetRows(SheetId::StoryMissions)) {
    std::string hero;
    // The mission is checked first, since `WakeHero` may spend broth on healing.
    if (!IsSimulationUnlocked(*Player().Campaign, mission.GetUid()) || !WakeHero(hero)) continue;
    Player().CharSelection = {hero};
    Try([&] { SimulateMission(Player(), mission.GetUid()); });
  }
}

// Upgrades

void SimulatedPlayer::Improve() {
  // While `saves_` is set, neither this nor `Shop` spends anything.
  if (saves_) return;
  PlayerModel& player = Player();
  for (const std::string& hero : GetHeroes()) {
    // Comes before the upgrades, so that new heroes are considered for them.
    if (IsCharacterUnlockable(player, hero)) Try([&] { UnlockCharacter(player, hero); });
  }
  // Buys one at a time, since each purchase changes the gains and prices of the rest.
  while (BuyBestImprovement()) {
  }
  // Experience items go to the hero with the lowest level.
  const auto get_lowest = [&] {
    return std::ranges::min_element(player.Characters, {},
                                    [](const auto& entry) { return entry.second->Level; })
        ->first;
  };
  // Applies single items, as the lowest hero may be another one after each. Stops when no hero can
  // use more, or when the rule refuses.
  while (CountUses("item_cur_xp") > 0 &&
         Try([&] { ApplyXpItemsToCharacter(player, get_lowest(), 1); })) {
  }
}

// Compares the power gained per penny of all rank-ups and slot upgrades for which the items are
// there, and tries the best. If the rule refuses it, for example because it is too dear, nothing
// else is bought: the pennies are kept for it.
bool SimulatedPlayer::BuyBestImprovement() {
  PlayerModel& player = Player();
  double best = 0;
  std::function<void()> rule;
  const auto consider = [&](int32_t power, int32_t price, std::function<void()> buy) {
    // A gain of 2 for 100 is worth 0.02, and 10 for 400 is worth 0.025, so the latter wins. The
    // lower bound of 1 avoids dividing by zero.
    const double value = static_cast<double>(power) / std::max(price, 1);
    if (value <= best) return;
    best = value;
    rule = std::move(buy);
  };
  for (const auto& [uid, hero] : player.Characters) {
    // The lambdas keep this view, so the hero's entry must still be there when `rule` runs at the
    // end.
    const std::string_view name = uid;
    // There is no row above the highest rank, so heroes who have reached it are passed over.
    const Row& rank = GetRankRow(hero->Rank + 1);
    if (rank.Exists() && CountHeld(CharacterStatsUtils::GetCharacterShardType(uid)) >=
                             rank.GetInt(CharacterRankTableColumnId::Shards)) {
      consider(hero->GetModifiedPowerLevel(0, 1, 0) - hero->GetPowerLevel(),
               rank.GetInt(CharacterRankTableColumnId::Currency),
               [&player, name] { RankUpCharacter(player, name); });
    }
    for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
      const int32_t tier = hero->GetSlotTier(slot);
      const std::string_view item = GetOwnedCharacterUpgradeItem(player, uid, slot);
      // A tier must stay at or below the hero's level, and an upgrade needs a fitting item in the
      // inventory.
      if (tier == 0 || tier >= hero->Level || item.empty()) continue;
      // One tier adds `POWER_UPGRADE_MODIFIER` / `SLOT_COUNT` to the power: 10 / 5.
      consider(2, GetCharacterSlotUpgradeCost(player, *hero, slot),
               [&player, name, slot, item] { UpgradeCharacterSlot(player, name, slot, item); });
    }
  }
  // True only if there was no candidate at all. If one was found but refused, this stays false,
  // and `Shop` knows that there is something to save for.
  lacks_items_ = !rule;
  return rule && Try(rule);
}

/// Buys crates with tokens and spare pennies. While heroes can use keepsakes, also buys some with
/// ribbons and amethyst; otherwise exchanges ribbons for amethyst, and amethyst for pennies.
void SimulatedPlayer::Shop() {
  if (saves_) return;
  bool lacks_keepsakes = false;
  for (const std::string& hero : GetHeroes()) {
    // Counts needs up to the highest rank, also of heroes not owned yet and without regard to what
    // is held. So this turns false only when no hero has a rank left to gain.
    lacks_keepsakes |= CountUses(CharacterStatsUtils::GetCharacterShardType(hero)) > 0;
  }
  const auto buy_all = [&](std::string_view store, std::string_view item, int32_t quantity,
                           int32_t place) {
    // Relies on the rule to refuse at some point, such as when the currency has run out.
    while (Try([&] { PurchaseItem(Player(), store, item, quantity, place, false); })) {
    }
  };
  buy_all("store_crates", "crate_iron", 1, 3);
  // Buys crates for pennies only if there is no upgrade to save for.
  for (Improve(); lacks_items_ && Try([&] {
                    PurchaseItem(Player(), "store_crates", "crate_wood", 1, 0, false);
                  });) {
    // A crate can bring the items for an upgrade. `Improve` then finds a candidate, and if it
    // cannot be bought yet, the loop ends.
    Improve();
  }
  if (lacks_keepsakes) {
    buy_all("store_crates", "crate_arena", 1, 2);
    buy_all("store_crates", "crate_iron", 1, 1);
  } else {
    // Ribbons go first, so that the amethyst they bring is exchanged for pennies by the next line.
    buy_all("store_currency", "item_cur_hard", 10, 4);
    buy_all("store_currency", "item_cur_soft", 8000, 1);
  }
}

// Battles

/// Finds a rested hero; otherwise, if the style uses broth, heals the cheapest one.
bool SimulatedPlayer::WakeHero(std::string& hero) {
  std::vector<CharacterData*> heroes;
  for (const auto& [uid, data] : Player().Characters) heroes.push_back(data.get());
  const auto get_cost = [](const CharacterData* data) {
    // Rested heroes cost nothing, so the minimum below is a rested one if there is any.
    return IsCharacterRewardEligible(*data) ? 0 : GetCharacterHealCost(*data);
  };
  const CharacterData* cheapest = *std::ranges::min_element(heroes, {}, get_cost);
  // Prefers the strongest of the rested heroes.
  for (const CharacterData* data : heroes) {
    // Of two rested heroes with powers 40 and 55, this ends with the one with 55. If no hero is
    // rested, the cheapest one stays.
    if (get_cost(data) == 0 &&
        (get_cost(cheapest) > 0 || data->GetPowerLevel() > cheapest->GetPowerLevel())) {
      cheapest = data;
    }
  }
  hero = View(cheapest->Uid);
  // Healing must also have made the hero eligible for rewards. `hero` is set even if this returns
  // false, so callers have to look at the result first.
  return get_cost(cheapest) == 0 ||
         (style_.UsesBroth && Try([&] { HealCharacter(Player(), hero); }) &&
          IsCharacterRewardEligible(GetCharacter(Player(), hero)));
}

// Sends one hero into the most valuable mission that is available and open to his power. Without a
// rested hero it returns quietly; only the lack of a suitable mission marks the day as stuck.
void SimulatedPlayer::PlayMission() {
  PlayerModel& player = Player();
  std::string hero;
  if (!WakeHero(hero)) return;
  player.CharSelection = {hero};
  const int32_t power = ComputeTotalPowerFromSelection(player);
  const Row* best = nullptr;
  // Below zero, so that a mission worth 0 can still be chosen.
  int32_t best_value = -1;
  for (const Row& mission : account_.Content.GetRows(SheetId::StoryMissions)) {
    if (!IsSimulationAvailable(mission.GetUid()) ||
        !IsMissionPowerRequirementMet(*player.Campaign, mission.GetUid(), power)) {
      continue;
    }
    // Prefers new missions, then missing stars, then many needed keepsakes and much experience.
    const int32_t stars = GetStarsFor(*player.Campaign, mission.GetUid());
    const std::string_view keepsake = CharacterStatsUtils::GetCharacterShardType(
        mission.GetString(Missions::RecommendedCharacterId, ""));
    const int32_t lack = std::max(CountUses(keepsake) - CountHeld(keepsake), 0);
    // A hard mission with one star, 70 lacking keepsakes and 60 experience is worth 50,000 + 70 *
    // 40 + 60 = 52,860. New missions stay ahead as long as keepsakes and experience add less than
    // 50,000.
    const int32_t value = (stars == 0  ? 100'000
                           : stars < 3 ? 50'000
                                       : 0) +
                          lack * (IsMissionHardMode(mission.GetUid()) ? 40 : 20) +
                          mission.GetInt(Missions::XpReward);
    if (value <= best_value) continue;
    best_value = value;
    best = &mission;
  }
  if (!best) {
    is_stuck_ = true;
    return;
  }
  // Each 3 points of power above the suggestion add a percent, and each 3 below take one away: 75
  // with a power of 130 instead of 100 gives 75 + 30 / 3 = 85.
  const int chance = style_.WinPercent + (power - best->GetInt(Missions::SuggestedPower)) / 3;
  BattleResult battle;
  battle.MissionUid = best->GetUid();
  // A win brings one star, and two more draws at the style's percentage can add one each. At 75
  // percent, about 56 of 100 wins have three stars.
  if (Draw(100) < chance) {
    battle.Stars =
        1 + (Draw(100) < style_.WinPercent ? 1 : 0) + (Draw(100) < style_.WinPercent ? 1 : 0);
  }
  if (Try([&] { FinishMission(player, best->GetUid(), battle); }) && battle.Stars > 0) {
    missions_won_++;
  }
  // Lets the clock run, since heroes rest by time; then spends the rewards at once, so that the
  // next mission can profit.
  account_.PassSeconds(200);
  Improve();
}

void SimulatedPlayer::PlayMatch() {
  PlayerModel& player = Player();
  std::vector<std::string> heroes;
  for (const auto& [uid, data] : player.Characters) heroes.push_back(uid);
  // Puts heroes who can earn rewards first, as `true` is greater than `false`. The sort is stable,
  // so the others keep their order.
  std::ranges::stable_sort(heroes, std::greater(), [&](const std::string& uid) {
    return IsCharacterRewardEligible(GetCharacter(player, uid));
  });
  // The account must own at least three heroes.
  player.CharSelection = {heroes[0], heroes[1], heroes[2]};
  const bool has_won = Draw(100) < 55;  // Opponents are equally strong.
  const bool has_rivalry = Draw(4) == 0;
  Try([&] {
    // `ResetRewardEligibility` is only called after a win; a loss passes 0.
    ProcessArenaRewards(player, has_won, has_rivalry, has_won ? ResetRewardEligibility(player) : 0);
    FinishArenaMatch(player, has_won);
    if (has_won) player.Arena->IncrementWins();
  });
  // Tells `FollowSeason` that the season's reward is due.
  has_fought_ = true;
  account_.PassSeconds(240);
}

// Statistics

int32_t SimulatedPlayer::CountHeld(std::string_view item) const {
  return GetPlayer().Inventory->GetQuantity(item);
}

// Counts how many pieces of an item all heroes together could use until nothing is left to
// improve, without subtracting those held. Heroes not owned yet count from the beginning.
// Experience is added up in points and turned into items at the end; keepsakes and upgrades are
// counted directly.
int32_t SimulatedPlayer::CountUses(std::string_view item) const {
  const auto& content = account_.Content;
  // Takes the number of rows as the highest level, so the table must have one row per level.
  const auto max_level = static_cast<int32_t>(content.GetRows(SheetId::CharacterLevelTable).size());
  int32_t uses = 0;
  int32_t xp = 0;
  for (const std::string& hero : GetHeroes()) {
    const auto* owned = GetPlayer().Characters.Find(hero);
    const int32_t level = owned ? (*owned)->Level : 1;
    if (item == "item_cur_xp") {
      for (int32_t next = level + 1; next <= max_level; next++) {
        xp += GetLevelRow(next).GetInt(CharacterLevelTableColumnId::Xp);
      }
      // Experience towards the next level is already paid. At level 3 of 5, with 100 and 150 for
      // the next levels and 40 gained, 210 are left.
      if (owned && level < max_level) xp -= (*owned)->Xp;
    } else if (item == CharacterStatsUtils::GetCharacterShardType(hero)) {
      // Starts at rank 1 for a hero not owned yet, which includes the keepsakes for the unlocking.
      for (int32_t rank = owned ? (*owned)->Rank + 1 : 1; GetRankRow(rank).Exists(); rank++) {
        uses += GetRankRow(rank).GetInt(CharacterRankTableColumnId::Shards);
      }
    } else {
      for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
        if (!IsValidCharacterUpgradeItem(hero, GetCharacterSlotType(hero, slot), item)) continue;
        // One item per missing tier: tier 5 with a highest level of 20 leaves 15. A slot that
        // accepts several items counts in full for each of them.
        uses += max_level - std::max(owned ? (*owned)->GetSlotTier(slot) : 1, 1);
      }
    }
  }
  // Rounds down: 210 points at 50 per item are 4 uses.
  return uses + std::max(xp, 0) / ConstantUtils::Get(GameConstants::XP_PER_UNIT_CURRENCY);
}

std::string SimulatedPlayer::DescribeSurplus() const {
  constexpr int32_t kFew = 20;
  std::string surplus;
  for (const auto& [uid, item] : GetPlayer().Inventory->Items) {
    const std::string_view type = account_.Content.GetString(uid, InventoryItemsColumnId::Type, "");
    const bool makes_heroes_stronger = uid == ConstantUtils::Get(GameConstants::XP_CURRENCY) ||
                                       type == ConstantUtils::Get(GameConstants::ITEM_TYPE_SHARD) ||
                                       type == ConstantUtils::Get(GameConstants::ITEM_TYPE_UPGRADE);
    // With 130 held and 100 uses, 30 are too many. Up to `kFew` are not worth a mention.
    const int32_t count = item->Quantity - CountUses(uid);
    if (makes_heroes_stronger && count > kFew) surplus += Format("{0} {1} ", count, uid);
  }
  return surplus;
}

// Looks at the gifts of a whole month, not just at those received, and counts those of which the
// account already holds as many as it can use.
int SimulatedPlayer::CountUselessGifts() const {
  int count = 0;
  for (int day = 1; day <= RewardUtils::DAYS_OF_MONTH; day++) {
    const Row& gift =
        account_.Content.GetRow(SheetId::Rewards, RewardUtils::ConstructMonthlyRewardUid(-1, day));
    const std::string_view item = gift.GetString(RewardsColumnId::ItemUid, "");
    // Other currencies can be spent on something at any time, but experience runs out of uses once
    // the heroes are at the highest level.
    const bool is_always_useful = item != "item_cur_xp" && item.starts_with("item_cur_");
    if (!is_always_useful && CountUses(item) <= CountHeld(item)) count++;
  }
  return count;
}

// The columns must match the widths in the format of `Describe`.
std::string SimulatedPlayer::GetTitles() {
  return "player    day  level  heroes: levels             ranks        tiers  power  pennies  "
         "amethyst  ribbons"
         "  notes (of use)  upgrades (of use)  useless gifts  missions";
}

std::string SimulatedPlayer::Describe() const {
  std::string levels;
  std::string ranks;
  int32_t tiers = 0;
  int32_t power = 0;
  // Follows the fixed order of `GetHeroes` and shows zeros for heroes not owned, so that a hero
  // keeps his column from day to day.
  for (const std::string& uid : GetHeroes()) {
    const auto* hero = GetPlayer().Characters.Find(uid);
    levels += Format(" {0,2}", hero ? (*hero)->Level : 0);
    ranks += Format(" {0}", hero ? (*hero)->Rank : 0);
    tiers += hero ? (*hero)->GetTotalUpgradeValue() : 0;
    // Power is that of the strongest hero, while tiers are summed over all.
    power = std::max(power, hero ? (*hero)->GetPowerLevel() : 0);
  }
  int32_t upgrades = 0;
  int32_t uses = 0;
  for (const Row& row : account_.Content.GetRows(SheetId::CharacterUpgrades)) {
    upgrades += CountHeld(row.GetUid());
    // Upgrades without types count as held, but not as needed.
    if (!row.GetStringArray(CharacterUpgradesColumnId::Types).empty()) {
      uses += CountUses(row.GetUid());
    }
  }
  // A negative width aligns to the left. The uses are put in brackets first, so that the brackets
  // are part of the aligned text.
  return Format(
      "{0,-9} {1,3}  {2,5}  {3,-26} {4,-12} {5,5}  {6,5}  {7,7}  {8,8}  {9,7}  {10,5} {11,8}  "
      "{12,8} {13,8}  {14,13}  {15,8}",
      style_.Name, day_, GetPlayer().AccountDetails->Level, levels, ranks, tiers, power,
      CountHeld("item_cur_soft"), CountHeld("item_cur_hard"), CountHeld("item_cur_pvp"),
      CountHeld("item_cur_xp"), Format("({0})", CountUses("item_cur_xp")), upgrades,
      Format("({0})", uses), CountUselessGifts(), missions_won_);
}

}  // namespace Vantor::TarvoShared
