/*
 * Picks the place where a melee attacker comes down after its leap. The search proposes places
 * close to the target: along the path of a running target, toward the neighboring nodes of a
 * standing one, or else on the far side of the target as seen from the attacker. Each proposal
 * goes through `Offer`, which keeps the nearest one that the attacker can reach without hitting an
 * obstacle. The search object lives for one call and works with the ground positions that both
 * entities had when it was built.
 */
#include "combat/melee/melee_landing.h"

#include "camera_input/camera_layer.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/utils/math_utils.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/world_queries.h"
#include "game/game_service.h"

namespace Vantor {
namespace {

/// Finds the position where a melee attacker lands: the nearest free candidate next to the target.
class LandingSearch {
 public:
  LandingSearch(const Entity& attacker, const Entity& target, const MeleeConstants& constants)
      : attacker_(attacker),
        target_(target),
        constants_(constants),
        origin_(attacker.Get<LocationSimComponent>()->GetGroundPosition()),
        goal_(target.Get<LocationSimComponent>()->GetGroundPosition()) {}

  std::optional<Vector3> Run() {
    const auto* walk = target_.Get<NodeMovementComponent>();
    const auto* movement = target_.Get<MovementSimComponent>();
    // A moving target without a node component doesn't count as running. It has no node either, so
    // it gets the fallback below.
    const bool is_running = walk && movement && movement->IsMoving();
    const NodePoint* node = walk ? walk->GetCurrentNode() : nullptr;
    if (is_running) {
      Offer(GetAheadOf(*movement));
    } else if (node && movement) {
      OfferWaysOf(*node);
    }
    // A blocked offer counts too, so this runs only if nothing was proposed at all. With the
    // attacker at (0, 0, 0), the target at (0, 0, 10) and a melee distance of 1, it proposes (0,
    // 0, 11).
    if (!has_offer_) OfferBeside(MathUtils::Flatten(goal_ - origin_));

    // As a last resort, if the target stands at a cover spot, tries to land on the side of the
    // target that faces the walking path.
    const NodePoint* spot = node && !is_running ? walk->GetNodeDestinationSpot() : nullptr;
    if (!best_ && spot) OfferBeside(node->Position - spot->Position);
    return best_;
  }

 private:
  /// Seconds after take-off. The check for obstacles tests a straight line from the take-off to the
  /// attacker's position at this time, and another one from that position to the landing.
  static constexpr float MELEE_APEX_POINT = 0.5F;

  // Measures the melee distance along the path that the target still has to walk, starting with
  // its current leg.
  Vector3 GetAheadOf(const MovementSimComponent& movement) const {
    const float distance = constants_.MeleeDistance;
    const Vector3 leg = movement.GetLeg().GetDestination() - goal_;
    float rest = distance - Length(leg);
    if (rest <= 0) return goal_ + Normalized(leg) * distance;
    const std::vector<Vector3>& way = movement.GetDestinations();
    // The destinations are stored in reverse, so the next one is at the back. If the leg used up
    // 0.25 of a distance of 1, the landing lies 0.75 into the first stretch, provided that the
    // stretch is that long.
    for (size_t i = way.size(); i-- > 1;) {
      const Vector3 stretch = way[i - 1] - way[i];
      if (rest <= Length(stretch)) return way[i] + Normalized(stretch) * rest;
      rest -= Length(stretch);
    }
    // The target's remaining path is too short to land ahead of the target, so the attacker lands
    // behind it.
    return goal_ - leg * distance;
  }

  void OfferWaysOf(const NodePoint& node) {
    for (const auto* links : {&node.OutgoingLinks, &node.IncomingLinks}) {
      for (const NodeLink* link : *links) {
        if (link->Type == NodeLinkType::Spot) continue;
        const Vector3 direction = GetDirectionTo(link->GetEnd(&link->Destination == &node));
        // A zero vector has no direction that could be normalized.
        if (direction != Vector3()) OfferBeside(direction);
      }
    }
  }

  Vector3 GetDirectionTo(const NodePoint& neighbor) const {
    if (neighbor.Type == NodePointType::PassThrough) return neighbor.Position - goal_;
    const NodeLink* to_cover =
        neighbor.GetOutgoingLink(NodeLinkType::Spot, [](const NodeLink&) { return true; });
    return to_cover ? to_cover->Destination.Position - goal_
                    : MathUtils::Flatten(neighbor.Position - goal_);
  }

  void OfferBeside(const Vector3& direction) {
    Offer(goal_ + Normalized(direction) * constants_.MeleeDistance);
  }

  void Offer(const Vector3& place) {
    has_offer_ = true;
    // Comparing distances first saves the raycasts for a place that can't win. On a tie the
    // earlier offer stays.
    if (best_ && Length(*best_ - origin_) <= Length(place - origin_)) return;
    if (!IsMeleeBlockedByEnvironment(place)) best_ = place;
  }

  bool IsMeleeBlockedByEnvironment(const Vector3& place) const {
    const auto* weapon = attacker_.Get<WeaponSimComponent>();
    const Vector3 offset = weapon ? weapon->GetWeaponOffset() : Vector3();
    const JumpPoint jump = constants_.ProcessJumping(origin_, place, MELEE_APEX_POINT);
    const Vector3 apex = jump.GroundPosition + Vector3::Up() * jump.Height + offset;
    return IsRayBlockedByEnvironment(origin_ + offset, apex) ||
           IsRayBlockedByEnvironment(apex, place + offset);
  }

  bool IsRayBlockedByEnvironment(const Vector3& from, const Vector3& to) const {
    const float length = Length(to - from);
    // Without this check, two equal points would lead to a division by zero below.
    if (length <= 0) return false;
    const uint32_t layers =
        CameraLayer::ToMask(CameraLayer::GetSimLayer(), CameraLayer::STATICENVIRONMENT);
    return GameService::Get()
        .IntersectionManager
        ->Raycast(from, (to - from) / length, length, layers,
                  [this](const Entity& entity) {
                    // The attacker's own body must not block its leap.
                    return &entity != &attacker_ && DamageablePieceComponent::IsObstacle(entity);
                  })
        .has_value();
  }

  const Entity& attacker_;
  const Entity& target_;
  const MeleeConstants& constants_;
  const Vector3 origin_;
  const Vector3 goal_;
  bool has_offer_ = false;
  std::optional<Vector3> best_;
};

}  // namespace

std::optional<Vector3> FindMeleeLanding(const Entity& attacker, const Entity& target,
                                        const MeleeConstants& constants) {
  return LandingSearch(attacker, target, constants).Run();
}

}  // namespace Vantor
