#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/system.h"
#include "game/event_observers.h"
#include "platform/math/vector.h"

namespace Vantor {

/// Updates the HUD's marks over visible enemies in each frame: a health bar for the player's
/// target, and an icon for each other enemy that has one.
class HealthBarTrueSystem final : public TrueSystem {
 public:
  /// How far off the screen characters still count as visible, as a share of the screen's size.
  static constexpr float CULL_PADDING_PCT = 0.2F;
  /// The least height of a health bar or icon above the point at which enemies aim.
  static constexpr float HEALTH_BAR_VERTICAL_OFFSET = 1.2F;

  HealthBarTrueSystem();

 private:
  void OnSystemTrueFrameTime(float dt, Entity& entity) override;
  void ShowHealthBar(Entity& entity, const Vector3& viewport_point);
  /// Hides the health bar if it belongs to the entity.
  void HideHealthBar(Entity& entity);
  void ClearEntity(Entity& entity);

  std::vector<EntityHandle> visible_entities_;
  EntityHandle health_bar_owner_;
  EventObservers events_;
};

}  // namespace Vantor
