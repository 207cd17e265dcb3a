#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

/// Spans of real time, mostly from a click until its screen is shown.
PELLIX_ENUM(ProfilerRegionId, Invalid, ColdBoot, EnvironmentSelect, IapDisclosure, QualitySettings,
            DevAuth, BattleClick, BattleLoad, BattleLocalLoad, BattleWait, PveBattleResultsLoad,
            ReturnFromBattleToMissionSelectLoad, ReturnFromBattleToMissionDetailsLoad, CampaignLoad,
            MissionSelectLoad, MissionDetailsLoad, CharCollectionLoad, CharCollectionDetailsLoad,
            CharCollectionDetailsInfoLoad, CharacterRankUpLoad, CharacterLevelUpLoad,
            CharacterUnlockLoad, ShopLoad, AllianceLoad, AllianceJoinLoad, TasksLoad,
            ShopItemPurchaseLoad, PvpLobbyLoad = 28, PvpLeaderboardLoad, PvpDailyRivalLoad,
            CharacterAbilityUpgradeLoad, EditProfileLoad, OpenSettingsLoad, SaveSettingsLoad,
            SavePlayerLoad, PvPMatchmakingLoad, PvPBattleLoad, PvPBattleWaitLoad,
            PVPBattleResultsLoad, ReturnFromPvPLoad);

/// Moments at which memory or battery are measured.
PELLIX_ENUM(ProfilerMarkerId, Invalid, BattleStartMemory, BattleEndMemory, BattleStartBattery,
            BattleEndBattery, ColdBootStartMemory, ColdBootEndMemory, ColdBootStartBattery,
            ColdBootEndBattery, MainMenuStartMemory, MainMenuStartBattery, MainMenuEndBattery,
            CharCollectionStart, CharCollectionDetailStart, CharCollectionDetailEnd);

/// Screens and battles whose frames are sampled while they show.
PELLIX_ENUM(ProfilerContextId, Invalid, PveBattle, PvpBattle, MainMenu, CharCollection,
            CharCollectionDetail, CharDetailInfo, CharSelectPvp, CharSelectPve, Alliance,
            AllianceJoin);

}  // namespace Vantor
