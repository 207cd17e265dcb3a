#include "match/relay/relay_qos_service.h"

#include <algorithm>
#include <utility>

#include "content/configs/constants.h"
#include "content/configs/joined_host.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/time/true_time_engine.h"

namespace Vantor {

/// Long enough for three attempts in a slow network.
static constexpr int kConnectTimeoutMs = 2000;

RelayQosService::RelayQosService(const std::string& name_server, std::string app_id)
    : RoomClient("", std::move(app_id), Constants::RELAY_APP_VERSION, RealtimeProtocol::Udp) {
  NameServerAddress = name_server;
  IsNameServerTrusted = JoinedHost::HasTrustedRelay();
  Options.ConnectTimeoutMs = kConnectTimeoutMs;
  Pellix::Service::GetTrueTime().RegisterFrameTimeObserver(this);
}

RelayQosService::~RelayQosService() {
  Pellix::Service::GetTrueTime().UnregisterFrameTimeObserver(this);
}

void RelayQosService::Start(RealtimeProtocol protocol, std::function<void(bool)> on_done) {
  Protocol = protocol;
  on_done_ = std::move(on_done);
  is_connected_ = false;
  ConnectToNameServer();
}

void RelayQosService::Finish(bool succeeded) {
  if (const auto on_done = std::exchange(on_done_, nullptr)) on_done(succeeded);
}

bool RelayQosService::HasAnswer() {
  return !ping_service_.IsPingUnanswered() && (!on_done_ || HasIncoming());
}

void RelayQosService::OnStateChanged(ClientState state) {
  if (state == ClientState::ConnectedToNameServer) is_connected_ = RequestRegions();
  if (state != ClientState::Disconnected || !on_done_) return;
  Debug::LogError(is_connected_ ? "Relay QOS: Could not fetch regional server list from Name Server"
                                : "Relay QOS: Could not connect to Name Server");
  Finish(false);
}

void RelayQosService::OnResponse(const OperationResponse&) {
  region_codes_.clear();
  for (const auto& [code, address] : GetRegions()) region_codes_.push_back(code);
  Disconnect();
  Finish(true);
}

float RelayQosService::GetPingForServerRegion(std::string_view region) const {
  const auto found = region_ping_table_.find(region);
  return found == region_ping_table_.end() ? 0 : found->second;
}

void RelayQosService::SetPingForServerRegion(std::string_view region, float ping) {
  if (!region.empty()) region_ping_table_.insert_or_assign(std::string(region), ping);
}

void RelayQosService::PingServerRegion(std::string_view region, std::function<void(float)> callback,
                                       int num_pings) {
  if (GetRegions().empty()) {
    Debug::LogError("No regions could be found to ping");
    return;
  }
  const auto found = std::find_if(GetRegions().begin(), GetRegions().end(),
                                  [&](const auto& entry) { return entry.first == region; });
  if (found == GetRegions().end()) {
    callback(HIGH_PING_VALUE);
  } else {
    ping_service_.PingServer(found->second, std::move(callback), num_pings);
  }
}

void RelayQosService::OnTrueFrameTime(float) {
  RoomClient::Service();
  ping_service_.Update();
}

}  // namespace Vantor
