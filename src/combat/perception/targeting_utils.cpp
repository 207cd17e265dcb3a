#include "combat/perception/targeting_utils.h"

#include <limits>

#include "camera_input/camera_layer.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/perception/vision.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/targetable_sim_component.h"
#include "core/utils/math_utils.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"
#include "match/battle_context.h"

namespace Vantor {
namespace {

constexpr float kFarthest = std::numeric_limits<float>::infinity();
/// The largest horizontal distance between a character's position and a point on its body.
constexpr float kWidestBody = 1.5F;

/// Calls `visit` for the players' characters, then for those of the AI. `visit` must not add or
/// remove characters.
void VisitCharacters(bool players, bool npcs, auto&& visit) {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  if (!battle) return;
  const auto visit_all = [&](const std::vector<EntityHandle>& characters) {
    for (const EntityHandle& character : characters) {
      if (character.Find<LocationSimComponent>()) visit(*character.Get());
    }
  };
  if (players) visit_all(battle->GetPlayerCharacters());
  if (npcs) visit_all(battle->GetNonPlayerCharacters());
}

float GetSqrGroundDistance(const Entity& a, const Entity& b) {
  const Vector3 offset = a.Get<LocationSimComponent>()->GetGroundPosition() -
                         b.Get<LocationSimComponent>()->GetGroundPosition();
  return Dot(offset, offset);
}

bool Sees(const Entity& viewer, const Entity& other) {
  const auto* vision = viewer.Get<VisionComponent>();
  return vision && vision->CanSee(&other);
}

float GetAngleFromAim(const TargetSimComponent& aim, const Entity& other) {
  return AngleBetween(aim.GetAimDirection(),
                      other.Get<LocationSimComponent>()->GetPosition() - aim.GetAimOrigin());
}

}  // namespace

bool TargetingUtils::IsTargetValid(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  const auto* health = entity.Get<HealthSimComponent>();
  const auto* targetable = entity.Get<TargetableSimComponent>();
  return (!character || character->IsActive()) && (!health || !health->IsDead()) &&
         (!targetable || targetable->IsTargetable());
}

bool TargetingUtils::IsRaycastTarget(const Entity& targeter, const Entity& entity) {
  return &entity != &targeter &&
         (DamageablePieceComponent::IsObstacle(entity) ||
          GroupComponent::IsEnemy(targeter, entity)) &&
         IsTargetValid(entity);
}

std::optional<TargetingUtils::Target> TargetingUtils::RaycastForTarget(const Entity& targeter,
                                                                       const Vector3& source,
                                                                       const Vector3& direction) {
  const std::optional<RayHit> hit = GameService::Get().IntersectionManager->Raycast(
      source, direction, kFarthest,
      CameraLayer::ToMask(CameraLayer::GetSimLayer(), CameraLayer::STATICENVIRONMENT),
      [&](const Entity& entity) { return IsRaycastTarget(targeter, entity); });
  if (!hit) return std::nullopt;
  return Target{IntersectionManager::GetEntity(*hit), *hit};
}

Entity* TargetingUtils::GetActiveCharacterFromTargetTagTeam(Entity* target) {
  const auto* character = target ? target->Get<CharacterComponent>() : nullptr;
  if (!character || character->IsActive()) return target;
  Entity* in_play = target;
  VisitCharacters(true, false, [&](Entity& partner) {
    if (character->IsOnSameTagTeam(partner) && partner.Is(&CharacterComponent::IsActive)) {
      in_play = &partner;
    }
  });
  return in_play;
}

Entity* TargetingUtils::GetTarget(const Entity& targeter, float min_distance, float max_distance) {
  CollisionSphere reach(targeter.Get<LocationSimComponent>()->GetGroundPosition(), max_distance);
  Entity* best = nullptr;
  float best_distance = kFarthest;
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      reach, CameraLayer::ToMask(CameraLayer::GetSimLayer()), [&](Entity& other) {
        if (&other == &targeter || !IsTargetValid(other) || !other.Has<LocationSimComponent>() ||
            !GroupComponent::IsEnemy(other, targeter)) {
          return;
        }
        const float distance = GetSqrGroundDistance(targeter, other);
        if (distance < min_distance * min_distance || distance >= best_distance) return;
        best = &other;
        best_distance = distance;
      });
  return best;
}

Entity* TargetingUtils::GetClosestCharacter(const Entity& entity, bool should_include_players,
                                            bool should_include_npcs, const Condition& condition,
                                            bool should_prioritize_visible_targets) {
  Entity* best = nullptr;
  // If visible characters have priority, all others rank behind them.
  std::pair best_rank(true, kFarthest);
  VisitCharacters(should_include_players, should_include_npcs, [&](Entity& other) {
    if (&other == &entity || (condition && !condition(other))) return;
    const std::pair rank(should_prioritize_visible_targets && !Sees(entity, other),
                         GetSqrGroundDistance(entity, other));
    if (rank >= best_rank) return;
    best = &other;
    best_rank = rank;
  });
  return best;
}

std::optional<TargetingUtils::Target> TargetingUtils::FindSeenTarget(const Entity& source,
                                                                     const Vector3& origin,
                                                                     const Vector3& direction) {
  const auto& look = *source.Get<LookSimComponent>();
  std::optional<Target> seen;
  VisitCharacters(true, true, [&](Entity& other) {
    const auto* limbs = other.Get<CharacterLimbSimComponent>();
    const auto* targetable = other.Get<TargetableSimComponent>();
    if (!limbs || !targetable || !IsRaycastTarget(source, other)) return;
    const auto place = targetable->FindPlaceNear(look.GetPointOfInterest());
    // Ignores characters whose recent positions were all too far from the point at which the player
    // aimed.
    if (!place || Length(MathUtils::Flatten(look.GetPointOfInterest() - *place)) > kWidestBody) {
      return;
    }
    const Vector3 way = other.Get<LocationSimComponent>()->GetPosition() - *place;
    // Shifting the ray has the same effect as moving the target back to its earlier position.
    const auto hit = limbs->Cast(origin + way, direction);
    if (hit && (!seen || hit->Distance < seen->Hit.Distance)) seen = {&other, *hit};
  });
  if (!seen) return std::nullopt;
  const auto obstacle = GameService::Get().IntersectionManager->Raycast(
      origin, direction, seen->Hit.Distance,
      CameraLayer::ToMask(CameraLayer::GetSimLayer(), CameraLayer::STATICENVIRONMENT),
      [&](const Entity& other) {
        return DamageablePieceComponent::IsObstacle(other) && IsRaycastTarget(source, other);
      });
  return obstacle ? std::nullopt : seen;
}

float TargetingUtils::GetAngleDegToEntity(const Entity& source, const Entity& other) {
  const Vector3& feet = source.Get<LocationSimComponent>()->GetGroundPosition();
  const Vector3 to =
      MathUtils::Flatten(other.Get<LocationSimComponent>()->GetGroundPosition() - feet);
  const auto* look = source.Get<LookSimComponent>();
  if (!look) return AngleBetween(source.Get<RotationSimComponent>()->GetCurrentFacingDir(), to);
  return AngleBetween(MathUtils::Flatten(look->GetPointOfInterest() - feet), to);
}

Entity* TargetingUtils::GetEnemyClosestToAim(const Entity& source) {
  const auto* aim = source.Get<TargetSimComponent>();
  if (!aim || !source.Has<LocationSimComponent>()) return nullptr;
  Entity* best = nullptr;
  float best_angle = kFarthest;
  VisitCharacters(true, true, [&](Entity& other) {
    if (&other == &source || !GroupComponent::IsEnemy(source, other) ||
        !HealthSimComponent::CanFight(other)) {
      return;
    }
    const float angle = GetAngleFromAim(*aim, other);
    if (angle >= best_angle || other.Is(&CharacterComponent::IsGiant) || !Sees(source, other)) {
      return;
    }
    best = &other;
    best_angle = angle;
  });
  return best;
}

Entity* TargetingUtils::GetEnemyClosestToAimInRange(const Entity& source, float degree_range) {
  const auto* aim = source.Get<TargetSimComponent>();
  Entity* enemy = aim ? aim->GetEnemyClosestToAim() : nullptr;
  if (!enemy || !enemy->Has<LocationSimComponent>()) return nullptr;
  return GetAngleFromAim(*aim, *enemy) <= degree_range ? enemy : nullptr;
}

}  // namespace Vantor
