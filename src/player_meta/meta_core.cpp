#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/shared_context.h"

namespace Vantor {

namespace {

/// Holds the rules' clock for as long as it lives. Whoever hears of an action's changes may ask for
/// the time; if that moved the clock, the backend would apply the rule for another second.
class StoppedRuleClock {
 public:
  StoppedRuleClock() { holders_++; }
  StoppedRuleClock(const StoppedRuleClock&) = delete;
  StoppedRuleClock& operator=(const StoppedRuleClock&) = delete;
  ~StoppedRuleClock() { holders_--; }

  static bool IsHeld() { return holders_ > 0; }

 private:
  static inline int holders_ = 0;
};

}  // namespace

void PlayerMetaUtils::UpdateTime() {
  if (StoppedRuleClock::IsHeld()) return;
  const auto& queue = PlayerCommandUtils::GetClient().GetRequestQueue();
  if (!queue) throw ArgumentException("RequestQueue is not initialized");
  TarvoShared::ContextLocator::GetContext().Time = queue->GetServerUtcNow().ToUnixSeconds() * 1000;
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

void PlayerCommandUtils::PredictOrThrow(
    PlayerCommand command, const std::function<void(TarvoShared::PlayerModel&)>& rule) {
  PlayerMetaUtils::UpdateTime();
  const StoppedRuleClock same_second;
  const auto player = PlayerMetaUtils::GetPlayer();
  rule(*player);
  PlayerMetaUtils::FlushEvents();
  Send(std::move(command));
}

}  // namespace Vantor
