#pragma once

#include <vector>

#include "core/host/tickers.h"
#include "game/event_observers.h"
#include "screens/hud/widgets/highlight_bar_wrapper.h"

namespace Vantor {

class EnemyRoleIconScreen;
struct HealthBarEventInfo;
class HudElements;

/// Marks that follow other characters on the screen: the bar and the icons that
/// `HealthBarTrueSystem` requests, and the bracket by which scripts highlight an entity.
class HudEnemyMarkers {
 public:
  explicit HudEnemyMarkers(HudElements& elements);
  HudEnemyMarkers(const HudEnemyMarkers&) = delete;
  HudEnemyMarkers& operator=(const HudEnemyMarkers&) = delete;
  ~HudEnemyMarkers();

  /// Call this when the HUD is shown or hidden, since the icons are separate screens.
  void SetVisible(bool visible);

 private:
  struct CombatIcon {
    EntityHandle Owner;
    Ref<EnemyRoleIconScreen> Screen;
  };

  void UpdateHealthBar(const HealthBarEventInfo& info);
  void UpdateCombatIcon(Entity& enemy, const Vector3& position);
  /// Removes the enemy's icon, and those of destroyed entities.
  void RemoveCombatIcon(const Entity* enemy);
  /// Null removes the highlight.
  void HandleEntityHighlight(Entity* entity, const Vector3& offset);
  void PlaceBracket();

  HudElements& elements_;
  bool is_visible_ = false;
  HighlightBarWrapper health_bar_;
  std::vector<CombatIcon> combat_icons_;
  EntityHandle highlighted_;
  Vector3 highlight_offset_;
  TrueFrameTicker bracket_frames_;
  EventObservers events_;
};

}  // namespace Vantor
