#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// Events of the arena with their featured characters.
PELLIX_SHEET(SheetId::Events,
             EventsColumnId,
             (EventKey, String),
             (EventNameId, TextId),
             (FeaturedChar, RowOf(SheetId::Characters)),
             (FeaturedCharAssetName, String),
             (FeaturedCharBundleName, String),
             (FeaturedCharCornerVfxName, RowOf(SheetId::UiVfx)),
             (FeaturedCharSourceId, TextId),
             (FeaturedCharVfxName, RowOf(SheetId::UiVfx)),
             (FeaturedCharVfxPos, Ints),
             (StartTime, Date));

// The rewards for the final standing in an event.
PELLIX_SHEET(SheetId::EventRewards,
             EventRewardsColumnId,
             (EventKey, String),
             (ItemCounts, Ints),
             (ItemUids, kRewards),
             (Levels, String),
             (Standings, String));

// The rewards for a number of wins in an event.
PELLIX_SHEET(SheetId::EventMilestone,
             EventMilestoneColumnId,
             (EventKey, String),
             (ItemCounts, Ints),
             (ItemUids, RowsOf(SheetId::InventoryItems)),
             (Wins, Int));

PELLIX_SHEET(SheetId::ArenaEvents, ArenaEventsColumnId);

PELLIX_SHEET(SheetId::ArenaMilestone,
             ArenaMilestoneColumnId,
             (ItemCounts, Ints),
             (ItemUids, kRewards),
             (Wins, Int));

PELLIX_SHEET(SheetId::ArenaRewards,
             ArenaRewardsColumnId,
             (ItemCounts, Ints),
             (ItemUids, kRewards),
             (Levels, String),
             (Standings, String));

PELLIX_SHEET(SheetId::LeaderboardRange,
             LeaderboardRangeColumnId,
             (MaxMedalPct, Float),
             (MinMedalPct, Float),
             (Players, Int));

// Tasks for a day.
PELLIX_SHEET(SheetId::OperationsDaily,
             OperationsDailyColumnId,
             (Description, TextId),
             (IsActive, Bool),
             (MaxAccountLvl, Int),
             (MinAccountLvl, Int),
             (RewardAmount, Int),
             (RewardItem, RowOf(SheetId::InventoryItems)),
             (Sort, Int),
             (TaskAmount, Int),
             (TaskType, String));

// Tasks without a time limit; entry i of each list belongs to tier i.
PELLIX_SHEET(SheetId::OperationsPersistent,
             OperationsPersistentColumnId,
             (AndroidAchievementIds, String),
             (Description, TextId),
             (IsActive, Bool),
             (IsAndroidIncremental, Bool),
             (RewardAmounts, Ints),
             (RewardItems, RowsOf(SheetId::InventoryItems)),
             (Sort, Int),
             (TaskAmounts, Ints),
             (TaskType, String));

// The wins that an alliance needs for each level of its crate.
PELLIX_SHEET(SheetId::AllianceCrates,
             AllianceCratesColumnId,
             (CrateItemUid, RowOf(SheetId::InventoryItems)),
             (CrateLevel, Int),
             (Rewards, RowsOf(SheetId::AllianceRewards)),
             (WinRequired, Int));

// What alliance crates hold. `Level`: the highest account level at which a member gets the row.
PELLIX_SHEET(SheetId::AllianceRewards,
             AllianceRewardsColumnId,
             (DataTapeQtyUi, Int),
             (ItemCounts, Ints),
             (ItemUids, kRewards),
             (Level, Int),
             (MinLegendaryDataTapeUi, Int),
             (MinUltimateDataTapeUi, Int),
             (RewardLevel, Int));

// Names for bots.
PELLIX_SHEET(SheetId::MatchmakingBot, MatchmakingBotColumnId, (Name, String));

PELLIX_SHEET(SheetId::MatchmakingQueueConfig,
             MatchmakingQueueConfigColumnId,
             (Kind, String),
             (MaxScore, Int),
             (MinScore, Int),
             (NumQueues, Int),
             (Step, Int),
             (Stride, Int),
             (Threshold, Int),
             (ThresholdDeltaPercent, Int),
             (WaitTime, Int));

// The bots of the arena, by the rating and the number of matches from which they appear.
PELLIX_SHEET(SheetId::PvPBots,
             PvPBotsColumnId,
             (BotLevel, Int),
             (EnemyBotBehavior, String),
             (EnemyTroopBehavior, String),
             (ForceBot, Bool),
             (MatchNumberMin, Int),
             (PlayerTroopBehavior, String),
             (RatingMin, Int));

}  // namespace Vantor
