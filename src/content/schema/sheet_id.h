#pragma once

#include "content/schema.h"

namespace Vantor {

/// The sheets of the game's content.
PELLIX_ENUM(SheetId,
            Abilities,
            AccountLevel,
            ActionAnimation,
            ActionAudio,
            ActionFire,
            ActionProjectileProtection,
            ActionTimeline,
            ActionVFX,
            AllianceCrates,
            AllianceRewards,
            ArenaEvents,
            ArenaMilestone,
            ArenaRewards,
            Audio,
            Avatars,
            Buffs,
            CharacterLevelTable,
            CharacterRankTable,
            CharacterUpgradeSlot,
            CharacterUpgrades,
            Characters,
            Cinematics,
            DamageableComponentData,
            DamageablePieceData,
            DeviceLOD,
            DeviceLODMap,
            DeviceQualityScoring,
            DynamicObjects,
            EnvironmentObjectMapping,
            EventMilestone,
            EventRewards,
            Events,
            FeatureSet,
            Formula,
            GameConstants,
            GroupComponentData,
            HealthComponentData,
            InteractableComponentData,
            Interactables,
            InventoryItems,
            ItemContainers,
            LeaderboardRange,
            LightPacks,
            LootListGroups,
            LootLists,
            MapOverride,
            Maps,
            MapsDaily,
            MatchmakingBot,
            MatchmakingQueueConfig,
            MeleeWeapons,
            Music,
            Newspaper,
            Notifications,
            OperationsDaily,
            OperationsPersistent,
            PerfBenchmark,
            PerformanceScoring,
            PersistentAssets,
            PlayerModifiers,
            Projectiles,
            PvPBots,
            PvPMaps,
            Rewards,
            ScriptComponentData,
            Squads,
            StartItemSet,
            StoreBundles,
            StorePromotions,
            Stores,
            Stories,
            StoryMissions,
            Tags,
            UIDeepLinkNavStack,
            UIElements,
            UiVfx,
            UpgradeSlotsTierTable,
            Volumes,
            Weapons);

/// The sheets of a map's own database.
PELLIX_ENUM(MapSheetId,
            CamBounds,
            CamRefs,
            DynamicTypes,
            LevelObjects,
            Metadata,
            NavBoundarySet,
            NavBoundaryVerts,
            NavMesh,
            Networks,
            NetworkLinkTypes,
            Scripts,
            SpawnPoints,
            TriggerZones,
            Waypoints);

/// The shapes of art assets.
PELLIX_ENUM(SimDataSheetId, Colliders);

/// The bundle of each asset.
PELLIX_ENUM(ManifestSheetId, Manifest);

// A row for every map, script and behaviour tree, with what it needs.
PELLIX_ENUM(MapContentsManifestSheetId, MapsManifest);
PELLIX_ENUM(ScriptContentsManifestSheetId, ScriptsManifest);
PELLIX_ENUM(BehaviorContentsManifestSheetId, BehaviorsManifest);

/// The texts of a language.
PELLIX_ENUM(StringsSheetId, Strings);

// Types of values that many columns have.

/// The name of an art asset, such as a model, an effect or an animation controller.
constexpr Pellix::ColumnType kArt = Pellix::ColumnTypes::RowOf(ManifestSheetId::Manifest);
constexpr Pellix::ColumnType kArts = Pellix::ColumnTypes::RowsOf(ManifestSheetId::Manifest);
/// The name of an event in a bank of sounds.
constexpr Pellix::ColumnType kAudioEvent{.Means = Pellix::ColumnType::Meaning::RowUid,
                                         .Refers = {"AudioEvent"}};

constexpr Pellix::ColumnType kActions =
    Pellix::ColumnTypes::RowsOf(SheetId::ActionAnimation,
                                SheetId::ActionAudio,
                                SheetId::ActionFire,
                                SheetId::ActionProjectileProtection,
                                SheetId::ActionVFX);
constexpr Pellix::ColumnType kReward = Pellix::ColumnTypes::RowOf(SheetId::InventoryItems,
                                                                  SheetId::ItemContainers,
                                                                  SheetId::LootLists);
constexpr Pellix::ColumnType kRewards = Pellix::ColumnTypes::RowsOf(SheetId::InventoryItems,
                                                                    SheetId::ItemContainers,
                                                                    SheetId::LootLists);
constexpr Pellix::ColumnType kScript =
    Pellix::ColumnTypes::RowOf(ScriptContentsManifestSheetId::ScriptsManifest);
/// The name of an asset with a row in `Colliders`. The row may list no colliders.
constexpr Pellix::ColumnType kShape = Pellix::ColumnTypes::RowOf(SimDataSheetId::Colliders);

}  // namespace Vantor
