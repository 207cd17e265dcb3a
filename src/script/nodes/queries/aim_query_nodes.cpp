// Nodes for a character's sight and aim.

#include "camera_input/camera_manager.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/perception/vision.h"
#include "combat/weapons/target_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_service.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

using Aim = TargetSimComponent;
using Limbs = CharacterLimbSimComponent;

// The template argument picks the limb getter, so one function serves the nodes for the upper and
// the lower center. A null limb gives the zero vector.
template <auto get_limb>
Vector3 GetLimbCenter(Self self) {
  const CharacterLimbCollider* limb = ReadComponent<Limbs, get_limb>(self);
  return limb ? limb->GetColliderCenter() : Vector3();
}

// The two getters must be a matching pair, either for the present target or for the latest one.
// Otherwise the offset would belong to another entity than the one returned.
template <auto get_target, auto get_offset>
std::tuple<Entity*, Vector3> GetTargetAndOffset(Self self) {
  return {ReadComponent<Aim, get_target>(self), ReadComponent<Aim, get_offset>(self)};
}

/// `degrees` is the largest angle to the aim, on either side.
Entity* GetEnemyNearAim(Self self, float degrees) {
  // Without a source there is nothing to search from, and the answer is null.
  return self.Entity ? TargetingUtils::GetEnemyClosestToAimInRange(*self.Entity, degrees) : nullptr;
}

/// The target under the reticle, or else the closest enemy within `degrees` of the reticle.
std::tuple<Entity*, Vector3, bool> AssistAim(Self self, float degrees, bool ignores_environment) {
  const auto [target, offset] = GetTargetAndOffset<&Aim::GetTarget, &Aim::GetHitOffset>(self);
  // With `ignores_environment`, a target without a CharacterComponent doesn't count and the search
  // for an enemy follows. A target that does count wins over that search, whatever enemies are
  // near.
  if (target && (!ignores_environment || target->Has<CharacterComponent>())) {
    return {target, offset, true};
  }
  Entity* enemy = GetEnemyNearAim(self, degrees);
  // The enemy is passed as Self, so the limb is read from it and not from the source. Without an
  // enemy, the offset read above is returned beside a null entity.
  return {enemy, enemy ? GetLimbCenter<&Limbs::GetUpperCoreLimb>(enemy) : offset, false};
}

/// `degrees` is the full width of a cone around the aim, not its half.
bool IsWithinRangeOfAim(Self self, const Vector3& point, float degrees) {
  const auto* aim = ComponentOf<Aim>(self.Entity);
  // Half of the width is allowed on each side, limit included: a width of 59 accepts up to 29.5
  // degrees, so a point 30 degrees off the aim is outside. The angle is measured at the aim's
  // origin, not at the entity's position.
  return aim && AngleBetween(aim->GetAimDirection(), point - aim->GetAimOrigin()) <= degrees / 2;
}

// False if the entity lacks one of the three components. The look component is only tested for
// here, while sight starts at the position from the location component.
bool CanSeeLocation(Self self, const Vector3& point) {
  const auto* vision = ComponentOf<VisionComponent>(self.Entity);
  const auto* location = ComponentOf<LocationSimComponent>(self.Entity);
  return vision && location && HasComponent<LookSimComponent>(self) &&
         vision->CanSee(location->GetPosition(), point);
}

// Only the source is checked here. The target goes on to CanSee as it is, even if null.
bool CanSeeTarget(Self self, Entity* target) {
  const auto* vision = ComponentOf<VisionComponent>(self.Entity);
  return vision && vision->CanSee(target);
}

// Without a vision component, nothing is appended to the list taken from `kept`.
ListValue<Entity*> GetVisibleTargets(KeptEntities& kept, Self self) {
  ListValue<Entity*> list = kept.Take();
  if (const auto* vision = ComponentOf<VisionComponent>(self.Entity)) {
    AppendEntities(list, vision->GetVisible());
  }
  return list;
}

bool IsCameraZoomedIn() {
  const CameraManager* cameras = GameService::Get().CameraManager.Get();
  // False in a simulation that isn't a client's, or without a camera manager. The null test must
  // stay before the use of the camera.
  return Service::GetSim().IsClient() && cameras && cameras->MainWorldCamera.IsZoomedIn();
}

// Several is for functions that return a tuple. Its last list names one output for each element,
// in order, so the bool of AssistAim arrives at "Is Under Reticle". The input names follow the
// parameters from Self on; the `kept` parameter of GetVisibleTargets has no name here.
const NodeFunction kAimQueries[] = {
    NodeFunction::Several("Entities.AimAssistForReticleNode",
                          {"Source", "DegreeRange", "ShouldIgnoreEnvironment"}, AssistAim,
                          {"Target", "HitOffset", "Is Under Reticle"}),
    NodeFunction::Several("Entities.EntityUnderReticleNode", {"Source"},
                          GetTargetAndOffset<&Aim::GetTarget, &Aim::GetHitOffset>,
                          {"Target", "Hit Offset"}),
    NodeFunction::Several("Entities.EntityLastTargetedNode", {"Source"},
                          GetTargetAndOffset<&Aim::GetLatestTarget, &Aim::GetLatestHitOffset>,
                          {"Target", "Hit Offset"}),
    {"Entities.EnemyClosestToReticleNode", {"Source", "DegreeRange"}, GetEnemyNearAim, "Target"},

    {"Aim.AimDirectionNode", {"Entity"}, ReadComponent<Aim, &Aim::GetAimDirection>, "Direction"},
    {"Aim.LookDirectionNode",
     {"Entity"},
     ReadComponent<LookSimComponent, &LookSimComponent::GetLookDirection>,
     "Direction"},
    {"Aim.IsWithinRangeOfAimNode",
     {"Source", "Target", "DegreeRange"},
     IsWithinRangeOfAim,
     "Within Range"},
    {"Camera.IsCameraZoomedInNode", {}, IsCameraZoomedIn, "Is Camera Zoomed In"},

    {"Perception.CanSeeLocationNode", {"Source", "Location"}, CanSeeLocation, "Can See"},
    {"Perception.CanSeeTargetNode", {"Source", "Target"}, CanSeeTarget, "Can See"},
    {"Perception.GetVisibleTargetsNode", {"Source"}, GetVisibleTargets, "Entities"},
    {"Perception.GetEyeOffsetNode",
     {"Source"},
     ReadComponent<LookSimComponent, &LookSimComponent::GetEyeOffset>,
     "Eye"},
    {"Perception.GetLowerCenterOffsetNode",
     {"Source"},
     GetLimbCenter<&Limbs::GetLowerCoreLimb>,
     "Lower Center"},
    {"Perception.GetUpperCenterOffsetNode",
     {"Source"},
     GetLimbCenter<&Limbs::GetUpperCoreLimb>,
     "Upper Center"},
};

}  // namespace

// This makes names such as "Vantor.Script.Nodes.Queries.Aim.AimDirectionNode".
void AddAimQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kAimQueries);
}

}  // namespace Vantor
