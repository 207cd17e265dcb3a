#include "battle/flow/tag_team_view_manager.h"

#include "combat/entity_utils.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/rotation_components.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "screens/base/screen_pool_manager.h"
#include "screens/hud/hud_utils.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {

/// Moves a model to its character, since hidden models don't follow their characters.
static void BringModelToBody(Entity& entity) {
  const Quaternion facing = entity.Get<RotationSimComponent>()->GetCurrentFacingRot();
  const Vector3 place = entity.Get<LocationSimComponent>()->GetGroundPosition();
  entity.Get<PrimaryAssetComponent>()->GetObject()->SetRotation(facing);
  entity.Get<LocationViewComponent>()->MoveTo(place);
  if (auto* movement = entity.Get<MovementViewComponent>()) movement->StopMoving(place);
  if (auto* rotation = entity.Get<RotationViewComponent>()) {
    rotation->SetFacing(facing * Vector3::Forward());
  }
}

TagTeamViewManager::TagTeamViewManager() {
  events_.OnClient(EventId::CharacterSwapStarted, OnCharacterSwapStarted);
  events_.OnClient(EventId::CharacterSwappedIn, OnCharacterSwappedIn);
  events_.OnClient(EventId::CharacterSwappedOut, OnCharacterSwappedOut);
  events_.OnClient(EventId::CharacterAutoSwapStarted,
                   [this](const Entity& player) { OnCharacterAutoSwapStarted(player); });
  events_.OnClient(EventId::MissionCompleted, [this] { CloseRespawnDialog(); });
}

TagTeamViewManager::~TagTeamViewManager() { CloseRespawnDialog(); }

void TagTeamViewManager::OnCharacterAutoSwapStarted(const Entity& player) {
  if (!HudUtils::IsHerosPlayer(player)) return;
  CloseRespawnDialog();
  respawn_dialog_ = GameService::Get().ScreenPoolManager->DialogRespawnScreenPool.GetFromPool();
  respawn_dialog_->Open(ScreenMode::Main);
  respawn_dialog_->RunRespawnTimer(GameUtils::GetGameConstantAsInt("TAG_TEAM_AUTOSWAP_TICKS"));
}

void TagTeamViewManager::CloseRespawnDialog() {
  const Ref<DialogRespawnScreen> dialog = std::exchange(respawn_dialog_, nullptr);
  if (!dialog) return;
  dialog->Close(/*destroy=*/false);
  GameService::Get().ScreenPoolManager->DialogRespawnScreenPool.ReturnToPool(dialog);
}

void TagTeamViewManager::OnCharacterSwapStarted(const CharacterSwapEventInfo& swap) {
  EntityHandle& local = GameService::GetView().LocalPlayerCharacter;
  if (!swap.NewEntity || !local) {
    return Debug::LogError("Null character swapping in, unable to set local player character!");
  }
  const auto* player = PlayerManagerComponent::GetLocal();
  if (!player || player->TagTeamInfo.GetActiveCharacter() != swap.NewEntity) return;
  EntityUtils::RemoveFromViewSystem(SystemId::PlayerCamera, *local.Get());
  local = swap.NewEntity;
  EntityUtils::AddToViewSystem(SystemId::PlayerCamera, *swap.NewEntity);
}

void TagTeamViewManager::OnCharacterSwappedIn(Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character) {
    return Debug::LogErrorFormat(
        "[OnCharacterSwappedIn] Entity has no character component! isInPool:{0}",
        entity.IsInPool());
  }
  if (CharacterUtils::IsViewInitialized(entity)) BringModelToBody(entity);
  GameService::GetSim().TimelineManager->TriggerTimelineAction(entity, TAG_TEAM_SWAP_TIMELINE);
  CharacterUtils::PlayActivationTimeline(entity, character->CharacterUid, /*is_active=*/true);
}

void TagTeamViewManager::OnCharacterSwappedOut(Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character) {
    return Debug::LogErrorFormat(
        "[OnCharacterSwappedOut] Entity has no character component! isInPool:{0}",
        entity.IsInPool());
  }
  CharacterUtils::PlayActivationTimeline(entity, character->CharacterUid, /*is_active=*/false);
}

}  // namespace Vantor
