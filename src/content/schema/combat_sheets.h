/*
 * Declares how fighting is described in content: which columns the rows for abilities, buffs,
 * weapons and formulas have, and what type each column holds. Rows work together by reference. An
 * ability can name one buff and one player modifier, a buff names the timeline and effects that go
 * with it, and a weapon names a timeline for each stage of its use. A character row in turn points
 * to its abilities and weapons. `RowOf` holds one such link and `RowsOf` a list, so changing one
 * for the other changes the form that content must have.
 */
#pragma once

#include "content/schema/combat_words.h"
#include "content/schema/sheet_id.h"

namespace Vantor {

// Active, cover, passive and destiny abilities.
PELLIX_SHEET(SheetId::Abilities,
             AbilitiesColumnId,
             (AbilityClass, String),
             (AbilityCooldown, Int),
             (AbilityScript, kScript),
             (AbilityType, OneOf<AbilityType>()),
             (BaseHitRate, Float),
             (BuffId, RowOf(SheetId::Buffs)),
             (IconId, String),
             (PlayerModifierId, RowOf(SheetId::PlayerModifiers)),
             (RestrictionTags, RowsOf(SheetId::Tags)),
             (Streakbreak, Int),
             (TargetingArc, Float),
             (UseLatestTarget, Bool),
             (UseTargetLocation, Bool));

// Effects on characters, such as healing or stuns. `Tags` can be any words, unlike `GrantTags`.
PELLIX_SHEET(SheetId::Buffs,
             BuffsColumnId,
             (AppliedStringId, TextId),
             (ApplyRestrictions, RowsOf(SheetId::Tags)),
             (ApplyScriptId, kScript),
             (ApplyTimeline, RowOf(SheetId::ActionTimeline)),
             (ApplyValueAs, OneOf<BuffApplyAs>()),
             (CancelTags, Strings),
             (Category, OneOf<BuffCategory>()),
             (DurationFormula, Formula),
             (FirstProcDelay, Int),
             (GrantTags, RowsOf(SheetId::Tags)),
             (IconAsset, String),
             (IsPositive, Bool),
             (IsRefreshing, Bool),
             (KillVfx, RowOf(SheetId::ActionVFX)),
             (MaxStackFormula, Formula),
             (Modifier, OneOf<BuffModifier>()),
             (PreventTags, Strings),
             (ProcChanceFormula, Formula),
             (ProcDelay, Int),
             (RemovedStringId, TextId),
             (SpawnVfx, RowOf(SheetId::ActionVFX)),
             (StatusEffect, Int),
             (Tags, Strings),
             (TargetValidators, Strings),
             (ValueFormula, Formula));

// Ranged weapons: fire, charge, heat and zoom.
PELLIX_SHEET(SheetId::Weapons,
             WeaponsColumnId,
             (AimUpperBody, Float),
             (AttackWhileZoomingIn, Bool),
             (BaseHitRate, Float),
             (BlockWeaponWhileProcessing, Bool),
             (CanQueueAttack, Bool),
             (ChargeTime, Float),
             (ChargeUpEndTimeline, RowOf(SheetId::ActionTimeline)),
             (ChargeUpStartTimeline, RowOf(SheetId::ActionTimeline)),
             (Cooldown, Float),
             (CoolingRate, Int),
             (FireAction, RowOf(SheetId::ActionTimeline)),
             (FireScriptId, kScript),
             (FireToIdleTime, Float),
             (HeatGeneration, Int),
             (IconId, String),
             (IsAutoFire, Bool),
             (IsChargeShot, Bool),
             (MinimumChargePct, Float),
             (OverHeatCoolingRate, Int),
             (OverheatAction, RowOf(SheetId::ActionTimeline)),
             (PostCooldownAction, RowOf(SheetId::ActionTimeline)),
             (Range, Float),
             (ScrimType, OneOf<ScrimType>()),
             (ZoomFollowDistance, Float),
             (ZoomFov, Float),
             (ZoomHeight, Float),
             (ZoomLateralOffset, Float));

// Close-combat attacks, with a single timeline each where `Weapons` has several. A character can
// refer to this sheet twice, through `MeleeWeaponId` and `MeleeDefenseWeaponId`, so a row may
// serve either purpose. `CooldownTime` is an integer while `Cooldown` of `Weapons` is a float, so
// numbers shouldn't be copied between the two.
PELLIX_SHEET(SheetId::MeleeWeapons,
             MeleeWeaponsColumnId,
             (CooldownTime, Int),
             (TimelineUid, RowOf(SheetId::ActionTimeline)));

// Formulas that stand alone, each under its own row. Buffs don't link here: `DurationFormula`,
// `ValueFormula` and their like hold the formula itself.
PELLIX_SHEET(SheetId::Formula, FormulaColumnId, (ValueFormula, Formula));

}  // namespace Vantor
