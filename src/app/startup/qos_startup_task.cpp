#include "app/startup/qos_startup_task.h"

#include <algorithm>

#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "network/relay/relay_qos_service.h"

namespace Vantor {

static constexpr int PINGS_PER_REGION = 3;

bool QosStartupTask::OnStart() {
  const Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer) {
    is_done_ = true;
    return true;
  }
  StartProbe(settings.RelayUseWebsocket ? RealtimeProtocol::Tcp : RealtimeProtocol::Udp);
  return false;
}

void QosStartupTask::StartProbe(RealtimeProtocol protocol) {
  const Settings& settings = Settings::GetInstance();
  protocol_ = protocol;
  outcome_ = Outcome::None;
  GameService::Get()
      .Qos.Create(settings.RelayNameServer, settings.RelayAppId, protocol)
      .Start([weak = weak_from_this()](bool succeeded) {
        if (const auto task = weak.lock()) {
          task->outcome_ = succeeded ? Outcome::Found : Outcome::Failed;
        }
      });
}

bool QosStartupTask::OnProgress(float) {
  if (outcome_ == Outcome::None) return false;
  if (outcome_ == Outcome::Failed) {
    // Some networks let no datagrams through.
    if (protocol_ == RealtimeProtocol::Tcp) {
      is_done_ = true;
      return true;
    }
    StartProbe(RealtimeProtocol::Tcp);
    return false;
  }
  if (protocol_ == RealtimeProtocol::Tcp) Settings::GetInstance().RelayUseWebsocket = true;
  regions_ = GameService::Get().Qos->GetServerRegions();
  PingNextRegion();
  return true;
}

void QosStartupTask::PingNextRegion() {
  if (pings_.size() == regions_.size()) {
    is_done_ = true;
    return;
  }
  const auto on_ping = [weak = weak_from_this()](float ping) {
    const auto task = weak.lock();
    if (!task) return;
    GameService::Get().Qos->SetPingForServerRegion(task->regions_[task->pings_.size()], ping);
    task->pings_.push_back(ping);
    task->PingNextRegion();
  };
  GameService::Get().Qos->PingServerRegion(regions_[pings_.size()], on_ping, PINGS_PER_REGION);
}

void QosStartupTask::Complete() {
  Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer) return;
  std::string best = RoomClient::DEFAULT_REGION;
  if (regions_.empty()) {
    Debug::LogError("Relay regions not found");
  } else {
    for (size_t i = 0; i < regions_.size(); i++) {
      Debug::LogInfoFormat("Ping to region {0} is {1}", regions_[i], pings_[i]);
    }
    best = regions_[std::min_element(pings_.begin(), pings_.end()) - pings_.begin()];
    Debug::LogInfoFormat("Best ping region: {0}", best);
  }
  if (!settings.IsUserDefined(Settings::GetName(&Settings::RelaySelectedRegion))) {
    settings.RelaySelectedRegion = best;
  }
  if (regions_.empty()) GameService::Get().Qos->SetServerRegions({settings.RelaySelectedRegion});
  if (settings.RelayRegionOrMasterServer.empty()) {
    settings.RelayRegionOrMasterServer = settings.RelaySelectedRegion;
  }
  Debug::LogInfoFormat("Selected region {0}, master server {1}, use websocket: {2}",
                       settings.RelaySelectedRegion, settings.RelayRegionOrMasterServer,
                       settings.RelayUseWebsocket);
}

}  // namespace Vantor
