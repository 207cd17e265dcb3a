#pragma once

#include <vector>

#include "core/host/tickers.h"
#include "game/event_observers.h"
#include "screens/hud/widgets/highlight_bar_wrapper.h"

namespace Vantor {

class EnemyRoleIconScreen;
struct HealthBarEventInfo;
class HudElements;

/// What follows others over the screen: the bar and the icons that `HealthBarTrueSystem` asks for,
/// and the bracket with which scripts point at somebody.
class HudEnemyMarkers {
 public:
  explicit HudEnemyMarkers(HudElements& elements);
  HudEnemyMarkers(const HudEnemyMarkers&) = delete;
  HudEnemyMarkers& operator=(const HudEnemyMarkers&) = delete;
  ~HudEnemyMarkers();

  /// The icons are screens of their own, and must be hidden with the HUD.
  void SetVisible(bool visible);

 private:
  struct CombatIcon {
    EntityHandle Owner;
    Ref<EnemyRoleIconScreen> Screen;
  };

  void UpdateHealthBar(const HealthBarEventInfo& info);
  void UpdateCombatIcon(Entity& enemy, const Vector3& position);
  /// The enemy's, and those of all who are gone.
  void RemoveCombatIcon(const Entity* enemy);
  /// Null for nobody.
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
