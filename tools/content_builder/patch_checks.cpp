#include "patch_checks.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <tuple>
#include <utility>

#include "ai_checks.h"
#include "constant_checks.h"
#include "content/configs/constants.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/shared_names.h"
#include "content/schema/world_sheets.h"
#include "core/utils/string_utils.h"
#include "offer_checks.h"
#include "parallel_lists.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "presentation/timelines/action_factory.h"
#include "reward_checks.h"
#include "ui/widgets/character_role_utils.h"

namespace Vantor {

namespace {

using Heroes = CharactersColumnId;
using Missions = StoryMissionsColumnId;
using Stores = StoresColumnId;

const ParallelLists kPatchLists[] = {
    {{ActionFireColumnId::ChargeOverrideValue, ActionFireColumnId::ProjectileChargeOverride}},
    {{ActionTimelineColumnId::Actions, ActionTimelineColumnId::Times}},
    {{AllianceRewardsColumnId::ItemCounts, AllianceRewardsColumnId::ItemUids}},
    {{Heroes::AttachmentAssetsUI, Heroes::AttachmentLocatorsUI}},
    {{EnvironmentObjectMappingColumnId::AssetName, EnvironmentObjectMappingColumnId::MapAssetName}},
    {{EventMilestoneColumnId::ItemCounts, EventMilestoneColumnId::ItemUids}},
    {{EventRewardsColumnId::ItemCounts, EventRewardsColumnId::ItemUids}},
    {{ItemContainersColumnId::ItemQuantity, ItemContainersColumnId::Items}},
    {{LootListsColumnId::Item, LootListsColumnId::Quantity, LootListsColumnId::Weight}},
    {{Missions::HighlightedQuantity, Missions::HighlightedRewards}},
    {{Missions::HighlightedRivalRewardQuantity, Missions::HighlightedRivalRewards}},
    {.Needed = {Missions::MissionDependencies}, .Optional = {Missions::MissionStarDependencies}},
    {{OperationsPersistentColumnId::RewardAmounts, OperationsPersistentColumnId::RewardItems,
      OperationsPersistentColumnId::TaskAmounts}},
    {.Needed = {Stores::StoreContent},
     .Optional = {Stores::StoreDescription,  Stores::AssetName,        Stores::StoreQuantity,
                  Stores::StoreStock,        Stores::BonusContent,     Stores::BonusQuantity,
                  Stores::StoreFlag,         Stores::StoreCurrency,    Stores::StorePrice,
                  Stores::RestockPrice,      Stores::SalePrice,        Stores::SaleStart,
                  Stores::SaleEnd,           Stores::LimitedTimeStart, Stores::LimitedTimeEnd,
                  Stores::StorePackQuantity, Stores::StorePackPrice,   Stores::PvpSpendMod,
                  Stores::UiCardTag,         Stores::UiVfxName}},
};

/// Columns that a row must have, possibly from several patches. Without them the game would fail,
/// or show or play something else. Characters who aren't heroes don't need them.
constexpr Pellix::Column kNeededColumns[] = {Missions::Story,
                                             Missions::MissionNumber,
                                             Missions::Difficulty,
                                             Missions::MapId,
                                             Missions::NpcLevel,
                                             Missions::TitleId,
                                             Missions::AssetName,
                                             MapsColumnId::AssetName,
                                             MapsColumnId::LightPackUid,
                                             MapsColumnId::MusicUid,
                                             MapsColumnId::ThumbnailAssetName,
                                             StoriesColumnId::OrderNumber,
                                             StoriesColumnId::TitleId,
                                             StoriesColumnId::DescriptionId,
                                             BuffsColumnId::DurationFormula,
                                             Heroes::DisplayNameStringId,
                                             Heroes::Role,
                                             Heroes::Rarity,
                                             Heroes::CharacterType,
                                             Heroes::Tags,
                                             Heroes::DevelopmentStatus,
                                             Heroes::Avatar,
                                             Heroes::UpgradeSlots,
                                             Heroes::HealthComponentDataUid,
                                             Heroes::MovementSpeed,
                                             Heroes::RotateSpeed,
                                             Heroes::AimSpeed,
                                             Heroes::VisionRange,
                                             Heroes::EyeHeightOffset,
                                             Heroes::WeaponHeightOffset,
                                             Heroes::WeaponIds,
                                             Heroes::AbilityId,
                                             Heroes::PassiveAbilityId,
                                             Heroes::DestinyAbilityId,
                                             Heroes::BehaviorUid,
                                             Heroes::AnimationAssetBattle,
                                             Heroes::AnimationAssetUI,
                                             Heroes::AssetNameUI,
                                             Heroes::CombatIcon};

bool IsHero(const LayeredPatch& patch, const std::string& character) {
  return patch.Get<bool>(character, Heroes::IsCollectible);
}

void CheckNeededColumns(const LayeredPatch& patch, Problems& problems) {
  const int32_t characters = Pellix::SheetIndex(SheetId::Characters).Value;
  std::map<std::pair<int32_t, std::string>, std::string> lacking;  // By sheet and row.
  for (const Pellix::Column column : kNeededColumns) {
    for (const std::string& uid : patch.Top.GetUids(column.Sheet)) {
      if (column.Sheet.Value == characters && !IsHero(patch, uid)) continue;
      if (patch.Find(uid, column)) continue;
      std::string& names = lacking[{column.Sheet.Value, uid}];
      names += (names.empty() ? "" : ", ") + std::string(patch.Top.GetName(column));
    }
  }
  for (const auto& [row, names] : lacking) {
    patch.Top.NameRow(row.second, Pellix::SheetIndex(row.first))
        .Report("it lacks " + names, problems);
  }
}

/// Memories are missions whose hero needs no rest. They must have no rewards, which players could
/// win all day. All other missions need rewards.
void CheckMissionRewards(const LayeredPatch& patch, Problems& problems) {
  const std::string memory = patch.Get("MISSION_DIFFICULTY_CANON", GameConstantsColumnId::Value);
  constexpr Pellix::Column kRewards[] = {Missions::XpReward, Missions::Rewards,
                                         Missions::RewardQuantity};
  for (const std::string& uid : patch.Top.GetUids(SheetId::StoryMissions)) {
    const bool is_memory = !memory.empty() && patch.Get(uid, Missions::Difficulty) == memory;
    for (const Pellix::Column column : kRewards) {
      if (is_memory != (patch.Find(uid, column) != nullptr)) continue;
      patch.Top.NameRow(uid, SheetId::StoryMissions)
          .Report(Pellix::Format(is_memory ? "a memory can be won without rest, so it has no {0}"
                                           : "it lacks {0}",
                                 patch.Top.GetName(column)),
                  problems);
    }
  }
}

/// Players would only see the last of two missions with the same position.
void CheckMissionPlaces(const LayeredPatch& patch, Problems& problems) {
  std::map<std::tuple<int32_t, int32_t, std::string>, std::string> missions;
  for (const std::string& uid : patch.Top.GetUids(SheetId::StoryMissions)) {
    const auto [known, is_new] = missions.try_emplace(
        {patch.Get<int32_t>(uid, Missions::Story), patch.Get<int32_t>(uid, Missions::MissionNumber),
         patch.Get(uid, Missions::Difficulty)},
        uid);
    if (is_new) continue;
    patch.Top.NameRow(uid, SheetId::StoryMissions)
        .Report("it has Story, MissionNumber and Difficulty of " + known->second, problems);
  }
}

void CheckStoryNumbers(const LayeredPatch& patch, Problems& problems) {
  std::map<int32_t, std::string> stories;
  for (const std::string& uid : patch.Top.GetUids(SheetId::Stories)) {
    const auto [known, is_new] =
        stories.try_emplace(patch.Get<int32_t>(uid, StoriesColumnId::OrderNumber), uid);
    if (is_new) continue;
    patch.Top.NameRow(uid, SheetId::Stories)
        .Report("it has the OrderNumber of " + known->second, problems);
  }
}

/// A mission that depends on itself could never be played.
void CheckMissionOrder(const LayeredPatch& patch, Problems& problems) {
  for (const std::string& uid : patch.Top.GetUids(SheetId::StoryMissions)) {
    std::set<std::string> before;
    const auto collect = [&](const auto& self, const std::string& mission) -> void {
      for (const auto& needed :
           patch.Get<std::vector<std::string>>(mission, Missions::MissionDependencies)) {
        if (before.insert(needed).second) self(self, needed);
      }
    };
    collect(collect, uid);
    if (!before.contains(uid)) continue;
    patch.Top.NameRow(uid, SheetId::StoryMissions)
        .Report("through its MissionDependencies it depends on itself", problems);
  }
}

/// Prices and amounts. The game's rules refuse most negative ones, but only when players need them.
constexpr Pellix::Column kAmountColumns[] = {AccountLevelColumnId::Xp,
                                             AllianceRewardsColumnId::ItemCounts,
                                             CharacterLevelTableColumnId::Xp,
                                             CharacterRankTableColumnId::Currency,
                                             CharacterRankTableColumnId::Shards,
                                             EventMilestoneColumnId::ItemCounts,
                                             EventRewardsColumnId::ItemCounts,
                                             ItemContainersColumnId::ItemQuantity,
                                             LootListsColumnId::Quantity,
                                             LootListsColumnId::Weight,
                                             Missions::RewardQuantity,
                                             Missions::RivalRewardQuantity,
                                             Missions::XpReward,
                                             OperationsDailyColumnId::RewardAmount,
                                             OperationsPersistentColumnId::RewardAmounts,
                                             RewardsColumnId::Amount,
                                             Stores::SalePrice,
                                             Stores::StorePackPrice,
                                             Stores::StorePackQuantity,
                                             Stores::StorePrice,
                                             Stores::StoreQuantity,
                                             UpgradeSlotsTierTableColumnId::Cost};

void CheckAmounts(const SheetBuilder& patch, Problems& problems) {
  for (const Pellix::Column column : kAmountColumns) {
    for (const std::string& uid : patch.GetUids(column.Sheet)) {
      auto amounts = patch.Get<std::vector<int32_t>>(uid, column);
      if (amounts.empty()) amounts = {patch.Get<int32_t>(uid, column)};
      for (size_t i = 0; i < amounts.size(); i++) {
        if (amounts[i] >= 0) continue;
        problems.Add(patch.GetPlace(uid, column, i),
                     Pellix::Format("{0} of {1}: {2} is below 0", patch.GetName(column),
                                    patch.NameRow(uid, column.Sheet).Name, amounts[i]));
      }
    }
  }
}

/// Columns that name sprites, which the game looks for in the atlases.
constexpr Pellix::Column kSpriteColumns[] = {AbilitiesColumnId::IconId,
                                             AvatarsColumnId::AssetName,
                                             BuffsColumnId::IconAsset,
                                             Heroes::CombatIcon,
                                             CharacterUpgradeSlotColumnId::Icon,
                                             EventsColumnId::FeaturedCharAssetName,
                                             InventoryItemsColumnId::AssetName,
                                             MapsColumnId::ThumbnailAssetName,
                                             Missions::AssetName,
                                             NewspaperColumnId::BackgroundAsset,
                                             NewspaperColumnId::FeaturedCharAssetName,
                                             NewspaperColumnId::FeaturedCrateAssetName,
                                             SquadsColumnId::AssetName,
                                             StoreBundlesColumnId::LargeAsset,
                                             StoreBundlesColumnId::SmallAsset,
                                             StoriesColumnId::MissionImage,
                                             WeaponsColumnId::IconId};

void AskForSprites(const SheetBuilder& patch, References& references) {
  for (const Pellix::Column column : kSpriteColumns) {
    for (const std::string& uid : patch.GetUids(column.Sheet)) {
      const auto sprite = patch.Get<std::string>(uid, column);
      if (!sprite.empty()) {
        references.Add(patch.NameRow(uid, column.Sheet), kSprite, sprite);
      }
    }
  }
}

void CheckRoles(const SheetBuilder& patch, Problems& problems) {
  for (const std::string& uid : patch.GetUids(SheetId::Characters)) {
    const auto role = patch.Get<std::string>(uid, Heroes::Role);
    if (role.empty() || CharacterRoleUtils::IsValidRole(role)) continue;
    patch.NameRow(uid, SheetId::Characters)
        .Report(Pellix::Format("there is no role \"{0}\"", role), problems);
  }
}

/// The game finds an action's sheet by the prefix of the action's uid.
void CheckActions(const SheetBuilder& patch, Problems& problems) {
  constexpr std::pair<SheetId, std::string_view> kPrefixes[] = {
      {SheetId::ActionAnimation, ActionFactory::ANIMATION_ACTION},
      {SheetId::ActionAudio, ActionFactory::AUDIO_ACTION},
      {SheetId::ActionFire, ActionFactory::FIRE_ACTION},
      {SheetId::ActionProjectileProtection, ActionFactory::PROJECTILE_PROTECTION_ACTION},
      {SheetId::ActionVFX, ActionFactory::VFX_ACTION},
  };
  for (const auto& [sheet, prefix] : kPrefixes) {
    for (const std::string& uid : patch.GetUids(sheet)) {
      if (uid.starts_with(prefix)) continue;
      patch.NameRow(uid, sheet).Report("the uid must begin with " + std::string(prefix), problems);
    }
  }
}

void CheckPrisms(const SheetBuilder& patch, Problems& problems) {
  for (const std::string& uid : patch.GetUids(SheetId::Volumes)) {
    const size_t length = patch.GetLength(uid, VolumesColumnId::PolygonVerts);
    if (length == 0 || (length >= 6 && length % 2 == 0)) continue;
    patch.NameRow(uid, SheetId::Volumes)
        .Report("PolygonVerts must be x and z of three corners or more", problems);
  }
}

/// Peers identify a buff by its index in the patch that adds it, so only one patch may add buffs.
void CheckBuffs(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                Problems& problems) {
  std::vector<std::string> known;
  for (const SheetBuilder& older : below) {
    if (known.empty()) known = older.GetUids(SheetId::Buffs);
  }
  if (known.empty()) return;
  for (const std::string& uid : patch.GetUids(SheetId::Buffs)) {
    if (std::ranges::find(known, uid) != known.end()) continue;
    patch.NameRow(uid, SheetId::Buffs)
        .Report("a new buff belongs in the patch that has the others", problems);
  }
}

/// A constant that names one or more rows, like "charRook, charEmber" or "item_cur_soft:100".
struct NamingConstant {
  TarvoShared::Constant<std::string_view> Constant;
  Pellix::ColumnType Names;
};

void AskForRowsOfConstants(const SheetBuilder& patch, References& references, Problems& problems) {
  using namespace TarvoShared::GameConstants;
  using Pellix::ColumnTypes::RowOf;
  constexpr Pellix::ColumnType kItem = RowOf(SheetId::InventoryItems);
  constexpr Pellix::ColumnType kHero = RowOf(SheetId::Characters);
  constexpr Pellix::ColumnType kSquad = RowOf(SheetId::Squads);
  constexpr Pellix::ColumnType kAvatar = RowOf(SheetId::Avatars);
  constexpr Pellix::ColumnType kStore = RowOf(SheetId::Stores);
  constexpr NamingConstant kConstants[] = {
      {BOT_CHARACTER_LIST, kHero},
      {BOT_SQUAD_LIST, kSquad},
      {CHEST_DEFAULT_VFX, RowOf(SheetId::UiVfx)},
      {CODE_CURRENCIES, kItem},
      {DAILY_RIVAL_REWARD_UID, kItem},
      {DEFAULT_AVATAR_ID, kAvatar},
      {ENERGY_CURRENCY, kItem},
      {HARD_CURRENCY, kItem},
      {PLAYER_FUE_FIRST_PVP_MAP, RowOf(SheetId::Maps)},
      {PLAYER_INIT_AVATAR, kAvatar},
      {PLAYER_INIT_CHARACTER_LIST, kHero},
      {PLAYER_INIT_RESOURCES_LIST, kItem},
      {PLAYER_INIT_SQUAD_LIST, kSquad},
      {PVP_CURRENCY, kItem},
      {PVP_REWARD_UID, kItem},
      {PVP_RIVAL_REWARD, kReward},
      {SOFT_CURRENCY, kItem},
      {STORE_POPUP_GEM_CURRENCY, kStore},
      {STORE_TAB_DEFAULT_CHEST, kStore},
      {STORE_TAB_DEFAULT_CURRENCY, kStore},
      {STORE_TAB_DEFAULT_FEATURED, kStore},
      {STORE_TAB_FUE2_CHEST, kStore},
      {STORE_TAB_FUE_CHEST, kStore},
      {XP_CURRENCY, kItem},
  };
  for (const auto& [constant, names] : kConstants) {
    const std::string key(constant.Key);
    const auto value = patch.Get<std::string>(key, GameConstantsColumnId::Value);
    if (value.empty()) continue;
    const CellName row = patch.NameRow(key, SheetId::GameConstants);
    for (const std::string& entry : Pellix::StringUtils::StringToList(value, ",")) {
      const std::string_view text = entry;
      const size_t colon = text.find(':');
      references.Add(row, names, Pellix::Text::Trim(text.substr(0, colon)));
      int32_t count = 0;
      if (colon != text.npos && Pellix::Numbers::ParseInt32(text.substr(colon + 1), count) !=
                                    Pellix::Numbers::ParseResult::Ok) {
        row.Report(Pellix::Format("\"{0}\" has no whole number behind its colon", text), problems);
      }
    }
  }
}

/// Requires the texts, hero portraits and animators whose names the game derives from rows.
void AskForTexts(const SheetBuilder& patch, References& references) {
  const auto ask = [&](SheetId sheet, const std::string& uid, const std::string& text) {
    references.Add(patch.NameRow(uid, sheet), Pellix::ColumnTypes::RowOf(StringsSheetId::Strings),
                   text);
  };
  for (const std::string& uid : patch.GetUids(SheetId::InventoryItems)) {
    ask(SheetId::InventoryItems, uid, uid);
  }
  for (const std::string& uid : patch.GetUids(SheetId::Squads)) {
    ask(SheetId::Squads, uid, Constants::STRINGS_NAME_PREFIX + uid);
    ask(SheetId::Squads, uid, Constants::STRINGS_DESCRIPTION_PREFIX + uid);
  }
  for (const std::string& uid : patch.GetUids(SheetId::Characters)) {
    if (!patch.Get<bool>(uid, Heroes::IsCollectible)) continue;
    references.Add(patch.NameRow(uid, SheetId::Characters), kSprite, uid);
    references.Add(patch.NameRow(uid, SheetId::Characters), {.Refers = {kAnimatorsSheet}},
                   patch.Get<std::string>(uid, Heroes::AssetName));
    for (const char* prefix :
         {Constants::STRINGS_NAME_PREFIX, Constants::STRINGS_DESCRIPTION_PREFIX,
          Constants::STRINGS_LORE_PREFIX, Constants::STRINGS_APPREARANCE_PREFIX}) {
      ask(SheetId::Characters, uid, prefix + uid);
    }
    const auto rarity = patch.Get<std::string>(uid, Heroes::Rarity);
    if (!rarity.empty()) ask(SheetId::Characters, uid, rarity);
  }
  for (const std::string& uid : patch.GetUids(SheetId::PvPMaps)) {
    const auto map = patch.Get<std::string>(uid, PvPMapsColumnId::MapName);
    if (!map.empty()) ask(SheetId::PvPMaps, uid, Constants::STRINGS_NAME_PREFIX + map);
  }
}

}  // namespace

void CheckPatch(const SheetBuilder& patch, std::span<const SheetBuilder> below,
                References& references, Problems& problems) {
  CheckLengths(patch, kPatchLists, below, problems);
  CheckNeededColumns({patch, below}, problems);
  CheckMissionRewards({patch, below}, problems);
  CheckMissionPlaces({patch, below}, problems);
  CheckStoryNumbers({patch, below}, problems);
  CheckMissionOrder({patch, below}, problems);
  CheckAmounts(patch, problems);
  CheckConstants(patch, problems);
  CheckRoles(patch, problems);
  CheckActions(patch, problems);
  AskForSprites(patch, references);
  CheckPrisms(patch, problems);
  CheckBuffs(patch, below, problems);
  CheckAIs(patch, references, problems);
  AskForTexts(patch, references);
  AskForRowsOfConstants(patch, references, problems);
  CheckRewards({patch, below}, references, problems);
  // Computing the worth of a reward that contains itself could take hours.
  if (CheckNesting({patch, below}, problems)) CheckOffers({patch, below}, problems);
}

}  // namespace Vantor
