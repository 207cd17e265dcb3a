#include "services/relay/relay.h"

#include <algorithm>
#include <chrono>

#include "platform/text/format.h"

namespace Vantor {

namespace {

/// How much one client may send. What it saves lasts for some seconds, since networks deliver in
/// bursts.
class SendingLimit {
 public:
  bool TrySend(size_t bytes, bool is_server, int64_t now) {
    constexpr int64_t kDeviceRate = 64'000;
    constexpr int64_t kServerRate = 512'000;
    // So that a flood of empty messages counts too.
    constexpr int64_t kMessageCost = 100;
    constexpr int64_t kSavedSeconds = 5;
    const int64_t rate = is_server ? kServerRate : kDeviceRate;
    saved_ = std::min(saved_ + (now - last_) * rate / 1000, rate * kSavedSeconds);
    last_ = now;
    saved_ -= static_cast<int64_t>(bytes) + kMessageCost;
    return saved_ >= 0;
  }

 private:
  int64_t last_ = 0;
  int64_t saved_ = 0;
};

int64_t GetSteadyTime() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

std::string GetText(const Properties& parameters, const char* name) {
  const auto* text = GetProperty<std::string>(parameters, name);
  return text ? *text : "";
}

}  // namespace

struct Relay::Client : RelayMember {
  int64_t Since = 0;
  SendingLimit Limit = {};
  bool IsAdmitted = false;
  /// While the authority is being asked.
  std::future<bool> Confirmation = {};
};

Relay::Relay(RelayOptions options, RelayAuthority& authority)
    : options_(std::move(options)), authority_(authority) {
  const RealtimeOptions realtime = {.MaxConnections = 1000, .MaxMessageBytes = 16 << 10};
  const bool is_disturbed = !options_.Network.IsNone();
  streams_ = RealtimeHost::Listen(RealtimeProtocol::Tcp, options_.Host, options_.Port, realtime);
  const int port = streams_->GetPort();
  datagrams_ =
      RealtimeHost::Listen(RealtimeProtocol::Udp, options_.Host, is_disturbed ? 0 : port, realtime);
  if (is_disturbed) {
    network_.emplace(options_.Host, port, datagrams_->GetPort(), options_.Network);
  }
  now_ = GetSteadyTime();
  thread_ = std::thread(&Relay::Work, this);
}

Relay::~Relay() {
  is_stopping_ = true;
  thread_.join();
}

std::string Relay::GetAddress() const {
  return Format("{0}:{1}", options_.Host, streams_->GetPort());
}

std::string Relay::GetServerAddress() const {
  return Format("{0}:{1}", options_.Host, datagrams_->GetPort());
}

void Relay::Work() {
  constexpr int kMaxWaitMs = 20;
  constexpr int64_t kCheckInterval = 20;
  int64_t next_check = 0;
  while (!is_stopping_) {
    RealtimeHost::Wait({datagrams_.get(), streams_.get()}, kMaxWaitMs);
    now_ = GetSteadyTime();
    for (RealtimeHost* host : {datagrams_.get(), streams_.get()}) {
      RealtimeEvent event;
      while (host->Poll(event)) OnEvent(event);
    }
    if (now_ >= next_check) {
      CheckClients();
      next_check = now_ + kCheckInterval;
    }
    // What came from one of them may go to the other.
    datagrams_->Flush();
    streams_->Flush();
  }
}

void Relay::OnEvent(const RealtimeEvent& event) {
  std::unique_ptr<Client>& client = clients_[event.Connection];
  switch (event.Kind) {
    case RealtimeEventKind::Opened:
      client = std::make_unique<Client>();
      client->Connection = event.Connection;
      client->Since = now_;
      break;
    case RealtimeEventKind::Received:
      if (!OnMessage(*client, event)) event.Connection->Close();
      break;
    default:
      if (client && client->Room) {
        authority_.WriteLog(Format("Relay: {0} has left {1}",
                                   client->IsServer ? "server" : client->PlayerId,
                                   client->RoomName));
        client->Room->Leave(*client, now_);
      }
      clients_.erase(event.Connection);
  }
}

bool Relay::OnMessage(Client& client, const RealtimeEvent& event) {
  if (!client.Limit.TrySend(event.Message.size(), client.IsServer, now_)) return false;
  WireReader reader(event.Message);
  switch (static_cast<RoomRequest>(reader.Read<uint8_t>())) {
    case RoomRequest::Authenticate:
      Authenticate(client, reader);
      return true;
    case RoomRequest::GetRegions:
      SendRegions(client);
      return true;
    case RoomRequest::EnterRoom:
      return EnterRoom(client, reader);
    case RoomRequest::SetProperties: {
      Properties properties = reader.ReadProperties();
      if (!client.Room || !reader.IsSound()) return false;
      client.Room->SetProperties(client, std::move(properties));
      return true;
    }
    case RoomRequest::RaiseEvent:
      // Packets that were under way when the client was told to go come late.
      return !client.Room || client.Room->PassOn(client, reader, event.IsReliable);
    default:
      return false;
  }
}

void Relay::SendCode(const Client& client, RoomRequest request, int16_t code) const {
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Response);
  writer.Write(request);
  writer.Write(code);
  writer.Write(std::string_view(code == RoomReturnCode::OK ? "" : "refused"));
  client.Connection->Send(message, true);
}

void Relay::Authenticate(Client& client, WireReader& reader) {
  for (int i = 0; i < 3; i++) reader.ReadBytes();  // Application, version, name.
  const Properties parameters = reader.ReadProperties();
  // Once, and not after somebody else has been confirmed.
  if (!reader.IsSound() || client.IsAdmitted || client.Confirmation.valid()) return;
  client.RoomName = GetText(parameters, "room");
  client.PlayerId = GetText(parameters, "playerId");
  const std::string proof = GetText(parameters, "proof");
  client.IsServer = client.PlayerId.empty();
  const bool is_proven = client.IsServer
                             ? authority_.IsBattleServer(client.RoomName, proof)
                             : authority_.IsPlayer(client.PlayerId, GetText(parameters, "token"));
  if (options_.TrustsAll || (client.IsServer && is_proven)) {
    client.IsAdmitted = true;
    SendCode(client, RoomRequest::Authenticate, RoomReturnCode::OK);
  } else if (is_proven) {
    client.Confirmation =
        std::async(std::launch::async, [this, room = client.RoomName, player = client.PlayerId] {
          return authority_.IsExpected(room, player);
        });
  } else {
    SendCode(client, RoomRequest::Authenticate, RoomReturnCode::REFUSED);
  }
}

void Relay::CheckClients() {
  // A join is tried four times, with five seconds between them.
  constexpr int64_t kMaxIdle = 30'000;
  for (const auto& [connection, client] : clients_) {
    if (client->Confirmation.valid() &&
        client->Confirmation.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      client->IsAdmitted = client->Confirmation.get();
      SendCode(*client, RoomRequest::Authenticate,
               client->IsAdmitted ? RoomReturnCode::OK : RoomReturnCode::REFUSED);
    }
    if (!client->Room && now_ - client->Since > kMaxIdle) client->Connection->Close();
  }
  std::erase_if(rooms_, [&](const auto& room) { return room.second.IsAbandoned(now_); });
}

void Relay::SendRegions(const Client& client) const {
  RoomClient::Regions regions = options_.Regions;
  if (regions.empty()) regions.emplace_back(RoomClient::DEFAULT_REGION, GetAddress());
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Response);
  writer.Write(RoomRequest::GetRegions);
  writer.Write(RoomReturnCode::OK);
  writer.Write(std::string_view());
  writer.Write(static_cast<uint8_t>(regions.size()));
  for (const auto& [code, address] : regions) {
    writer.Write(std::string_view(code));
    writer.Write(std::string_view(address));
  }
  client.Connection->Send(message, true);
}

bool Relay::EnterRoom(Client& client, WireReader& reader) {
  constexpr int kMaxPlayers = 7;
  constexpr int kMaxEmptyMs = 3000;
  const bool may_exist = reader.Read<bool>();
  std::string name = reader.ReadText();
  RoomOptions options;
  options.MaxPlayers = std::min<int>(reader.Read<uint8_t>(), kMaxPlayers);
  options.EmptyRoomMs = std::min<int>(reader.Read<uint16_t>(), kMaxEmptyMs);
  options.RoomProperties = reader.ReadProperties();
  Properties properties = reader.ReadProperties();
  if (!reader.IsSound() || client.Room) return false;
  if (name.empty()) name = client.RoomName;
  int16_t code = RoomReturnCode::REFUSED;
  if (client.IsAdmitted && !name.empty() && (name == client.RoomName || options_.TrustsAll)) {
    client.RoomName = name;
    const auto [room, is_new] = rooms_.try_emplace(name, options);
    code = is_new || may_exist ? room->second.TryEnter(client, options, std::move(properties))
                               : RoomReturnCode::GAME_EXISTS;
  }
  authority_.WriteLog(Format("Relay: {0} {1} {2}", client.IsServer ? "server" : client.PlayerId,
                             client.Room ? "enters" : "may not enter", name));
  if (!client.Room) SendCode(client, RoomRequest::EnterRoom, code);
  return true;
}

}  // namespace Vantor
