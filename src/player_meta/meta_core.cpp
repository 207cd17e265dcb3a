#include <algorithm>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/shared_context.h"

namespace Vantor {

void PlayerMetaUtils::UpdateTime() {
  TarvoShared::SharedContext& context = TarvoShared::ContextLocator::GetContext();
  if (context.IsTimeHeld) return;
  const auto& queue = PlayerCommandUtils::GetClient().GetRequestQueue();
  if (!queue) throw ArgumentException("RequestQueue is not initialized");
  // The time seeds the loot, so each crate needs its own second, however fast crates are opened.
  context.Time = std::max(queue->GetServerUtcNow().ToUnixSeconds() * 1000, context.LootTime + 1000);
}

int64_t PlayerMetaUtils::GetTime() {
  UpdateTime();
  return TarvoShared::GetNow();
}

void PlayerMetaUtils::FlushEvents() {
  TarvoShared::ContextLocator::GetContext().EventManager.Flush();
}

bool PlayerMetaUtils::IsTarvoClientAvailable() { return TarvoClient::GetInstance() != nullptr; }

bool PlayerMetaUtils::HasPlayer() {
  const TarvoClient* client = TarvoClient::GetInstance();
  return client && client->IsLoggedIn() && client->GetPlayerModel();
}

std::shared_ptr<TarvoShared::PlayerModel> PlayerMetaUtils::GetPlayer() {
  auto player = PlayerCommandUtils::GetClient().GetPlayerModel();
  if (!player) throw Exception("Player not yet logged in");
  return player;
}

}  // namespace Vantor
