#include "network/battle/battle_network_manager.h"

#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/battle_manager.h"
#include "game/game_service.h"

namespace Vantor {

void BattleNetworkManager::StartConnect(std::string_view map_id) { battle_.OnConnect(map_id); }

void BattleNetworkManager::OnMapLoaded() {
  if (IsPvP()) players_.AddLocalPlayer(GameService::Get().TarvoContext->PlayerId);
  battle_.OnReadyToSpawn();
}

bool BattleNetworkManager::IsLocalPlayer(const Entity& entity) const {
  return GameService::GetView().LocalPlayerCharacter.Get() == &entity;
}

bool BattleNetworkManager::IsPvP() const {
  return battle_.GetGameMode() == VantorGameMode::ArenaPvP;
}

bool BattleNetworkManager::IsPvE() const {
  return battle_.GetGameMode() == VantorGameMode::ArenaPvE;
}

}  // namespace Vantor
