/*
 * Picks the relay region with the lowest ping while other start-up tasks run. `OnStart` starts a
 * probe, whose callback stores the regions and begins a chain of pings, one region after another.
 * `IsDone` reports the end of that chain or the timeout, and `Complete` then turns the pings
 * measured so far into settings. Regions and pings are matched by index, so `pings_` may be
 * shorter than `regions_` but must keep the same order.
 */
#include "app/startup/qos_startup_task.h"

#include <algorithm>

#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/relay/relay_qos_service.h"

namespace Vantor {

static constexpr int kPingsPerRegion = 3;
/// Real time for finding all regions and pinging them. Then the pings so far decide.
static constexpr int kTimeoutMs = 5000;

bool QosStartupTask::OnStart() {
  const Settings& settings = Settings::GetInstance();
  // A server is done at once, and `Complete` returns early for it as well, so its relay settings
  // stay as they are.
  if (settings.IsHeadlessServer) {
    is_done_ = true;
    return true;
  }
  since_start_ = Stopwatch();
  GameService::Get().Qos.Create(settings.RelayNameServer, settings.RelayAppId);
  StartProbe(settings.RelayUseWebsocket ? RealtimeProtocol::Tcp : RealtimeProtocol::Udp);
  return true;
}

// A failed probe over UDP is repeated once over TCP. If that fails too, the task is done with
// `regions_` empty, which `Complete` handles.
void QosStartupTask::StartProbe(RealtimeProtocol protocol) {
  protocol_ = protocol;
  GameService::Get().Qos->Start(protocol, lifetime_.Bind([this](bool succeeded) {
    if (succeeded) {
      regions_ = GameService::Get().Qos->GetServerRegions();
      PingNextRegion();
    } else if (protocol_ == RealtimeProtocol::Udp) {
      // Some networks let no datagrams through.
      StartProbe(RealtimeProtocol::Tcp);
    } else {
      is_done_ = true;
    }
  }));
}

bool QosStartupTask::IsDone() const {
  // The timeout does not stop the chain or set `is_done_`. It only lets the start-up go on with
  // fewer pings.
  return is_done_ || since_start_.GetMilliseconds() > kTimeoutMs;
}

void QosStartupTask::PingNextRegion() {
  // The number of pings is also the index of the next region: after two pings, `regions_[2]` is
  // due. With no regions the task is done at once.
  if (pings_.size() == regions_.size()) {
    is_done_ = true;
    return;
  }
  const auto on_ping = [this](float ping) {
    // The ping must be stored before `push_back`, which moves the index on to the next region.
    GameService::Get().Qos->SetPingForServerRegion(regions_[pings_.size()], ping);
    pings_.push_back(ping);
    PingNextRegion();
  };
  GameService::Get().Qos->PingServerRegion(regions_[pings_.size()], lifetime_.Bind(on_ping),
                                           kPingsPerRegion);
}

void QosStartupTask::Complete() {
  Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer) return;
  std::string best = RoomClient::DEFAULT_REGION;
  if (regions_.empty()) {
    Debug::LogError("Relay regions not found");
  } else {
    // After a timeout there can be fewer pings than regions. With regions a, b, c and pings 80,
    // 35, the smallest is at index 1, so b wins and c is not considered.
    for (size_t i = 0; i < pings_.size(); i++) {
      Debug::LogInfoFormat("Ping to region {0} is {1}", regions_[i], pings_[i]);
    }
    // The first region if there are no pings.
    best = regions_[std::min_element(pings_.begin(), pings_.end()) - pings_.begin()];
    // Regions found over TCP mean that the UDP probe failed or was not wanted, so the game itself
    // must use websockets too.
    if (protocol_ == RealtimeProtocol::Tcp) settings.RelayUseWebsocket = true;
    Debug::LogInfoFormat("Best ping region: {0}", best);
  }
  // A host may have other regions than when the player chose one.
  const bool is_known = regions_.empty() ||
                        std::ranges::find(regions_, settings.RelaySelectedRegion) != regions_.end();
  // The player's own choice stays if the region still exists, or if no regions were found to check
  // it against. In all other cases the best region replaces it.
  if (!is_known || !settings.IsUserDefined(Settings::GetName(&Settings::RelaySelectedRegion))) {
    settings.RelaySelectedRegion = best;
  }
  // With no regions found, the selected one becomes the whole list, so that the list is not empty.
  if (regions_.empty()) GameService::Get().Qos->SetServerRegions({settings.RelaySelectedRegion});
  // A value that is already set takes precedence over the measured region.
  if (settings.RelayRegionOrMasterServer.empty()) {
    settings.RelayRegionOrMasterServer = settings.RelaySelectedRegion;
  }
  Debug::LogInfoFormat("Selected region {0}, master server {1}, use websocket: {2}",
                       settings.RelaySelectedRegion, settings.RelayRegionOrMasterServer,
                       settings.RelayUseWebsocket);
}

}  // namespace Vantor
