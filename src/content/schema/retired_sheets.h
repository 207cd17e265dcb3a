#pragma once

#include "content/schema.h"

namespace Vantor {

/// Sheets that files may contain, but that the game doesn't read.
PELLIX_ENUM(RetiredSheetId, ArenaEventRewards, Chests, TempLootList);

PELLIX_SHEET(RetiredSheetId::ArenaEventRewards,
             ArenaEventRewardsColumnId,
             (ItemCounts, Ints),
             (ItemUids, Strings),
             (Levels, String),
             (Standings, String));

PELLIX_SHEET(RetiredSheetId::Chests, ChestsColumnId, (Rewards, Strings), (Type, String));

PELLIX_SHEET(RetiredSheetId::TempLootList,
             TempLootListColumnId,
             (Item, Strings),
             (Quantity, Ints),
             (Weight, Ints));

}  // namespace Vantor
