#include "reward_checks.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "content/schema/characters_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/operation_tracking.h"

namespace Vantor {

namespace {

using Texts = std::vector<std::string>;
using Pellix::Format;
using Pellix::Numbers;
using Pellix::StringUtils;
using Tasks = OperationsPersistentColumnId;
using TarvoShared::OperationTypes;

/// The list in `References` of items that milestones, tasks and logins may give.
constexpr const char* kUsableItems = "InventoryItems other than crates";
/// The list in `References` of items that players can get.
constexpr const char* kGains = "what loot, shops, missions and tasks give";
/// The list in `References` of heroes that have their own upgrade item.
constexpr const char* kUpgraded = "CharacterUid of CharacterUpgrades";

/// The items of a cell, whether it is a list or not.
Texts GetItems(const SheetBuilder& patch, const std::string& uid, Pellix::Column column) {
  const auto item = patch.Get<std::string>(uid, column);
  return item.empty() ? patch.Get<Texts>(uid, column) : Texts{item};
}

bool IsCrate(const LayeredPatch& patch, const std::string& item) {
  const std::string type = patch.Get(item, InventoryItemsColumnId::Type);
  return !type.empty() && type == patch.Get("ITEM_TYPE_CHEST", GameConstantsColumnId::Value);
}

/// Milestones and tasks give crates unopened, and players can't open crates that they own. Logins
/// open them, but only show the crate. `reward_daily_crate` is no reward for a login.
void RefuseCrates(const LayeredPatch& patch, References& references) {
  for (const std::string& uid : patch.Top.GetUids(SheetId::InventoryItems)) {
    if (!IsCrate(patch, uid)) references.AddRow(kUsableItems, uid);
  }
  constexpr Pellix::Column kRewards[] = {EventMilestoneColumnId::ItemUids,
                                         OperationsDailyColumnId::RewardItem, Tasks::RewardItems,
                                         RewardsColumnId::ItemUid};
  for (const Pellix::Column column : kRewards) {
    for (const std::string& uid : patch.Top.GetUids(column.Sheet)) {
      if (uid == "reward_daily_crate") continue;
      for (const std::string& item : GetItems(patch.Top, uid, column)) {
        references.Add(patch.Top.NameRow(uid, column.Sheet), {.Refers = {kUsableItems}}, item);
      }
    }
  }
}

/// Kinds of rewards that contain others, in the order in which the game searches them for a uid.
enum HolderKind { kLootList, kContainer, kCrate };
/// The column with the contents of each `HolderKind`.
constexpr Pellix::Column kContents[] = {LootListsColumnId::Item, ItemContainersColumnId::Items,
                                        InventoryItemsColumnId::ItemRefUid};
/// A row that may have contents, by kind and uid.
using Holder = std::pair<HolderKind, std::string>;

Texts GetContents(const LayeredPatch& patch, const Holder& holder) {
  const auto& [kind, uid] = holder;
  const SheetBuilder* source = patch.Find(uid, kContents[kind]);
  if (!source || (kind == kCrate && !IsCrate(patch, uid))) return {};
  return GetItems(*source, uid, kContents[kind]);
}

/// `season`: the prefix of the loot lists that currently replace others; may be empty.
Holder FindHolder(const LayeredPatch& patch, const std::string& uid, const std::string& season) {
  if (patch.Find(uid, kContents[kLootList])) {
    const std::string variant = season + uid;
    return {kLootList, patch.Find(variant, kContents[kLootList]) ? variant : uid};
  }
  return {patch.Find(uid, kContents[kContainer]) ? kContainer : kCrate, uid};
}

/// Whether `reward` is or can contain `holder`.
bool LeadsTo(const Holder& holder, const LayeredPatch& patch, const std::string& reward,
             const std::string& season) {
  std::set<Holder> found;
  for (Texts rest = {reward}; !rest.empty();) {
    const Holder next = FindHolder(patch, rest.back(), season);
    rest.pop_back();
    if (!found.insert(next).second) continue;
    const Texts contents = GetContents(patch, next);
    rest.insert(rest.end(), contents.begin(), contents.end());
  }
  return found.contains(holder);
}

/// Players must be able to get two items for each hero: the keepsake, for unlocking and ranks, and
/// the upgrade item, a reward of events that feature the hero.
void AskForItemsOfHeroes(const SheetBuilder& patch, References& references, Problems& problems) {
  constexpr Pellix::Column kGivers[] = {
      AllianceRewardsColumnId::ItemUids,
      EventMilestoneColumnId::ItemUids,
      EventRewardsColumnId::ItemUids,
      ItemContainersColumnId::Items,
      LootListsColumnId::Item,
      OperationsDailyColumnId::RewardItem,
      RewardsColumnId::ItemUid,
      StoreBundlesColumnId::Items,
      StoresColumnId::StoreContent,
      StoryMissionsColumnId::Rewards,
      StoryMissionsColumnId::RivalRewards,
      Tasks::RewardItems,
  };
  for (const Pellix::Column column : kGivers) {
    for (const std::string& uid : patch.GetUids(column.Sheet)) {
      for (const std::string& item : GetItems(patch, uid, column)) references.AddRow(kGains, item);
    }
  }
  for (const std::string& uid : patch.GetUids(SheetId::Characters)) {
    if (!patch.Get<bool>(uid, CharactersColumnId::IsCollectible)) continue;
    const CellName row = patch.NameRow(uid, SheetId::Characters);
    const auto keepsake = patch.Get<std::string>(uid, CharactersColumnId::Shard);
    if (keepsake.empty()) {
      row.Report("a hero needs a Shard", problems);
    } else {
      references.Add(row, {.Refers = {kGains}}, keepsake);
    }
    references.Add(row, {.Refers = {kUpgraded}}, uid);
  }
  for (const std::string& uid : patch.GetUids(SheetId::CharacterUpgrades)) {
    const auto hero = patch.Get<std::string>(uid, CharacterUpgradesColumnId::CharacterUid);
    if (hero.empty()) continue;
    references.AddRow(kUpgraded, hero);
    references.Add(patch.NameRow(uid, SheetId::CharacterUpgrades), {.Refers = {kGains}}, uid);
  }
}

/// A hero and its keepsake must name each other.
void CheckKeepsakes(const LayeredPatch& patch, Problems& problems) {
  const std::string type = patch.Get("ITEM_TYPE_SHARD", GameConstantsColumnId::Value);
  for (const std::string& uid : patch.Top.GetUids(SheetId::InventoryItems)) {
    if (type.empty() || patch.Get(uid, InventoryItemsColumnId::Type) != type) continue;
    const CellName row = patch.Top.NameRow(uid, SheetId::InventoryItems);
    const std::string hero = patch.Get(uid, InventoryItemsColumnId::ItemRefUid);
    if (!patch.Get<bool>(hero, CharactersColumnId::IsCollectible)) {
      row.Report(Format("\"{0}\" lacks IsCollectible", hero), problems);
    } else if (patch.Get(hero, CharactersColumnId::Shard) != uid) {
      row.Report(Format("it is not the Shard of {0}", hero), problems);
    }
  }
}

/// How many heroes new players don't have yet. An empty `role` stands for all roles.
int CountHeroesToCome(const LayeredPatch& patch, std::string_view role) {
  std::set<std::string> heroes = patch.GetUids(SheetId::Characters);
  std::erase_if(heroes, [&](const std::string& uid) {
    return !patch.Get<bool>(uid, CharactersColumnId::IsCollectible) ||
           (!role.empty() && patch.Get(uid, CharactersColumnId::Role) != role);
  });
  const std::string first = patch.Get("PLAYER_INIT_CHARACTER_LIST", GameConstantsColumnId::Value);
  for (const std::string& uid : StringUtils::StringToList(first, ",")) {
    heroes.erase(std::string(Pellix::Text::Trim(uid)));
  }
  return static_cast<int>(heroes.size());
}

void CheckGoals(const LayeredPatch& patch, Problems& problems) {
  for (const std::string& uid : patch.Top.GetUids(SheetId::OperationsPersistent)) {
    const std::string type = patch.Get(uid, Tasks::TaskType);
    const auto goals = patch.Get<std::vector<int32_t>>(uid, Tasks::TaskAmounts);
    std::string_view role;
    if (type.starts_with(OperationTypes::COLLECT_CHARACTER_ROLE)) {
      role = std::string_view(type).substr(OperationTypes::COLLECT_CHARACTER_ROLE.size());
    } else if (type != OperationTypes::COLLECT_ANY_CHARACTER) {
      continue;
    }
    const int heroes = CountHeroesToCome(patch, role);
    if (goals.empty() || goals.back() <= heroes) continue;
    patch.Top.NameRow(uid, SheetId::OperationsPersistent)
        .Report(Format("nobody can reach {0}, since only {1} such heroes have to be won",
                       goals.back(), heroes),
                problems);
  }
}

/// Divides the numbers 1 to `last` at the ends of ranges like "2-10". Returns at least one number
/// of each part.
std::set<int32_t> GetParts(const Texts& ranges, int32_t last) {
  std::set<int32_t> parts = {1};
  for (const std::string& range : ranges) {
    for (const std::string& edge : StringUtils::StringToList(range, "-")) {
      int32_t number = 0;
      if (Numbers::ParseInt32(edge, number) != Numbers::ParseResult::Ok) continue;
      for (const int32_t part : {number, number + 1}) {
        if (part > 1 && part <= last) parts.insert(part);
      }
    }
  }
  return parts;
}

/// For which account levels and final places an event has rewards. Entries with the same index
/// belong together.
struct PlaceRewards {
  Texts Levels;
  Texts Places;

  bool Has(int32_t level, int32_t place) const {
    using TarvoShared::ArenaUtils::Match;
    for (size_t i = 0; i < Levels.size(); i++) {
      if (Match(level, Levels[i], false) && Match(place, Places[i], true)) return true;
    }
    return false;
  }
  /// A level and a place without rewards; empty if all have some.
  std::optional<std::pair<int32_t, int32_t>> FindGap(int32_t last_level) const {
    constexpr int32_t kLastPlace = 99'999;
    for (const int32_t level : GetParts(Levels, last_level)) {
      for (const int32_t place : GetParts(Places, kLastPlace)) {
        if (!Has(level, place)) return std::pair(level, place);
      }
    }
    return std::nullopt;
  }
};

void CheckPlaces(const LayeredPatch& patch, Problems& problems) {
  using Rewards = EventRewardsColumnId;
  int32_t last_level = 1;
  for (const std::string& uid : patch.GetUids(SheetId::AccountLevel)) {
    last_level = std::max(last_level, patch.Get<int32_t>(uid, AccountLevelColumnId::Level));
  }
  std::map<std::string, PlaceRewards> rewards;
  for (const std::string& uid : patch.GetUids(SheetId::EventRewards)) {
    PlaceRewards& of_key = rewards[patch.Get(uid, Rewards::EventKey)];
    of_key.Levels.push_back(patch.Get(uid, Rewards::Levels));
    of_key.Places.push_back(patch.Get(uid, Rewards::Standings));
  }
  std::set<std::string> checked;
  for (const std::string& uid : patch.Top.GetUids(SheetId::Events)) {
    const std::string key = patch.Get(uid, EventsColumnId::EventKey);
    if (key.empty() || !checked.insert(key).second) continue;
    const auto gap = rewards[key].FindGap(last_level);
    if (!gap) continue;
    patch.Top.NameRow(uid, SheetId::Events)
        .Report(Format("EventRewards has nothing of {0} for place {1} at level {2}", key,
                       gap->second, gap->first),
                problems);
  }
}

}  // namespace

bool CheckNesting(const LayeredPatch& patch, Problems& problems) {
  bool is_finite = true;
  const std::set<std::string> groups = patch.GetUids(SheetId::LootListGroups);
  for (const HolderKind kind : {kLootList, kContainer, kCrate}) {
    const Pellix::Column column = kContents[kind];
    for (const std::string& uid : patch.GetUids(column.Sheet)) {
      const auto group = std::ranges::find_if(groups, [&](const std::string& name) {
        return kind == kLootList && uid.starts_with(name + "-");
      });
      const std::string season = group == groups.end() ? "" : *group + "-";
      const Texts contents = GetContents(patch, {kind, uid});
      for (size_t i = 0; i < contents.size(); i++) {
        if (!LeadsTo({kind, uid}, patch, contents[i], season)) continue;
        is_finite = false;
        // Leaves out the season's prefix, so that a repeated season is only reported once.
        problems.Add(
            patch.Find(uid, column)->GetPlace(uid, column, i),
            Format("{0} contains itself through {1}", uid.substr(season.size()), contents[i]));
      }
    }
  }
  return is_finite;
}

void CheckRewards(const LayeredPatch& patch, References& references, Problems& problems) {
  RefuseCrates(patch, references);
  AskForItemsOfHeroes(patch.Top, references, problems);
  CheckKeepsakes(patch, problems);
  CheckGoals(patch, problems);
  CheckPlaces(patch, problems);
}

}  // namespace Vantor
