/*
 * Hands out projectiles from one pool per id, keeps a list of those in use, and computes how
 * likely a shot is to be aimed well. `ShootProjectile` takes a projectile from its pool and
 * announces it by an event, and `RemoveProjectile` reverses this. `Preload` fills a pool ahead of
 * time. It has to run before the first shot with the id, because an existing pool counts as
 * loaded.
 */
#include "combat/projectiles/projectile_manager.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/row.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/character_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/event_observers.h"
#include "game/game_utils.h"

namespace Vantor {
namespace {

/// Counts the projectile models that are still loading, and calls `on_done` after the last one.
class PreloadProgress : public std::enable_shared_from_this<PreloadProgress> {
 public:
  explicit PreloadProgress(std::function<void(bool)> on_done) : on_done_(std::move(on_done)) {}

  // Each returned callback shares ownership of this object, so the count lives until the last
  // answer, even after `Preload` has returned.
  ProjectilePreloadInfo::Callback AwaitAnswer() {
    loads_remaining_++;
    return [self = shared_from_this()](bool is_loaded) {
      // A single failed load makes the whole preload count as failed.
      self->is_loaded_ &= is_loaded;
      if (--self->loads_remaining_ == 0 && self->on_done_) self->on_done_(self->is_loaded_);
    };
  }

 private:
  std::function<void(bool)> on_done_;
  int loads_remaining_ = 0;
  bool is_loaded_ = true;
};

}  // namespace

ProjectilePool& ProjectileManager::GetOrCreatePool(std::string_view projectile_id) {
  if (const auto found = pools_.find(projectile_id); found != pools_.end()) return found->second;
  // Built in place, because the pool's factory captures `this`, so the pool must not move. A
  // `std::map` doesn't relocate its elements, so earlier references stay valid when pools are
  // added.
  ProjectilePool& pool =
      pools_.try_emplace(std::string(projectile_id), projectile_id).first->second;
  if (!pool.Info.ProjectileAssetName.empty()) {
    preloaded_asset_names_.Add(pool.Info.ProjectileAssetName);
  }
  return pool;
}

void ProjectileManager::ShootProjectile(std::string_view projectile_id,
                                        const ProjectileShot& shot) {
  ProjectileEntity& projectile = *GetOrCreatePool(projectile_id).GetFromPool();
  projectile.GetEntity().EnterCurrentSim();
  // Added before the event. If an observer removes the projectile at once, it is found in the
  // list; added later, it would stay there although it is back in its pool.
  live_projectiles_.push_back(&projectile);
  SendSimEvent(EventId::ProjectileCreated, ProjectileCreateInfo(projectile, shot));
}

void ProjectileManager::RemoveProjectile(ProjectileEntity& projectile) {
  // Done first, so that observers of the return to the pool no longer find the projectile in the
  // live count.
  std::erase(live_projectiles_, &projectile);
  projectile.GetProjectilePool().ReturnToPool(&projectile);
}

void ProjectileManager::Preload(std::string_view projectile_id,
                                std::function<void(bool is_loaded)> on_done) {
  const auto progress = std::make_shared<PreloadProgress>(std::move(on_done));
  // The preload can't end before `end_asking` is called. Otherwise it might already end after the
  // first model, before the others are requested.
  const ProjectilePreloadInfo::Callback end_asking = progress->AwaitAnswer();

  const std::string_view asset = Service::GetContentDatabase().GetString(
      projectile_id, ProjectilesColumnId::ProjectileAssetName, "");
  // Rows can share a model, so a known asset name is enough to skip the loading. `end_asking` then
  // reports success at once.
  if (!pools_.contains(projectile_id) && !preloaded_asset_names_.Contains(asset)) {
    ProjectilePool& pool = GetOrCreatePool(projectile_id);
    std::array<ProjectileEntity*, INITIAL_PROJECTILE_POOL_CAPACITY> projectiles;
    // Takes all projectiles before returning any. Taking and returning them in turn could hand out
    // the same one each time, and the pool wouldn't grow.
    std::ranges::generate(projectiles, [&] { return pool.GetFromPool(); });
    for (ProjectileEntity* projectile : projectiles) {
      SendClientEvent(EventId::ProjectilePreloaded,
                      ProjectilePreloadInfo(*projectile, [&] { return progress->AwaitAnswer(); }));
      pool.ReturnToPool(projectile);
    }
  }
  // Calls `on_done` right here if no load was requested or all have already answered.
  end_asking(true);
}

void ProjectileManager::UnloadAll() {
  while (!live_projectiles_.empty()) RemoveProjectile(*live_projectiles_.front());
  // Only the projectiles go. The pools and their `Info` remain, so references from
  // `GetOrCreatePool` stay valid.
  for (auto& [id, pool] : pools_) pool.Clear();
}

float ProjectileManager::CalculateHitRate(float base_hit_rate, const Entity& source,
                                          const Entity& target) const {
  const HitRates& rates = GetHitRates();
  const float distance = Length(target.Get<LocationSimComponent>()->GetPosition() -
                                source.Get<LocationSimComponent>()->GetPosition());
  const float excess = std::max(distance - rates.DistanceSafe, 0.0F);

  // The penalties multiply: 0.5 for cover and 0.8 for a moving target give 0.4.
  float penalty = target.Is(&CoverUserComponent::IsInCover) ? rates.PenaltyTargetCovered : 1;
  if (target.Is(&MovementSimComponent::IsMoving)) penalty *= rates.PenaltyTargetMoving;
  if (source.Is(&MovementSimComponent::IsMoving)) penalty *= rates.PenaltySourceMoving;

  // Up to the safe distance the divisor is 1; beyond it, it grows with the square of the excess.
  // With an excess of 10 and a factor of 0.01 it is 2, so a base rate of 0.8 falls to 0.4. The
  // size modifier is added afterwards and isn't reduced by distance or penalties.
  const float rate =
      CharacterComponent::RowOf(target).GetFloat(CharactersColumnId::HitRateSizeModifier) +
      penalty * base_hit_rate / (excess * (excess * rates.DistanceFactor) + 1);
  // `Min` is applied last, so it wins if the two limits contradict each other.
  return std::max(std::min(rate, rates.Max), rates.Min);
}

const ProjectileManager::HitRates& ProjectileManager::GetHitRates() const {
  if (!hit_rates_) {
    constexpr auto kRead = GameUtils::GetGameConstantAsFloat;
    hit_rates_ = {.Min = kRead("HIT_RATE_MIN"),
                  .Max = kRead("HIT_RATE_MAX"),
                  .DistanceSafe = kRead("HIT_RATE_DISTANCE_SAFE"),
                  .DistanceFactor = kRead("HIT_RATE_DISTANCE_FACTOR"),
                  .PenaltyTargetCovered = kRead("HIT_RATE_PENALTY_TARGET_COVERED"),
                  .PenaltyTargetMoving = kRead("HIT_RATE_PENALTY_TARGET_MOVING"),
                  .PenaltySourceMoving = kRead("HIT_RATE_PENALTY_SOURCE_MOVING")};
  }
  return *hit_rates_;
}

}  // namespace Vantor
