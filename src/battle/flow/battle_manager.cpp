// Entering and leaving a battle, and the events during it.

#include "battle/flow/battle_manager.h"

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_context.h"
#include "battle/cinematics/battle_end_sequences.h"
#include "battle/cinematics/battle_intro_cinematic_sequence.h"
#include "battle/flow/battle_sim.h"
#include "battle/flow/battle_view.h"
#include "battle/flow/load_time_warnings.h"
#include "battle/network/battle_network_manager.h"
#include "camera_input/back_button_manager.h"
#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "combat/limbs/aim_assist_component.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_match_info.h"
#include "match/battle_settings.h"
#include "network/replication/network_utils.h"
#include "player_meta/player_meta_utils.h"
#include "presentation/map/map_loader.h"
#include "teams/battle_events_tracker.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {

BattleManager::BattleManager(std::shared_ptr<MapLoader> map_loader,
                             std::shared_ptr<BattleMatchInfo> match_info,
                             std::string_view map_cms_id, std::string_view mission_uid)
    : RunningBattle(std::move(match_info), map_cms_id, mission_uid),
      map_loader_(std::move(map_loader)) {}

BattleManager::~BattleManager() = default;

void BattleManager::OnEnter() {
  timers_.emplace();
  network_manager_ = std::make_unique<BattleNetworkManager>(*this);
  Analytics::SetKpiTimerEnabled(false);
  SendClientEvent(EventId::BattleStateEntered, *this);
  ModeOnEnter();

  GameService::Get().CameraManager->MainWorldCamera.IsModeEnabled = false;
  events_.OnClient(EventId::WipeInStarted, [this] {
    events_.Remove(EventId::WipeInStarted);
    GameService::Get().CameraManager->MainWorldCamera.IsModeEnabled = true;
  });
  events_.OnClient(EventId::BattleEndSequenceCompleted, [this] { OnBattleEndSequenceCompleted(); });
  events_.OnClient(EventId::CharacterDestroyed, [this](Entity& gone) { OnEntityDestroyed(gone); });

  back_button_ = Service::GetDeviceBackButtonManager().RegisterBackButtonHandler(
      [this] { return HandleDeviceBackButtonPress(); });

  if (Settings::GetInstance().IsViewDisabled) return;
  view_ = std::make_unique<BattleView>();
  view_->OpenHud(game_mode_, match_info_);
  load_time_warnings_ = std::make_unique<LoadTimeWarnings>();
}

void BattleManager::OnSimCreate() {
  if (!NetworkUtils::NeedsSim()) return;
  // Waits for all players, but not for a bot, which is always ready.
  sims_[Service::GetSim().IsServer()] =
      std::make_unique<BattleSim>(match_info_->IsBotMatch ? 1 : match_info_->Players);
  if (game_mode_ == VantorGameMode::ArenaPvP) GameService::GetSim().BattleEventsTracker.Create();
  network_manager_->OnSimCreate();
  // Delayed until after the step, since the next stage of loading enters both simulations.
  events_.OnSim(EventId::AllPlayersFinishedLoading, [this] {
    RunLater(timers_->AllPlayersLoaded, 0, [this] { OnAllPlayersLoaded(); });
  });
}

void BattleManager::ForEachSim(const std::function<void(BattleSim&)>& call) {
  Service::RequestSimCallback([&] {
    if (const auto& sim = sims_[Service::GetSim().IsServer()]) call(*sim);
  });
}

void BattleManager::OnExit() {
  GameService& game = GameService::Get();
  if (view_) view_->EnsureBattleHudScreenIsClosed();
  events_.Clear();
  stay_.Renew();
  back_button_ = {};
  game.CameraManager->StopCameraEffect();
  intro_.reset();
  ModeOnExit();
  EndBattle();
  end_.TryGoOn(BattleEnd::Left);
  end_sequence_.reset();
  end_screen_.Reset();
  load_time_warnings_.reset();
  on_ready_ = nullptr;
  game.BattleSettings->ActiveCinematics.clear();

  ForEachSim(&BattleSim::DestroyEntities);
  SetLocalPlayerCharacter(nullptr);
  GameService::GetView().LocalPlayerTeam = Constants::TEAM_INVALID;
  view_.reset();
  map_loader_->UnloadCurrentMap();
  Service::RequestSimCallback([this] {
    network_manager_->DestroySim();
    sims_[Service::GetSim().IsServer()].reset();
  });

  network_manager_.reset();
  timers_.reset();
  game_mode_ = VantorGameMode::Invalid;
}

void BattleManager::SetLocalPlayerCharacter(Entity* entity) {
  GameView& view = GameService::GetView();
  view.LocalPlayerCharacter = entity;
  if (!entity) return;
  view.LocalPlayerTeam = CharacterUtils::GetTeam(*entity);
  // Aim assist must not snap to the player's own hero.
  entity->Detach<AimAssistComponent>();
}

void BattleManager::OnEntityDestroyed(Entity& entity) {
  if (GameService::GetView().LocalPlayerCharacter.Get() != &entity) return;
  EntityUtils::RemoveFromViewSystem(SystemId::PlayerCamera, entity);
  ModeOnPlayerDestroyed(entity);
  SetLocalPlayerCharacter(nullptr);
}

/// Returns true to ignore the press. Otherwise a prompt asks whether to give up.
bool BattleManager::HandleDeviceBackButtonPress() const {
  return !IsInPvEBattle() || end_.Has(BattleEnd::Celebrated) || !PlayerMetaUtils::HasCompletedFue();
}

std::string BattleManager::GetOpposingPlayerId() {
  const TarvoContext* account = GameService::Get().TarvoContext.Get();
  for (const PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
    if (!player->PlayerId.empty() && !(account && player->PlayerId == account->PlayerId)) {
      return player->PlayerId;
    }
  }
  return "";
}

}  // namespace Vantor
