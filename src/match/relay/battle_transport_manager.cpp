#include "match/relay/battle_transport_manager.h"

#include <utility>

#include "backend/client/connection/tarvo_context.h"
#include "content/configs/joined_host.h"
#include "content/configs/settings.h"
#include "core/host/timers.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/relay/battle_server_proof.h"
#include "match/relay/relay_qos_service.h"
#include "match/relay/relay_transport.h"
#include "platform/math/random.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

namespace {

using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

std::shared_ptr<INetworkTransport>& GetServerTransport() {
  static std::shared_ptr<INetworkTransport> transport;
  return transport;
}

class ServerTransportManager final : public BattleTransportManager {
 public:
  void StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                    std::function<void()> on_disconnect) override {
    if (!GetServerTransport()) {
      Debug::LogError("There is no transport of this process to play over");
      return on_disconnect();
    }
    Install(GetServerTransport());
    NetworkTransport::GetNetTransport()->SetTransportReady();
    on_connect(match_info.MapId);
  }
};

class NullTransportManager final : public BattleTransportManager {
 public:
  static constexpr float MIN_JOIN_DELAY_SECONDS = 3;
  static constexpr float MAX_JOIN_DELAY_SECONDS = 6;

  /// Simulates the time in which a real opponent would join.
  void StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                    std::function<void()>) override {
    const float delay = MIN_JOIN_DELAY_SECONDS +
                        Random::GetFloat() * (MAX_JOIN_DELAY_SECONDS - MIN_JOIN_DELAY_SECONDS);
    delayed_join_.Start(delay, [map_id = match_info.MapId, on_connect = std::move(on_connect)] {
      on_connect(map_id);
    });
  }

 private:
  TrueTimer delayed_join_;
};

class RelayTransportManager final : public BattleTransportManager {
 public:
  void StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                    std::function<void()> on_disconnect) override;
  int GetPing() const override { return transport_ ? transport_->GetPing() : 0; }
  void Ping(const std::function<void(float)>& callback) override {
    GameService::Get().Qos->PingServerRegion(Settings::GetInstance().RelaySelectedRegion, callback,
                                             3);
  }

 private:
  std::shared_ptr<RelayTransport> transport_;
};

/// What a battle server or a player's device must send to be admitted by the relay.
std::map<std::string, std::string> GetAuthParameters(const BattleMatchInfo& match_info) {
  const Settings& settings = Settings::GetInstance();
  if (settings.IsHeadlessServer) {
    return {{"room", match_info.Room},
            {"proof", GetBattleServerProof(settings.TarvoSharedSecret2, match_info.Room)}};
  }
  const TarvoContext& player = *GameService::Get().TarvoContext;
  return {{"room", match_info.Room}, {"token", player.BattleToken}, {"playerId", player.PlayerId}};
}

void RelayTransportManager::StartConnect(const BattleMatchInfo& match_info, OnConnect on_connect,
                                         std::function<void()> on_disconnect) {
  constexpr size_t kMaxRegionLength = 4;
  const Settings& settings = Settings::GetInstance();
  const std::string& server = settings.RelayRegionOrMasterServer;
  const std::string player_id =
      GameService::Get().TarvoContext ? GameService::Get().TarvoContext->PlayerId : "";
  const bool has_port = server.find(':') != std::string::npos;
  transport_ = std::make_shared<RelayTransport>(
      has_port ? server : server + ":" + Constants::RELAY_SERVER_PORT, settings.RelayAppId,
      settings.RelayUseWebsocket ? RealtimeProtocol::Tcp : RealtimeProtocol::Udp,
      RelayTransport::Match{.RoomName = match_info.Room,
                            .RoomToken = match_info.Token,
                            .IsServer = match_info.JoinAsServer,
                            .MapId = match_info.MapId,
                            .PlayerName = player_id,
                            .Players = match_info.Players,
                            .IsBotMatch = match_info.IsBotMatch,
                            .BotLevel = match_info.BotLevel});
  Install(transport_);
  transport_->NameServerAddress = settings.RelayNameServer;
  transport_->IsNameServerTrusted = JoinedHost::HasTrustedRelay();
  transport_->NickName = Constants::RELAY_GAME_NICKNAME;
  transport_->Options.SendAttempts = Get(GameConstants::RELAY_SEND_COUNT_ALLOWANCE);
  transport_->Options.TimeoutMs = Get(GameConstants::RELAY_DISCONNECT_TIMEOUT);
  if (settings.RelayUseAuth) {
    transport_->Auth = {.UserId = player_id, .Parameters = GetAuthParameters(match_info)};
  }
  transport_->OnConnect = std::move(on_connect);
  transport_->OnDisconnect = std::move(on_disconnect);
  if (server == "nameserver") {
    transport_->ConnectToRegion("");
  } else if (server.size() <= kMaxRegionLength) {
    transport_->ConnectToRegion(server);
  } else {
    transport_->Connect();
  }
}

}  // namespace

std::unique_ptr<BattleTransportManager> BattleTransportManager::Create(std::string_view transport) {
  if (transport == Constants::TRANSPORT_SERVER) return std::make_unique<ServerTransportManager>();
  if (transport == Constants::TRANSPORT_NULL) return std::make_unique<NullTransportManager>();
  return std::make_unique<RelayTransportManager>();
}

void BattleTransportManager::SetServerTransport(std::shared_ptr<INetworkTransport> transport) {
  GetServerTransport() = std::move(transport);
}

void BattleTransportManager::Install(std::shared_ptr<INetworkTransport> transport) {
  installed_ = std::move(transport);
  NetworkTransport::SetNetTransport(installed_);
}

// A manager that only measures pings may be destroyed during a battle, which uses another manager.
BattleTransportManager::~BattleTransportManager() {
  if (installed_ && installed_ == NetworkTransport::GetNetTransport()) NetworkTransport::Shutdown();
}

}  // namespace Vantor
