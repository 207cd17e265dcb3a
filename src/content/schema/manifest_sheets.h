#pragma once

#include "content/schema/sheet_id.h"

namespace Vantor {

// The bundle of each asset, by the asset's name.
PELLIX_SHEET(ManifestSheetId::Manifest, ManifestColumnId, (BundleName, String));

// What each map needs, by the map's asset name.
PELLIX_SHEET(MapContentsManifestSheetId::MapsManifest,
             MapsManifestColumnId,
             (ArtAssets, Strings),
             (Scripts, Strings),
             (DynamicObjects, Strings));

// What a script may need in a battle.
PELLIX_SHEET(ScriptContentsManifestSheetId::ScriptsManifest,
             ScriptsManifestColumnId,
             (ActionVfxAssets, RowsOf(SheetId::ActionVFX)),
             (BehaviorAssets, RowsOf(BehaviorContentsManifestSheetId::BehaviorsManifest)),
             (BuffAssets, RowsOf(SheetId::Buffs)),
             (CharacterAssets, RowsOf(SheetId::Characters)),
             (DynamicObjectAssets, RowsOf(SheetId::DynamicObjects)),
             (ProjectileAssets, RowsOf(SheetId::Projectiles)),
             (WeaponAssets, RowsOf(SheetId::Weapons)));

// The behaviour trees to which each behaviour tree links.
PELLIX_SHEET(BehaviorContentsManifestSheetId::BehaviorsManifest,
             BehaviorsManifestColumnId,
             (Dependencies, RowsOf(BehaviorContentsManifestSheetId::BehaviorsManifest)));

}  // namespace Vantor
