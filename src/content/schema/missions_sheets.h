#pragma once

#include "content/schema/sheet_id.h"
#include "content/schema/words.h"

namespace Vantor {

// The missions of the campaign: place, enemies, team, conditions and rewards.
PELLIX_SHEET(SheetId::StoryMissions,
             StoryMissionsColumnId,
             (AssetName, String),
             (BossCharacterIds, Strings),
             (CanonCharacterLevel, Int),
             (CanonCharacterUid, Strings),
             (DescriptionId, String),
             (Difficulty, OneOf<MissionDifficulty>()),
             (EnemyCharacterIds, Strings),
             (EnemySquadIds, Strings),
             (HighlightedQuantity, Ints),
             (HighlightedRewards, Strings),
             (HighlightedRivalRewardQuantity, Ints),
             (HighlightedRivalRewards, Strings),
             (MapId, RowOf(SheetId::Maps)),
             (MinTeamSize, String),
             (MissionCharacterTags, Strings),
             (MissionDependencies, Strings),
             (MissionNumber, Int),
             (MissionStarDependencies, Ints),
             (NpcLevel, RowOf(SheetId::CharacterLevelTable)),
             (NumberOfPlayerCharacters, String),
             (RecommendedCharacterId, String),
             (RewardQuantity, Int),
             (Rewards, String),
             (RivalRewardQuantity, Int),
             (RivalRewards, String),
             (Story, Int),
             (SuggestedPower, Int),
             (SuggestedRole, Strings),
             (TitleId, String),
             (XpReward, Int));

// Groups of missions.
PELLIX_SHEET(SheetId::Stories,
             StoriesColumnId,
             (AssetName, String),
             (DescriptionId, StringId),
             (ForceUnlocked, Bool),
             (MissionImage, String),
             (OrderNumber, Int),
             (StarsToUnlock, Int),
             (TitleId, StringId));

PELLIX_SHEET(SheetId::Maps,
             MapsColumnId,
             (AssetName, String),
             (DefaultMapTag, String),
             (DisableLevelStartScreenWipe, String),
             (LightPackUid, RowOf(SheetId::LightPacks)),
             (MusicUid, String),
             (OverrideScriptId, String),
             (ThumbnailAssetName, String));

PELLIX_SHEET(SheetId::MapsDaily,
             MapsDailyColumnId,
             (DayOfTheWeek, String),
             (MapId, String),
             (OverrideDate, String));

// Maps that replace the arena's for a time.
PELLIX_SHEET(SheetId::MapOverride,
             MapOverrideColumnId,
             (BeginDate, Date),
             (EndDate, Date),
             (Map, String));

// The maps between which the arena changes.
PELLIX_SHEET(SheetId::PvPMaps, PvPMapsColumnId, (MapName, String));

}  // namespace Vantor
