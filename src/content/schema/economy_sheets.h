#pragma once

#include "content/schema/sheet_id.h"
#include "content/schema/words.h"

namespace Vantor {

// Whatever a player can hold: currencies, shards, upgrades, squads, crates.
PELLIX_SHEET(SheetId::InventoryItems,
             InventoryItemsColumnId,
             (AssetName, String),
             (DevelopmentStatus, OneOf<DevelopmentStatus>()),
             (ItemRefUid, String),
             (Name, String),
             (ReleaseTime, Date),
             (Tags, Strings),
             (Type, String),
             (UiVfxUid, RowOf(SheetId::UiVfx)));

// Fixed sets of items; both lists belong together.
PELLIX_SHEET(SheetId::ItemContainers,
             ItemContainersColumnId,
             (ItemQuantity, Ints),
             (Items, RowsOf(SheetId::InventoryItems)));

// What a draw can give; all lists belong together.
PELLIX_SHEET(SheetId::LootLists,
             LootListsColumnId,
             (GroupUid, String),
             (Item, Strings),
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

PELLIX_SHEET(SheetId::StartItemSet,
             StartItemSetColumnId,
             (ArenaRating, String),
             (CharacterList, String),
             (PlayerInitAvatar, String),
             (ResourcesList, String),
             (SquadList, String));

// A row is a store, and its lists describe its offers: entry i belongs to offer i.
PELLIX_SHEET(SheetId::Stores,
             StoresColumnId,
             (AssetName, Strings),
             (BonusContent, Strings),
             (BonusQuantity, Ints),
             (LimitedTimeEnd, Strings),
             (LimitedTimeStart, Strings),
             (PvpSpendMod, Ints),
             (RefreshInterval, Int),
             (RefreshPrice, String),
             (RestockPrice, Ints),
             (SaleEnd, Strings),
             (SalePrice, Ints),
             (SaleStart, Strings),
             (StoreContent, Strings),
             (StoreCurrency, Strings),
             (StoreDescription, Strings),
             (StoreFlag, Strings),
             (StorePackPrice, Ints),
             (StorePackQuantity, Ints),
             (StorePrice, Ints),
             (StoreQuantity, Ints),
             (StoreStock, Ints),
             (StoreType, String),
             (UiCardTag, Strings),
             (UiVfxName, Strings));

PELLIX_SHEET(SheetId::StoreBundles,
             StoreBundlesColumnId,
             (Description, String),
             (DiscountPercent, Int),
             (EndTime, Date),
             (Items, String),
             (LargeAsset, String),
             (LargeAssetBundleName, String),
             (OfferDurationSeconds, Int),
             (OfferPanelDescription, String),
             (OfferPriority, String),
             (PurchaseLimit, Int),
             (SmallAsset, String),
             (StartTime, Date),
             (Type, String));

// Offers on the front page.
PELLIX_SHEET(SheetId::StorePromotions,
             StorePromotionsColumnId,
             (BundleUid, String),
             (EndTime, String),
             (ItemUid, String),
             (OfferPanel, Bool),
             (OfferPanelDescription, String),
             (OfferPriority, Int),
             (Quantity, Int),
             (StartTime, String),
             (StoreUid, String));

}  // namespace Vantor
