#pragma once

#include "platform/text/enum_table.h"

namespace Vantor {

// Words that content says, with what they mean to the program.

PELLIX_ENUM(AbilityType, Unknown, Instant, Targeted);
PELLIX_ENUM(AnimationParamType, Unknown, Trigger, ResetTrigger, Float, Integer, Boolean);
PELLIX_ENUM(BuffApplyAs,
            RelativePercent,
            RelativePercentOfMax,
            Relative,
            AbsolutePercent,
            AbsolutePercentOfMax,
            Absolute);
PELLIX_ENUM(BuffCategory, None, Buff, Healing, Incapacitate);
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
PELLIX_ENUM(CharacterType, Mechoid, Humanoid, Walker, Ship);
PELLIX_ENUM(DevelopmentStatus, None, Active, Development, Disabled, Deprecated);
PELLIX_ENUM(InteractableResetType, Nothing, Reset, Pause, Decay, Continue);
PELLIX_ENUM(MissionDifficulty, Canon, Normal, Hard);
/// Where a link leads, as a player would say it. `Spot` leads from an endpoint to its cover; `None`
/// and `Ai` only occur in orders.
PELLIX_ENUM(NodeLinkType, None, Forward, Back, Left, Right, Spot, Ai);
/// Characters stop at endpoints and walk on through pass-through points. Beside an endpoint may lie
/// points with cover, its spots.
PELLIX_ENUM(NodePointType, CoverCrouching, CoverStanding, Endpoint, PassThrough, Summon);
PELLIX_ENUM(ProjectileDamageLocation, Target, Self, WorldLocation);
PELLIX_ENUM(ProjectileDamageType, Target, Aoe, Scripted);
PELLIX_ENUM(ProjectileMovementType, Linear, Arc, TargetArc, Ellipsoid);
PELLIX_ENUM(ProjectileProtectionType, Freeze, Deflector);
PELLIX_ENUM(ScrimType, None, Sniper);
PELLIX_ENUM(TagAspect, Tag, Trait, Role, Talent, ObjInter, Locomotion, Flavor);
PELLIX_ENUM(VfxActionType, Trigger, Attach, Detach, AttachTime);
PELLIX_ENUM(VolumeType, Unknown, Prism, Sphere, Cylinder);

}  // namespace Vantor
