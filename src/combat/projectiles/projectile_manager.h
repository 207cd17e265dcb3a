#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "combat/projectiles/projectile_entity.h"
#include "core/utils/string_utils.h"

namespace Vantor {

/// Creates projectiles in the current simulation. Each shot sends the event `ProjectileCreated`,
/// for which `ProjectileSimLoader` adds the movement and `ProjectileViewLoader` the model.
class ProjectileManager {
 public:
  /// The number of projectiles that `Preload` creates.
  static constexpr int INITIAL_PROJECTILE_POOL_CAPACITY = 30;

  ProjectileManager() = default;
  ProjectileManager(const ProjectileManager&) = delete;
  ProjectileManager& operator=(const ProjectileManager&) = delete;
  ~ProjectileManager() { UnloadAll(); }

  /// `projectile_id`: a row of the sheet `Projectiles`.
  void ShootProjectile(std::string_view projectile_id, const ProjectileShot& shot);
  /// Returns a finished projectile to its pool.
  void RemoveProjectile(ProjectileEntity& projectile);

  /// Loads the models for a row of the sheet `Projectiles`. Calls `on_done` exactly once, possibly
  /// before this function returns. If the row or its model was used before, `is_loaded` is true.
  void Preload(std::string_view projectile_id, std::function<void(bool is_loaded)> on_done);
  /// For the end of a battle: returns all projectiles to their pools, and destroys their entities.
  void UnloadAll();

  /// The probability that an AI character aims a shot to hit instead of missing on purpose. Both
  /// entities must have a location.
  float CalculateHitRate(float base_hit_rate, const Entity& source, const Entity& target) const;

  /// The returned pool exists as long as the manager.
  ProjectilePool& GetOrCreatePool(std::string_view projectile_id);
  /// The number of projectiles. Includes those that have hit, but weren't removed yet.
  int GetLiveCount() const { return static_cast<int>(live_projectiles_.size()); }

 private:
  struct HitRates {
    float Min;
    float Max;
    /// The distance from which on the hit rate decreases.
    float DistanceSafe;
    float DistanceFactor;
    // Factors by which the hit rate is multiplied.
    float PenaltyTargetCovered;
    float PenaltyTargetMoving;
    float PenaltySourceMoving;
  };

  /// Returns the constants for `CalculateHitRate`. They are read from the content at the first
  /// call.
  const HitRates& GetHitRates() const;

  mutable std::optional<HitRates> hit_rates_;
  std::map<std::string, ProjectilePool, std::less<>> pools_;
  StringSet preloaded_asset_names_;
  std::vector<ProjectileEntity*> live_projectiles_;
};

}  // namespace Vantor
