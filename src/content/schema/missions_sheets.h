/*
 * Declares the campaign and the choice of maps. A mission leads through `MapId` to a row of
 * `Maps`, which the daily, override and arena sheets use as well, so a change to a map row reaches
 * all of these. Missions also refer to each other, through `MissionDependencies`. Not every tie is
 * a typed reference: `Story` is a plain number, whereas `NpcLevel` looks like a number but names a
 * row of `CharacterLevelTable`.
 */
#pragma once

#include "content/schema/mission_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// The missions of the campaign: place, enemies, team, conditions and rewards.
PELLIX_SHEET(SheetId::StoryMissions,
             StoryMissionsColumnId,
             (AssetName, String),
             (BossCharacterIds, RowsOf(SheetId::Characters)),
             (CanonCharacterLevel, Int),
             (CanonCharacterUid, RowsOf(SheetId::Characters)),
             (DescriptionId, TextId),
             (Difficulty, OneOf<MissionDifficulty>()),
             (EnemyCharacterIds, RowsOf(SheetId::Characters)),
             (EnemySquadIds, RowsOf(SheetId::Squads)),
             (HighlightedQuantity, Ints),
             (HighlightedRewards, RowsOf(SheetId::InventoryItems)),
             (HighlightedRivalRewardQuantity, Ints),
             (HighlightedRivalRewards, RowsOf(SheetId::InventoryItems)),
             (MapId, RowOf(SheetId::Maps)),
             (MinTeamSize, Int),
             (MissionCharacterTags, RowsOf(SheetId::Tags)),
             (MissionDependencies, RowsOf(SheetId::StoryMissions)),
             (MissionNumber, Int),
             (MissionStarDependencies, Ints),
             (NpcLevel, RowOf(SheetId::CharacterLevelTable)),
             (NumberOfPlayerCharacters, Int),
             (RecommendedCharacterId, RowOf(SheetId::Characters)),
             (RewardQuantity, Int),
             (Rewards, kReward),
             (RivalRewardQuantity, Int),
             (RivalRewards, kReward),
             (Story, Int),
             (SuggestedPower, Int),
             (SuggestedRole, Strings),
             (TitleId, TextId),
             (XpReward, Int));

// Groups of missions.
PELLIX_SHEET(SheetId::Stories,
             StoriesColumnId,
             (AssetName, String),
             (DescriptionId, TextId),
             (ForceUnlocked, Bool),
             (MissionImage, String),
             (OrderNumber, Int),
             (StarsToUnlock, Int),
             (TitleId, TextId));

// `AssetName` does double duty: it names the map's asset and is the key of its row in
// `MapsManifest`, which belongs to another database. Renaming the asset therefore means changing
// both. `OverrideScriptId` is separate from the script that the map's own database keeps in
// `Metadata`.
PELLIX_SHEET(SheetId::Maps,
             MapsColumnId,
             (AssetName, RowOf(MapContentsManifestSheetId::MapsManifest)),
             (DefaultMapTag, String),
             (DisableLevelStartScreenWipe, Bool),
             (LightPackUid, RowOf(SheetId::LightPacks)),
             (MusicUid, RowOf(SheetId::Audio)),
             (OverrideScriptId, kScript),
             (ThumbnailAssetName, String));

// Ties maps to days, by weekday or by date. `DayOfTheWeek` is free text rather than an enum, so
// this schema doesn't list the accepted spellings.
PELLIX_SHEET(SheetId::MapsDaily,
             MapsDailyColumnId,
             (DayOfTheWeek, String),
             (MapId, RowOf(SheetId::Maps)),
             (OverrideDate, Date));

// Maps that replace the arena's for a time.
PELLIX_SHEET(SheetId::MapOverride,
             MapOverrideColumnId,
             (BeginDate, Date),
             (EndDate, Date),
             (Map, RowOf(SheetId::Maps)));

// The maps between which the arena rotates.
PELLIX_SHEET(SheetId::PvPMaps, PvPMapsColumnId, (MapName, RowOf(SheetId::Maps)));

}  // namespace Vantor
