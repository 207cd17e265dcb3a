/*
 * Fixes the vocabulary of combat content; `OneOf` columns such as `AbilityType` and `Modifier`
 * take their words from these lists.
 */
#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

// Words that content uses for combat.

PELLIX_ENUM(AbilityType, Unknown, Instant, Targeted);
PELLIX_ENUM(AnimationParamType, Unknown, Trigger, ResetTrigger, Float, Integer, Boolean);
// The same three forms, once relative and once absolute. `ApplyValueAs` picks one for a buff.
PELLIX_ENUM(BuffApplyAs,
            RelativePercent,
            RelativePercentOfMax,
            Relative,
            AbsolutePercent,
            AbsolutePercentOfMax,
            Absolute);
PELLIX_ENUM(BuffCategory, None, Buff, Healing, Incapacitate);
// A buff's `Modifier` holds one word, so that column can't combine, say, `IncapacitateMovement`
// with `IncapacitateAim`.
PELLIX_ENUM(BuffModifier,
            None,
            Health,
            Damage,
            Defense,
            IncapacitateAll,
            IncapacitateMovement,
            IncapacitateAim,
            IncapacitateWeapon,
            IncapacitateAbility,
            IncapacitateTagTeamSwap,
            IncapacitateStanceChanging,
            IncapacitateMeleeAttack,
            IncapacitateMeleeDefense,
            WeaponCooldown,
            WeaponOverheatCooling,
            WeaponNormalCooling,
            WeaponHeatGeneration,
            AbilityCooldown,
            Movement,
            HealingOverTime,
            DamageOverTime,
            DamageRating,
            DefenseRating);
// `Target` is also in the next list, so a word has meaning only together with its enum.
PELLIX_ENUM(ProjectileDamageLocation, Target, Self, WorldLocation);
PELLIX_ENUM(ProjectileDamageType, Target, Aoe, Scripted);
PELLIX_ENUM(ProjectileMovementType, Linear, Arc, TargetArc, Ellipsoid);
PELLIX_ENUM(ProjectileProtectionType, Freeze, Deflector);
PELLIX_ENUM(ScrimType, None, Sniper);
PELLIX_ENUM(VfxActionType, Trigger, Attach, Detach, AttachTime);

}  // namespace Vantor
