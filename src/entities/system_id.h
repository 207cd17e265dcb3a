#pragma once

#include "core/vantor.h"
#include "platform/text/enum_table.h"

namespace Vantor {

/// The kinds of systems. A manager holds at most one system of each kind.
// clang-format off
PELLIX_ENUM(SystemId,
    AbilitySim, Aggro, AITargeting, ArenaTargetingSim, Behavior, BuffSim, Animation, Cleanup,
    HealthBarTrue, HealthSim, LevitationSim, LevitationView, GravitySim, GravityView, LoadingSim,
    InteractableSim, MeleeSim, MeleeView, Mission, MovementSim, MovementView, NetworkSim,
    NetworkTrue, NetworkFeatureSim, NodeMovement, PlayerCamera, ProjectileSim, ProjectileView,
    ProjectileProtectionSim, RotationSim, RotationView, ScriptSim, TagTeamSwap, TriggerZoneSim,
    VFXAttachment, Vision, WeaponSim,
    Count);
// clang-format on

}  // namespace Vantor
