#include "battle/flow/battle_view.h"

#include "combat/motion/movement_systems.h"
#include "combat/motion/rotation_systems.h"
#include "entities/entity_create_info.h"
#include "entities/movement/vertical_motion.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "presentation/animation/animation_system.h"
#include "presentation/bodies/character_view_event_listener.h"
#include "presentation/bodies/damageable_view_component.h"
#include "presentation/bodies/melee_camera_controller.h"
#include "presentation/bodies/melee_views.h"
#include "presentation/map/map_loader.h"
#include "presentation/player_camera_system.h"
#include "presentation/projectiles/projectile_view_system.h"
#include "presentation/timelines/action_factory.h"
#include "presentation/vfx_manager.h"
#include "screens/hud/hud_screen.h"
#include "teams/character_utils.h"

namespace Vantor {

BattleView::BattleView()
    // In the order in which they are stepped.
    : systems_(MakeSystems<ViewSystem,            //
                           MovementViewSystem,    //
                           LevitationViewSystem,  //
                           GravityViewSystem,     //
                           ProjectileViewSystem,  //
                           PlayerCameraSystem,    //
                           RotationViewSystem,    //
                           MeleeViewSystem,       //
                           AnimationSystem>()) {
  GameView& view = GameService::GetView();
  cleanup_ = Subscription([this, &view] {
    view.MeleeCameraController.Reset();
    view.DamageableController.Reset();
    view.CharacterViewEventListener.Reset();
    view.TimelineViewObserver.Reset();
    if (view.VFXManager) view.VFXManager->ClearAllVFX();
    for (const auto& system : systems_) {
      Service::GetView().GetViewSystems().RemoveViewSystem(*system);
    }
    Service::GetTrueSystems().RemoveTrueSystem(health_bars_);
  });
  for (const auto& system : systems_) Service::GetView().GetViewSystems().AddViewSystem(*system);
  Service::GetTrueSystems().AddTrueSystem(health_bars_);
  view.TimelineViewObserver.Create();
  view.CharacterViewEventListener.Create();
  view.DamageableController.Create();
  view.MeleeCameraController.Create();
  GameService::Get().MapLoader->RegisterTimeline(TagTeamViewManager::TAG_TEAM_SWAP_TIMELINE);

  events_.OnClient(EventId::DynamicObjectCreated, [this] {
    objects_created_++;
    objects_loading_++;
  });
  for (const EventId id :
       {EventId::DynamicObjectViewLoaded, EventId::DynamicObjectEmptyAssetLoaded}) {
    events_.OnClient(id, [this] { objects_loading_--; });
  }
}

BattleView::~BattleView() = default;

void BattleView::OpenHud(VantorGameMode game_mode,
                         std::shared_ptr<const BattleMatchInfo> match_info) {
  hud_ = CreateScreen<HudScreen>(game_mode, std::move(match_info));
  hud_->Open(ScreenMode::Main);
  hud_->SetVisible(false);
}

void BattleView::EnsureBattleHudScreenIsClosed() { hud_.Reset(); }

void BattleView::StartControls(Entity& player) {
  thumbstick_.emplace();
  hud_input_.emplace(player);
  if (hud_) hud_->OnLocalPlayerSet();
}

bool BattleView::IsCharacterShown(const Entity& character) const {
  return !GameService::GetView().CharacterViewEventListener ||
         CharacterUtils::IsViewInitialized(character);
}

}  // namespace Vantor
