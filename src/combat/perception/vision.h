#pragma once

#include <cstdint>
#include <vector>

#include "entities/system.h"
#include "platform/math/vector.h"

namespace Vantor {

/// The enemies that a character can see, in all directions. The list is only updated every
/// `VISION_UPDATE_DELAY`.
class VisionComponent final : public CustomComponent<VisionComponent> {
 public:
  /// In milliseconds.
  static constexpr uint32_t VISION_UPDATE_DELAY = 500;
  static constexpr size_t INITIAL_VISIBLE_CAPACITY = 16;

  VisionComponent() { visible_.reserve(INITIAL_VISIBLE_CAPACITY); }

  float GetVisionRange() const { return range_; }
  float GetVisionRangeSqr() const { return range_ * range_; }
  void SetVisionRange(float range) { range_ = range; }

  /// Runs one simulation step. `dt` is in milliseconds. `position`: the character's position.
  void UpdateVisibleEntities(uint32_t dt, const Vector3& position);

  /// The visible enemies: players' characters first, then the others. Includes dead and benched
  /// ones. Some may have been destroyed since the last update.
  const std::vector<EntityHandle>& GetVisible() const { return visible_; }
  /// Whether `target` is in the list that `GetVisible` returns.
  bool CanSee(const Entity* target) const;
  /// Whether the character could see `point` if it stood at `start`. The distance doesn't matter,
  /// and other characters don't block the view.
  bool CanSee(const Vector3& start, const Vector3& point) const;

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;
  bool IsEnemyInSight(const Entity& target, const Vector3& position) const;

  float range_ = 0;
  uint32_t time_since_last_update_ = 0;
  std::vector<EntityHandle> visible_;
};

class VisionSimSystem final : public SimSystem {
 public:
  VisionSimSystem() : SimSystem(SystemId::Vision) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
