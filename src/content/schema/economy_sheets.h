/*
 * Declares what players can own, win and buy. `InventoryItems` is the hub: daily rewards, store
 * currencies and promotions refer to its rows, and `ItemRefUid` leads on from an item to what it
 * stands for, in one of six sheets. One of these is `InventoryItems` itself, so following the link
 * may yield another item with a link of its own. Where lists are parallel, position is the only
 * tie: if a store has offers A, B and C and a new one goes in at index 1, B and C move to 2 and 3
 * in every list that describes them, or prices end up on the wrong offers.
 */
#pragma once

#include "content/schema/character_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// Items, such as currencies, shards, upgrades, squads and crates.
PELLIX_SHEET(SheetId::InventoryItems,
             InventoryItemsColumnId,
             (AssetName, String),
             (DevelopmentStatus, OneOf<DevelopmentStatus>()),
             (ItemRefUid,
              RowOf(SheetId::Characters,
                    SheetId::CharacterUpgrades,
                    SheetId::InventoryItems,
                    SheetId::ItemContainers,
                    SheetId::LootLists,
                    SheetId::Squads)),
             (Name, String),
             (ReleaseTime, Date),
             (Tags, Strings),
             (Type, String),
             (UiVfxUid, RowOf(SheetId::UiVfx)));

// Rewards that are given together, as parallel lists.
PELLIX_SHEET(SheetId::ItemContainers,
             ItemContainersColumnId,
             (ItemQuantity, Ints),
             (Items, kRewards));

// The possible results of a loot roll, as parallel lists.
PELLIX_SHEET(SheetId::LootLists,
             LootListsColumnId,
             (GroupUid, String),
             (Item, kRewards),
             (Quantity, Ints),
             (Weight, Ints));

// The time in which a group of loot lists is current.
PELLIX_SHEET(SheetId::LootListGroups, LootListGroupsColumnId, (EndTime, Date), (StartTime, Date));

// Daily rewards.
PELLIX_SHEET(SheetId::Rewards,
             RewardsColumnId,
             (Amount, Int),
             (ItemUid, RowOf(SheetId::InventoryItems)),
             (XpCharacterUid, String));

// What a player begins with. Characters, resources, squads and the avatar are plain strings here,
// so the column types don't say which sheet they belong to, as `RowOf` would. Whoever renames a
// character or squad can't find its use in this sheet by following typed references.
PELLIX_SHEET(SheetId::StartItemSet,
             StartItemSetColumnId,
             (ArenaRating, Int),
             (CharacterList, Strings),
             (PlayerInitAvatar, String),
             (ResourcesList, Strings),
             (SquadList, Strings));

// A row is a store, and its lists describe its offers: entry i belongs to offer i.
PELLIX_SHEET(SheetId::Stores,
             StoresColumnId,
             (AssetName, Strings),
             (BonusContent, RowsOf(SheetId::InventoryItems)),
             (BonusQuantity, Ints),
             (LimitedTimeEnd, Dates),
             (LimitedTimeStart, Dates),
             (PvpSpendMod, Ints),
             (RefreshInterval, Int),
             (RefreshPrice, Int),
             (RestockPrice, Ints),
             (SaleEnd, Dates),
             (SalePrice, Ints),
             (SaleStart, Dates),
             (StoreContent,
              RowsOf(SheetId::InventoryItems, SheetId::LootLists, SheetId::StoreBundles)),
             (StoreCurrency, RowsOf(SheetId::InventoryItems)),
             (StoreDescription, TextIds),
             (StoreFlag, Strings),
             (StorePackPrice, Ints),
             (StorePackQuantity, Ints),
             (StorePrice, Ints),
             (StoreQuantity, Ints),
             (StoreStock, Ints),
             (StoreType, String),
             (UiCardTag, Strings),
             (UiVfxName, Strings));

// Packs for sale, reached from a store through `StoreContent` or from the front page through
// `BundleUid`. In spite of its name, `Items` has the type `kReward`, not the `kRewards` that goes
// with lists of quantities elsewhere. `StartTime` and `EndTime` are points in time, but
// `OfferDurationSeconds` is a length: 86400 means one day.
PELLIX_SHEET(SheetId::StoreBundles,
             StoreBundlesColumnId,
             (Description, TextId),
             (DiscountPercent, Int),
             (EndTime, Date),
             (Items, kReward),
             (LargeAsset, String),
             (LargeAssetBundleName, String),
             (OfferDurationSeconds, Int),
             (OfferPanelDescription, TextId),
             (OfferPriority, Int),
             (PurchaseLimit, Int),
             (SmallAsset, String),
             (StartTime, Date),
             (Type, String));

// Offers on the front page.
PELLIX_SHEET(SheetId::StorePromotions,
             StorePromotionsColumnId,
             (BundleUid, RowOf(SheetId::StoreBundles)),
             (EndTime, Date),
             (ItemUid, RowOf(SheetId::InventoryItems)),
             (OfferPanel, Bool),
             (OfferPanelDescription, TextId),
             (OfferPriority, Int),
             (Quantity, Int),
             (StartTime, Date),
             (StoreUid, RowOf(SheetId::Stores)));

}  // namespace Vantor
