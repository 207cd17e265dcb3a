#include "testing/arena_peer.h"

#include <algorithm>
#include <utility>

#include "backend/args/arena_args.h"
#include "backend/results/battle_results.h"
#include "backend/results/director_result.h"
#include "network/wire/network_reader.h"
#include "services/host/local_services.h"
#include "services/host/services_client.h"
#include "testing/test_services.h"

namespace Vantor {

ArenaPeer::ArenaPeer(const TestServices& services)
    : player_([client = std::make_shared<ServicesClient>(services.GetAddress())](
                  const std::string& body) { return client->Post(body).Body; }) {
  battle_token_ = player_.LogIn().BattleToken.value();
  const std::string director =
      ServicesClient(services.GetAddress()).Get(LocalServices::DIRECTOR_PATH).Body;
  relay_ = Tarvo::XRQJsonAdapter::DeserializeFromString<Tarvo::DirectorResult>(director)
               .RelayNameServer.value();
}

void ArenaPeer::Update() {
  constexpr int64_t kPollMs = 500;
  if (!transport_ && since_poll_.GetMilliseconds() > kPollMs) Search();
  if (!IsConnected()) return;
  transport_->UpdateTransport();
  while (IsConnected()) {
    const auto packet = transport_->ReceiveTransport();
    if (!packet) return;
    bytes_in_ += static_cast<int64_t>(packet->Bytes.size());
    is_lost_ |= packet->HasLeft && packet->PlayerId == transport_->GetServerPlayerId();
    Read(packet->Bytes);
  }
}

void ArenaPeer::Search() {
  since_poll_ = Stopwatch();
  TarvoShared::FindMatchArgs args;
  args.Players = 2;
  args.Characters = player_.Model->CharSelection;
  args.Squad = player_.Model->SquadSelection;
  args.Region = RoomClient::DEFAULT_REGION;
  const auto match = player_.Ask<TarvoShared::FindMatchResult>("player.findMatch", std::move(args));
  if (match.RoomId) Join(match);
}

void ArenaPeer::Join(const TarvoShared::FindMatchResult& match) {
  room_ = *match.RoomId;
  opponent_id_ = match.OpponentInfo->OpponentId.value();
  transport_ = std::make_shared<RelayTransport>(
      relay_, "local", RealtimeProtocol::Udp,
      RelayTransport::Match{.RoomName = room_, .PlayerName = player_.Id, .Players = 2});
  transport_->Auth.Parameters = {
      {"room", room_}, {"token", battle_token_}, {"playerId", player_.Id}};
  transport_->OnConnect = [this](const std::string&) {
    peer_.emplace(transport_);
    OnConnect();
  };
  transport_->OnDisconnect = [this] { is_lost_ = true; };
  transport_->Connect();
}

void ArenaPeer::Introduce() {
  Say(MsgType::Ready);
  Say(MsgType::AddPlayer, int16_t{0}, uint16_t{0});
  Say(PLAYER_ID, player_.Id);
}

Vector3 ArenaPeer::GetSomePlace(std::mt19937& random) const {
  return places_.empty() ? Vector3() : places_[random() % places_.size()];
}

void ArenaPeer::Read(std::span<const uint8_t> packet) {
  NetworkReader reader(packet);
  while (!reader.IsAtEnd()) {
    const auto size = reader.Read<uint16_t>();
    const auto type = static_cast<MsgType>(reader.Read<int16_t>());
    NetworkReader body(reader.Take(size));
    if (type == MsgType::Owner) hero_ = body.Read<InstanceId>();
    if (type == MsgType::ObjectSpawn) {
      const auto object = body.Read<Messages::ObjectSpawnMessage>();
      objects_.push_back(object.NetId);
      places_.push_back(object.Position);
    }
    // Reports that loading is complete, so that the opponent doesn't wait.
    if (type == MsgType::Owner) Order("LOADING_COMMAND", hero_, int32_t{100});
  }
}

}  // namespace Vantor
