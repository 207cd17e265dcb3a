#pragma once

#include <cstdint>
#include <vector>

#include "entities/system.h"
#include "platform/math/vector.h"

namespace Vantor {

/// The enemies that a character sees, in all directions. It looks around only now and then, so the
/// list lags behind.
class VisionComponent final : public CustomComponent<VisionComponent> {
 public:
  /// In milliseconds.
  static constexpr uint32_t VISION_UPDATE_DELAY = 500;
  static constexpr size_t INITIAL_VISIBLE_CAPACITY = 16;

  VisionComponent() { visible_.reserve(INITIAL_VISIBLE_CAPACITY); }

  float GetVisionRange() const { return range_; }
  float GetVisionRangeSqr() const { return range_ * range_; }
  void SetVisionRange(float range) { range_ = range; }

  /// One step of an entity that stands at `position`.
  void UpdateVisibleEntities(uint32_t dt, const Vector3& position);

  /// The players' characters, then the others. Some may be dead or destroyed by now.
  const std::vector<EntityHandle>& GetVisible() const { return visible_; }
  /// Whether it is among these.
  bool CanSee(const Entity* target) const;
  /// Whether the entity, standing at `start`, would have a free line of sight to `point` now, at
  /// any distance. Characters don't obstruct it.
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
