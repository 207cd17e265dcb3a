/*
 * Lays out the sheets that describe projectiles, objects in battles, interactions and volumes,
 * column by column with the type of each value. The rows form chains by uid: a projectile names
 * its volume, its buffs and the object that a hit spawns, and an object names one row for each of
 * its components. Health lies at the end of the longest chain, from `DynamicObjects` over
 * `DamageableComponentData` and `DamageablePieceData` to `HealthComponentData`. Columns of type
 * `kActions` accept rows of five action sheets.
 */
#pragma once

#include "content/schema/combat_words.h"
#include "content/schema/mission_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// How projectiles fly, whom they hit, and what that does.
PELLIX_SHEET(SheetId::Projectiles,
             ProjectilesColumnId,
             (AlwaysFaceDirection, Bool),
             (AoeVolumeId, RowOf(SheetId::Volumes)),
             (ArcHeight, Float),
             (BuffIds, RowsOf(SheetId::Buffs)),
             (ChargeMod, Float),
             (DamageLocation, OneOf<ProjectileDamageLocation>()),
             (DamageType, OneOf<ProjectileDamageType>()),
             (EnvironmentalMaxDamageFormula, Formula),
             (EnvironmentalMinDamageFormula, Formula),
             (GoToGround, Bool),
             (HeadshotMod, Float),
             (HitActions, kActions),
             (HitDelay, Float),
             (HitSpawnId, RowOf(SheetId::DynamicObjects)),
             (MovementType, OneOf<ProjectileMovementType>()),
             (NoHitDistance, Float),
             (OffsetDir, Float),
             (OffsetY, Float),
             (ProjectileAssetName, kArt),
             (ProjectileAttachment, kArts),
             (ProjectileLength, Float),
             (ProjectileRotateSpeed, Float),
             (ProjectileSpeed, Float),
             (ReachedActions, kActions),
             (SeekTarget, Bool),
             (SpawnActions, kActions),
             (StandardDamageRankFormula, Formula),
             (StandardMaxDamageFormula, Formula),
             (StandardMinDamageFormula, Formula),
             (StartRotationAngles, Exactly(3, Floats)),
             (Tags, Strings),
             (VfxPreloadCount, Int));

// Objects in battles, and the components that they are built from.
PELLIX_SHEET(SheetId::DynamicObjects,
             DynamicObjectsColumnId,
             (AssetName, kShape),
             (DamageableComponentDataUid, RowOf(SheetId::DamageableComponentData)),
             (GroupComponentDataUid, RowOf(SheetId::GroupComponentData)),
             (InteractableComponentDataUid, RowOf(SheetId::InteractableComponentData)),
             (ScriptComponentDataUid, RowOf(SheetId::ScriptComponentData)));

// Joins an object to its pieces. Despite the singular name, the column lists rows, so one object
// can have several pieces, each with its own health and actions.
PELLIX_SHEET(SheetId::DamageableComponentData,
             DamageableComponentDataColumnId,
             (DamageablePieceDataUid, RowsOf(SheetId::DamageablePieceData)));

// Parts of objects that are damaged separately. `SupportedPieceUid`: the piece that breaks first.
PELLIX_SHEET(SheetId::DamageablePieceData,
             DamageablePieceDataColumnId,
             (ColliderPrefix, String),
             (DamagedActions, kActions),
             (DestroyedActions, kActions),
             (HealthComponentDataUid, RowOf(SheetId::HealthComponentData)),
             (LocatorId, String),
             (SupportedPieceUid, RowOf(SheetId::DamageablePieceData)));

// Health is a formula, not a plain number. Pieces refer to these rows; `DynamicObjects` has no
// column for them.
PELLIX_SHEET(SheetId::HealthComponentData, HealthComponentDataColumnId, (HealthFormula, Formula));

// An entity's own groups, and the groups of its enemies.
PELLIX_SHEET(SheetId::GroupComponentData,
             GroupComponentDataColumnId,
             (Memberships, Strings),
             (RelationshipEnemy, Strings));

// The radius is kept squared, so a reach of 3 is written as 9 and can be compared with a squared
// distance without taking a root.
PELLIX_SHEET(SheetId::InteractableComponentData,
             InteractableComponentDataColumnId,
             (InteractRadiusSquared, Float));

// How long an interaction takes, who can do it, and what an interruption does.
PELLIX_SHEET(SheetId::Interactables,
             InteractablesColumnId,
             (ActivationTime, Int),
             (CompletionTime, Int),
             (CooldownTime, Int),
             (IsTagRequired, Bool),
             (NotificationTimes, Ints),
             (ResetBehavior, OneOf<InteractableResetType>()),
             (ResetFailure, Bool),
             (TagTimeModifier, Float),
             (Tags, RowsOf(SheetId::Tags)));

// `kScript` refers to `ScriptsManifest`, so the value must name a script that has a row there, not
// a row of one of the content sheets.
PELLIX_SHEET(SheetId::ScriptComponentData, ScriptComponentDataColumnId, (ScriptId, kScript));

// All shapes share these columns, and `VolumeType` tells which of them matter: a sphere is given
// by its radius alone, a cylinder also needs a height, and a prism needs a polygon and a height.
PELLIX_SHEET(SheetId::Volumes,
             VolumesColumnId,
             (Height, Float),
             (PolygonVerts, Floats),
             (Radius, Float),
             (VolumeType, OneOf<VolumeType>()));

// Assets by map. `MapAssetName`: prefixes of the map's asset name; the first match counts.
PELLIX_SHEET(SheetId::EnvironmentObjectMapping,
             EnvironmentObjectMappingColumnId,
             (AssetName, kArts),
             (MapAssetName, Strings));

}  // namespace Vantor
