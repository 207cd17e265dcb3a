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

/// Where every shot begins, in whichever simulation is current. It only hands out an entity and
/// sends `ProjectileCreated`; the loaders that listen make it fly and show it.
class ProjectileManager {
 public:
  /// How many of a kind a preload prepares.
  static constexpr int INITIAL_PROJECTILE_POOL_CAPACITY = 30;

  ProjectileManager() = default;
  ProjectileManager(const ProjectileManager&) = delete;
  ProjectileManager& operator=(const ProjectileManager&) = delete;
  ~ProjectileManager() { UnloadAll(); }

  /// `projectile_id`: a row of the sheet `Projectiles`.
  void ShootProjectile(std::string_view projectile_id, const ProjectileShot& shot);
  /// Takes it back when it has done its work.
  void RemoveProjectile(ProjectileEntity& projectile);

  /// Has the view prepare its art, unless the kind or its art has been met before. Calls back once,
  /// perhaps at once; with false if any of it could not be had.
  void Preload(std::string_view projectile_id, std::function<void(bool is_loaded)> on_done);
  /// At the end of a battle: returns flying projectiles to their pools, and destroys all entities.
  void UnloadAll();

  /// The chance that an AI character aims so that the shot hits. Both entities need a location.
  float CalculateHitRate(float base_hit_rate, const Entity& source, const Entity& target) const;

  /// It lives as long as the manager.
  ProjectilePool& GetOrCreatePool(std::string_view projectile_id);
  /// Also those that have hit, and are kept while their effects fade.
  int GetLiveCount() const { return static_cast<int>(live_projectiles_.size()); }

 private:
  struct HitRates {
    float Min;
    float Max;
    /// Beyond this distance the rate falls, with the square.
    float DistanceSafe;
    float DistanceFactor;
    // Factors.
    float PenaltyTargetCovered;
    float PenaltyTargetMoving;
    float PenaltySourceMoving;
  };

  /// Read when they are first needed.
  const HitRates& GetHitRates() const;

  mutable std::optional<HitRates> hit_rates_;
  std::map<std::string, ProjectilePool, std::less<>> pools_;
  StringSet preloaded_asset_names_;
  std::vector<ProjectileEntity*> live_projectiles_;
};

}  // namespace Vantor
