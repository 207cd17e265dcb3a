/*
 * Changes a player's model directly, without the prices and conditions of play. Cheats that set
 * character values turn their selector into a list of the player's own records through
 * `GetApplicableCharacters` and write to these, so nothing has to be stored back. Item cheats
 * state a target amount, which `SetItem` turns into an addition or a deduction. `ResetPlayer`
 * checks the initial characters and builds the inventory before it replaces the old state.
 */
#include "player_model/rules/cheats.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/utils/string_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/team_rules.h"
#include "shared_support/development_status.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::PlayerCheatsUtils {

using ConstantUtils::GetList;
using Pellix::Row;
using Pellix::StringUtils;
using Portway::SharedUtils::HasValidDevelopmentStatus;

/// The given uid; for `ALL`, the uids of all rows that players may own.
static std::vector<std::string_view> GetUids(std::string_view uids, Pellix::Column status) {
  // A single uid is returned unchecked, so callers must find out whether it exists. The view still
  // refers to the caller's text.
  if (uids != ALL) return {uids};
  std::vector<std::string_view> all;
  for (const Row& row : GetContent().GetRows(status.Sheet)) {
    if (HasValidDevelopmentStatus(GetContent(), row.GetUid(), status)) all.push_back(row.GetUid());
  }
  return all;
}

RecordList<CharacterData> TryForceUnlockCharacter(PlayerModel& player,
                                                  std::string_view characters) {
  const auto uids = GetUids(characters, CharactersColumnId::DevelopmentStatus);
  // Every missing character is checked before the first is added, so that a refusal halfway
  // through the list doesn't leave some of them unlocked.
  for (const std::string_view uid : uids) {
    if (player.Characters.ContainsKey(uid)) continue;
    if (!CharacterStatsUtils::IsCollectible(uid)) {
      throw FatalException(GameStatus::PlayerCharacterNotFound,
                           "Character doesn't exist " + std::string(uid));
    }
    ValidateNewCharacter(uid);
  }
  RecordList<CharacterData> unlocked;
  // Owned characters are included, so the result follows `uids`: for `ALL` that is the order of
  // the content rows, whenever the player got each character.
  for (const std::string_view uid : uids) {
    if (!player.Characters.ContainsKey(uid)) AddCharacter(player, uid);
    unlocked.push_back(player.Characters.Get(uid));
  }
  return unlocked;
}

/// The characters that a cheat changes. `ALL` first unlocks the missing ones.
static RecordList<CharacterData> GetApplicableCharacters(PlayerModel& player,
                                                         std::string_view characters) {
  if (characters == ALL) return TryForceUnlockCharacter(player, ALL);
  if (characters != OWN) {
    // The result is not used; the call checks the uid before the record is fetched.
    GetCharacter(player, characters);
    return {player.Characters.Get(characters)};
  }
  RecordList<CharacterData> list;
  for (const auto& [uid, character] : player.Characters) list.push_back(character);
  return list;
}

void LockCharacter(PlayerModel& player, std::string_view characters) {
  const StringUtils::List initial = GetList(GameConstants::PLAYER_INIT_CHARACTER_LIST);
  const auto is_initial = [&](std::string_view uid) {
    return std::find(initial.begin(), initial.end(), uid) != initial.end();
  };
  if (characters != ALL) {
    if (!is_initial(characters)) player.Characters.Remove(characters);
    return;
  }
  // The initial characters keep their records and thus their progress. The player's map is
  // replaced only after the loop, so an exception there leaves it as it was.
  RecordMap<CharacterData> kept;
  for (const std::string& uid : initial) {
    GetCharacter(player, uid);
    kept.Set(uid, player.Characters.Get(uid));
  }
  player.Characters = kept;
}

void SetCharacterXp(PlayerModel& player, std::string_view characters, int32_t xp) {
  for (const auto& character : GetApplicableCharacters(player, characters)) character->Xp = xp;
}

void SetCharacterLevel(PlayerModel& player, std::string_view characters, int32_t level) {
  // Comes before the characters are looked up, so that `ALL` with an unknown level doesn't unlock
  // the missing ones as a side effect.
  if (!GetLevelRow(level).Exists()) return;
  for (const auto& character : GetApplicableCharacters(player, characters)) {
    character->Level = level;
    // Follows the new level, since the level decides which slots open.
    TryUnlockCharacterSlots(*character);
  }
}

void SetCharacterRank(PlayerModel& player, std::string_view characters, int32_t rank) {
  // As with levels, an unknown rank ends the call before `ALL` can unlock anything.
  if (!GetRankRow(rank).Exists()) return;
  for (const auto& character : GetApplicableCharacters(player, characters)) character->Rank = rank;
}

void SetCharacterSlot(PlayerModel& player, std::string_view characters, std::string_view slot,
                      int32_t tier) {
  for (const auto& character : GetApplicableCharacters(player, characters)) {
    if (!character->SlotTiers) continue;
    std::vector<int32_t>& tiers = *character->SlotTiers;
    const auto slots =
        GetContent().GetStringArray(View(character->Uid), CharactersColumnId::UpgradeSlots);
    // Positions in the content list match those in `tiers`. An unknown slot gives `slots.size()`,
    // which the comparison below rejects; taking the smaller size also covers lists of different
    // lengths.
    const size_t place = std::find(slots.begin(), slots.end(), slot) - slots.begin();
    if (slot == ALL) {
      std::fill(tiers.begin(), tiers.end(), tier);
    } else if (place < std::min(slots.size(), tiers.size())) {
      tiers[place] = tier;
    }
  }
}

void SetCharacterFull(PlayerModel& player, std::string_view characters,
                      CharacterStatsUtils::Spread ranks, CharacterStatsUtils::Spread upgrades,
                      CharacterStatsUtils::Spread levels) {
  // One counter serves all characters. Starting it anew for each would repeat the same seeds while
  // the time stays the same.
  int32_t draw = 0;
  for (const auto& character : GetApplicableCharacters(player, characters)) {
    CharacterStatsUtils::SetRankUpgradeLevel(*character, ranks, upgrades, levels, draw);
  }
}

static void AddSquad(PlayerModel& player, std::string_view squad) {
  player.Squads.Set(squad, std::make_shared<SquadData>(SquadData{std::string(squad)}));
}

RecordList<SquadData> TryForceUnlockSquad(PlayerModel& player, std::string_view squads) {
  RecordList<SquadData> unlocked;
  // A single pass is enough here, unlike for characters: for `ALL` the uids come from existing
  // rows, so only a single given uid can be refused.
  for (const std::string_view uid : GetUids(squads, SquadsColumnId::DevelopmentStatus)) {
    if (!player.Squads.ContainsKey(uid)) {
      if (!GetContent().HasUid(SheetId::Squads, uid)) {
        throw FatalException(GameStatus::PlayerSquadNotFound,
                             "Squad doesn't exist " + std::string(uid));
      }
      AddSquad(player, uid);
    }
    unlocked.push_back(player.Squads.Get(uid));
  }
  return unlocked;
}

static void SetItem(PlayerModel& player, std::string_view item, int32_t amount) {
  // With 7 owned, an amount of -1 counts as 0 and gives -7, so 7 are deducted; an equal amount
  // changes nothing. As the target is at least 0, the lowest difference for a 32-bit quantity is
  // -2147483647, which can still be negated.
  const int32_t difference = Portway::SharedUtils::Saturate(int64_t{std::max(amount, 0)} -
                                                            player.Inventory->GetQuantity(item));
  if (difference > 0) AddResource(player, item, difference);
  if (difference < 0) DeductResource(player, item, -difference);
}

void SetInventoryItem(PlayerModel& player, std::string_view items, std::string_view type,
                      int32_t amount) {
  if (items != ALL) return SetItem(player, items, amount);
  for (const Row& row : GetContent().GetRows(SheetId::InventoryItems)) {
    if (row.GetString(InventoryItemsColumnId::Type) == type) SetItem(player, row.GetUid(), amount);
  }
}

void SetCharacterShards(PlayerModel& player, std::string_view character, int32_t amount) {
  const std::string_view shard = CharacterStatsUtils::GetCharacterShardType(character);
  if (!shard.empty()) SetItem(player, shard, amount);
}

void GrantLotsOfEverything(PlayerModel& player) {
  const auto grant = [&](const Constant<std::string_view>& type, int32_t amount) {
    // The amounts are totals and not gifts: a player with 2,000,000 of a currency drops to
    // 1,234,567.
    SetInventoryItem(player, ALL, ConstantUtils::Get(type), amount);
  };
  grant(GameConstants::ITEM_TYPE_CURRENCY, 1'234'567);
  grant(GameConstants::ITEM_TYPE_SHARD, 1234);
  grant(GameConstants::ITEM_TYPE_UPGRADE, 1234);
}

void SetAccountLevel(PlayerModel& player, int32_t level) {
  if (level <= 0 || !GetAccountLevelRow(level).Exists()) return;
  player.AccountDetails->Level = level;
  // Experience counts from the start of the current level, so the amount from the old level would
  // not fit.
  player.AccountDetails->Xp = 0;
}

void SetPlayerPower(PlayerModel& player, int32_t power) { player.PowerBonus = power; }

void SetLoginDays(PlayerModel& player, int32_t consecutive_days, int32_t monthly_days) {
  if (consecutive_days >= 0) player.ConsecutiveLiveDays = consecutive_days;
  if (monthly_days >= 0) player.LiveDaysThisMonth = monthly_days;
  // Two days back leaves a whole day without a reward, whatever the time of day.
  player.LastDailyLoginRewardTimestamp = GetNow() - 2 * DateTimeUtils::ONE_DAY_MS;
}

void ForceUnlockAllMissions(PlayerModel& player) {
  const int32_t stars = ConstantUtils::Get(GameConstants::MISSION_STARS_AVAILABLE);
  for (const Row& row : GetContent().GetRows(SheetId::StoryMissions)) {
    // Each mission gets a record of its own, so that a later change to one result doesn't reach
    // the others.
    player.Campaign->MissionResults.Set(row.GetUid(), std::make_shared<MissionResult>(MissionResult{
                                                          .Stars = stars, .Time = GetNow()}));
  }
}

void SetArenaStats(PlayerModel& player, int32_t rating, int32_t streak, bool did_win) {
  constexpr int32_t kMaxRating = 3000;
  // Only the upper end is limited, so a negative streak passes unchanged. The rating is limited at
  // both ends.
  player.Arena->Streak = std::min(ConstantUtils::Get(GameConstants::PVP_RATING_MAX_STREAK), streak);
  player.Arena->SetRating(std::clamp(rating, 0, kMaxRating));
  player.Arena->DidWin = did_win;
  player.Arena->DidCompleteFUE = true;
}

void GrantArenaWins(PlayerModel& player, int32_t wins) {
  player.Arena->IncrementWins(std::max(wins, 0));
}

void SetDailyRival(PlayerModel& player, const OptionalText& rival_id) {
  player.DailyRival->DailyRivalId = rival_id;
}

void SetDailyRivalEndTime(PlayerModel& player, int64_t time) {
  player.DailyRival->EndTimestamp = time;
}

void UnlockStarterPack(PlayerModel& player, std::string_view bundle) {
  if (bundle.empty()) return;
  const auto activity = std::make_shared<BundleActivity>();
  activity->Uid = bundle;
  activity->ExpirationTime = GetNow() + 3 * DateTimeUtils::ONE_HOUR_MS;
  player.Store->BundleHistory.Set(bundle, activity);
}

void SetAllBundleExpirationTimes(PlayerModel& player, int32_t seconds_from_now) {
  // A negative number puts the end in the past, so that the bundles expire at once. The time is
  // read once, which gives all of them the same end.
  const int64_t end = GetNow() + seconds_from_now * DateTimeUtils::ONE_SECOND_MS;
  ForceResetOfRefreshTimes(player);
  for (const auto& [uid, bundle] : player.Store->LimitedDurationBundles) {
    bundle->ExpirationTime = end;
  }
}

/// Reads entries such as "item_cur_soft:1000".
static std::shared_ptr<Inventory> GetInitialInventory() {
  auto inventory = std::make_shared<Inventory>();
  for (const std::string& entry : GetList(GameConstants::PLAYER_INIT_RESOURCES_LIST)) {
    const StringUtils::List parts = StringUtils::StringToList(entry, ":");
    // An entry without an amount has only one part and is refused rather than read as zero.
    if (parts.size() != 2) {
      throw FatalException(GameStatus::MetaInconsistent, "Malformed resource: " + entry);
    }
    inventory->AddItem(parts[0], Portway::SharedUtils::Parse(parts[1]));
  }
  return inventory;
}

void ResetPlayer(PlayerModel& player) {
  const StringUtils::List characters = GetList(GameConstants::PLAYER_INIT_CHARACTER_LIST);
  // All characters are checked, and the next line builds the whole inventory, before anything is
  // changed. A bad character or resource entry thus stops the reset while the player is still as
  // before.
  for (const std::string& character : characters) ValidateNewCharacter(character);
  player.Inventory = GetInitialInventory();
  SetAccountLevel(player, 1);
  player.Characters.Clear();
  // Must come before the characters are added, because `AddCharacter` also unlocks their avatars.
  player.AccountDetails->UnlockedAvatars.clear();
  for (const std::string& character : characters) AddCharacter(player, character);
  player.Squads.Clear();
  for (const std::string& squad : GetList(GameConstants::PLAYER_INIT_SQUAD_LIST)) {
    AddSquad(player, squad);
  }
  player.Campaign->MissionResults.Clear();
  // Keeps the history entries and drops only their statistics.
  for (const auto& [uid, store] : player.Store->PurchaseHistory) store->Statistics.reset();
}

}  // namespace Vantor::TarvoShared::PlayerCheatsUtils
