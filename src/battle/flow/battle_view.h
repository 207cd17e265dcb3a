#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/controls/hud_input_handler.h"
#include "battle/controls/thumbstick_input_handler.h"
#include "battle/flow/tag_team_view_manager.h"
#include "game/event_observers.h"
#include "match/game_mode.h"
#include "platform/system/subscription.h"
#include "presentation/bodies/dynamic_object_view_loader.h"
#include "presentation/health_bar_true_system.h"
#include "presentation/projectiles/projectile_view_loader.h"
#include "ui/framework/screen_manager.h"

namespace Pellix {
class Entity;
class ViewSystem;
}  // namespace Pellix

namespace Vantor {

struct BattleMatchInfo;
class HudScreen;

/// The presentation of the client's simulation of a battle: the fields of `GameView` and the view's
/// systems. Doesn't exist if the view is disabled.
class BattleView {
 public:
  BattleView();
  BattleView(const BattleView&) = delete;
  BattleView& operator=(const BattleView&) = delete;
  /// Destroy the battle's entities before.
  ~BattleView();

  /// Opens the HUD, hidden at first; `EventId::HudShown` shows it.
  void OpenHud(VantorGameMode game_mode, std::shared_ptr<const BattleMatchInfo> match_info);
  void EnsureBattleHudScreenIsClosed();
  /// Lets touches and the HUD's buttons control the player's active hero, at first `player`.
  void StartControls(Entity& player);
  /// Touches no longer aim; the HUD's buttons still work.
  void StopLooking() { thumbstick_.reset(); }

  /// Whether the character's model has loaded.
  bool IsCharacterShown(const Entity& character) const;
  /// Whether the models of all objects that were created so far have loaded.
  bool AreDynamicObjectsShown() const { return objects_loading_ <= 0; }
  int GetDynamicObjectsCreated() const { return objects_created_; }

 private:
  std::vector<std::unique_ptr<ViewSystem>> systems_;
  HealthBarTrueSystem health_bars_;
  OwnedScreen<HudScreen> hud_;
  TagTeamViewManager tag_teams_;
  DynamicObjectViewLoader objects_;
  ProjectileViewLoader projectiles_;
  int objects_created_ = 0;
  int objects_loading_ = 0;
  std::optional<ThumbstickInputHandler> thumbstick_;
  std::optional<HudInputHandler> hud_input_;
  EventObservers events_;
  /// Declared last, to run before the systems are destroyed, even if the constructor throws.
  Subscription cleanup_;
};

}  // namespace Vantor
