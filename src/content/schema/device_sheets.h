#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// The graphics quality of a class of devices.
PELLIX_SHEET(SheetId::DeviceLOD,
             DeviceLODColumnId,
             (Bloom, Bool),
             (ColorCorrection, Bool),
             (DamageableBatching, Bool),
             (ForceScreenHeight, Int),
             (LightProbes, Bool),
             (MasterTextureLimit, Int),
             (MaximumLODLevel, Int),
             (MeshLODBias, Float),
             (PixelLightCount, Int),
             (QualityProfile, String),
             (ShaderLOD, Int),
             (ShadowDistance, Float),
             (VfxQuality, Int));

// Device models, with their graphics quality and their features.
PELLIX_SHEET(SheetId::DeviceLODMap,
             DeviceLODMapColumnId,
             (DeviceLodEntry, RowOf(SheetId::DeviceLOD)),
             (FeatureSetEntry, RowOf(SheetId::FeatureSet)));

PELLIX_SHEET(SheetId::DeviceQualityScoring, DeviceQualityScoringColumnId, (Value, Int));

// What a class of devices offers to its players.
PELLIX_SHEET(SheetId::FeatureSet, FeatureSetColumnId, (Alliance, Bool), (HapticSupport, Bool));

PELLIX_SHEET(SheetId::PerfBenchmark, PerfBenchmarkColumnId, (Target, Float), (Weight, Float));

PELLIX_SHEET(SheetId::PerformanceScoring,
             PerformanceScoringColumnId,
             (FpsBias, Float),
             (FpsWeight, Float),
             (Max, Float),
             (MemBias, Float),
             (MemWeight, Float),
             (Min, Float));

// Assets that are loaded at the start and then kept.
PELLIX_SHEET(SheetId::PersistentAssets, PersistentAssetsColumnId, (AssetName, String));

// Notifications while the game is closed, and the hours between which they may be shown.
PELLIX_SHEET(SheetId::Notifications,
             NotificationsColumnId,
             (Content, TextId),
             (EarliestSend, Int),
             (LatestSend, Int),
             (MinWaitTime, Int),
             (RepeatInterval, Int),
             (SoundName, String));

// News on the home screen.
PELLIX_SHEET(SheetId::Newspaper,
             NewspaperColumnId,
             (BackgroundAsset, String),
             (Deeplink, String),
             (EndTime, Date),
             (FeaturedCharAssetName, String),
             (FeaturedCharBundleName, String),
             (FeaturedCrateAssetName, String),
             (Priority, Int),
             (ShowTimer, Bool),
             (StartTime, Date),
             (TagText, TextId),
             (Text1, TextId),
             (Text2, TextId),
             (TextStyle, Int));

// The game's constants by name, stored as texts whatever their type.
PELLIX_SHEET(SheetId::GameConstants, GameConstantsColumnId, (Value, String));

}  // namespace Vantor
