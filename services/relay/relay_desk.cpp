#include "services/relay/relay_desk.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "platform/text/format.h"

namespace Vantor {

namespace {

/// The traffic limit counts this number of extra bytes for each message. So it also limits empty
/// messages.
constexpr int64_t kMessageCost = 100;
/// The traffic limit counts joining a room as this number of bytes.
constexpr int64_t kEntryCost = 500;
/// The maximum size of a message from a player's device, in bytes. Battle servers may send longer
/// messages.
constexpr size_t kMaxDeviceBytes = 1000;

/// The maximum number of properties that a client can set for itself or a room.
constexpr size_t kMaxProperties = 16;

std::string GetText(const Properties& parameters, const char* name) {
  const auto* text = GetProperty<std::string>(parameters, name);
  return text ? *text : "";
}

}  // namespace

struct RelayDesk::Client : RelayMember {
  /// The client's IP address, without the port.
  std::string GetHost() const { return Address.substr(0, Address.rfind(':')); }

  int64_t Since = 0;
  std::string Address = {};
  /// Limits messages before the client has joined a room.
  Allowance Sending{2000, 10'000};
  bool IsAdmitted = false;
  /// Valid while the authority is deciding whether the client may join the room.
  std::future<bool> Confirmation = {};
};

RelayDesk::RelayDesk(RoomClient::Regions regions, RelayAuthority& authority)
    : regions_(std::move(regions)), authority_(authority) {}

RelayDesk::~RelayDesk() = default;

void RelayDesk::OnEvent(const RealtimeEvent& event, int64_t now) {
  std::unique_ptr<Client>& client = clients_[event.Connection];
  switch (event.Kind) {
    case RealtimeEventKind::Opened:
      client = std::make_unique<Client>();
      client->Connection = event.Connection;
      client->Since = now;
      client->Address = event.Connection->GetAddress();
      break;
    case RealtimeEventKind::Received:
      if (client->IsDismissed || OnMessage(*client, event, now)) break;
      Complain(*client, "is thrown out", now);
      client->Dismiss();
      break;
    default:
      if (client && client->Room) {
        WriteLog(*client, "has left");
        Report(*client, false);
        client->Room->Leave(*client, now);
      } else if (client && event.Kind == RealtimeEventKind::Lost && !event.Connection->IsTrusted) {
        Complain(*client, "was disconnected before joining a match", now);
      }
      clients_.erase(event.Connection);
  }
}

void RelayDesk::WriteLog(const Client& client, std::string_view what) const {
  authority_.WriteLog(Format("Relay: {0} {1} {2}", client.IsServer ? "server" : client.PlayerId,
                             what, client.RoomName),
                      client.IsServer ? "" : client.GetHost());
}

void RelayDesk::Report(const Client& client, bool is_there) {
  if (client.IsServer) return authority_.OnServer(client.RoomName, is_there);
  authority_.OnPlayer(client.RoomName, client.PlayerId, is_there);
}

void RelayDesk::Complain(const Client& client, std::string_view what, int64_t now) {
  // Limits the number of log messages, so that a misbehaving client can't fill the log.
  constexpr int64_t kSecondsForEach = 10;
  if (!complaints_.TryUse(kSecondsForEach, now)) return;
  authority_.WriteLog(Format("Relay: {0} {1}", client.Address, what), client.GetHost());
}

bool RelayDesk::OnMessage(Client& client, const RealtimeEvent& event, int64_t now) {
  const auto size = static_cast<int64_t>(event.Message.size());
  Allowance& sending = client.Room ? client.Room->GetSending(client) : client.Sending;
  if (!sending.TryUse(size + kMessageCost, now)) return false;
  const bool is_device = !client.IsServer || !client.IsAdmitted;
  if (is_device && event.Message.size() > kMaxDeviceBytes) return false;
  WireReader reader(event.Message);
  switch (static_cast<RoomRequest>(reader.Read<uint8_t>())) {
    case RoomRequest::Authenticate:
      Authenticate(client, reader);
      return true;
    case RoomRequest::GetRegions:
      SendRegions(client);
      return true;
    case RoomRequest::EnterRoom:
      return EnterRoom(client, reader, now);
    case RoomRequest::SetProperties:
      return SetProperties(client, reader);
    case RoomRequest::RaiseEvent:
      // Ignores events from clients that aren't in a room, because nobody can receive them.
      return !client.Room || client.Room->PassOn(client, reader, event.IsReliable);
    default:
      return false;
  }
}

void RelayDesk::SendCode(const Client& client, RoomRequest request, int16_t code) {
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Response);
  writer.Write(request);
  writer.Write(code);
  writer.Write(std::string_view(code == RoomReturnCode::OK ? "" : "refused"));
  client.Connection->Send(message, true);
}

void RelayDesk::Authenticate(Client& client, WireReader& reader) {
  for (int i = 0; i < 3; i++) reader.ReadBytes();  // Skips application, version and name.
  const Properties parameters = reader.ReadProperties();
  // Ignores repeated requests, unless the previous one was refused.
  if (!reader.IsSound() || client.IsAdmitted || client.Confirmation.valid()) return;
  client.RoomName = GetText(parameters, "room");
  client.PlayerId = GetText(parameters, "playerId");
  const std::string proof = GetText(parameters, "proof");
  client.IsServer = client.PlayerId.empty();
  const bool is_proven = client.IsServer
                             ? authority_.IsBattleServer(client.RoomName, proof)
                             : authority_.IsPlayer(client.PlayerId, GetText(parameters, "token"));
  if (client.IsServer || !is_proven) return Admit(client, is_proven);
  DismissFormer(client);
  client.Confirmation = authority_.IsExpected(client.RoomName, client.PlayerId);
}

void RelayDesk::Admit(Client& client, bool is_expected) {
  // Anybody can create an account. So only players who were invited to the match are trusted.
  client.IsAdmitted = client.Connection->IsTrusted = is_expected;
  SendCode(client, RoomRequest::Authenticate,
           is_expected ? RoomReturnCode::OK : RoomReturnCode::REFUSED);
}

// Each player can only have one connection that hasn't joined a room. Otherwise a single player
// could use up all connections.
void RelayDesk::DismissFormer(const Client& client) {
  for (const auto& [connection, other] : clients_) {
    if (other.get() == &client || other->Room || other->PlayerId != client.PlayerId) continue;
    other->Dismiss();
  }
}

void RelayDesk::CloseRoom(std::string_view name) {
  for (const auto& [connection, client] : clients_) {
    if (client->RoomName == name) client->Dismiss();
  }
}

void RelayDesk::CheckClients(int64_t now) {
  // How long clients may stay connected without joining a room, in milliseconds.
  constexpr int64_t kMaxIdle = 30'000;
  for (const auto& [connection, client] : clients_) {
    if (client->Confirmation.valid() &&
        client->Confirmation.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
      Admit(*client, client->Confirmation.get());
    }
    if (!client->Room && now - client->Since > kMaxIdle) client->Connection->Close();
  }
  std::erase_if(rooms_, [&](const auto& room) { return room.second.IsAbandoned(now); });
}

void RelayDesk::SendRegions(const Client& client) const {
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Response);
  writer.Write(RoomRequest::GetRegions);
  writer.Write(RoomReturnCode::OK);
  writer.Write(std::string_view());
  writer.Write(static_cast<uint8_t>(regions_.size()));
  for (const auto& [code, address] : regions_) {
    writer.Write(std::string_view(code));
    writer.Write(std::string_view(address));
  }
  client.Connection->Send(message, true);
}

bool RelayDesk::SetProperties(Client& client, WireReader& reader) {
  Properties properties = reader.ReadProperties();
  if (!client.Room || !reader.IsSound() || properties.size() > kMaxProperties) return false;
  client.Room->SetProperties(client, std::move(properties));
  return true;
}

bool RelayDesk::EnterRoom(Client& client, WireReader& reader, int64_t now) {
  constexpr int kMaxEmptyMs = 3000;
  const bool may_exist = reader.Read<bool>();
  std::string name = reader.ReadText();
  RoomOptions options;
  options.MaxPlayers = reader.Read<uint8_t>();
  options.EmptyRoomMs = std::min<int>(reader.Read<uint16_t>(), kMaxEmptyMs);
  options.RoomProperties = reader.ReadProperties();
  Properties properties = reader.ReadProperties();
  if (!reader.IsSound() || !client.IsAdmitted || client.Room ||
      properties.size() > kMaxProperties || options.RoomProperties.size() > kMaxProperties) {
    return false;
  }
  if (name.empty()) name = client.RoomName;
  int16_t code = RoomReturnCode::REFUSED;
  if (!name.empty() && name == client.RoomName) {
    const auto [room, is_new] = rooms_.try_emplace(name, options);
    if (!room->second.GetSending(client).TryUse(kEntryCost, now)) return false;
    code = is_new || may_exist ? room->second.TryEnter(client, options, std::move(properties))
                               : RoomReturnCode::GAME_EXISTS;
  }
  WriteLog(client, client.Room ? "enters" : "may not enter");
  if (!client.Room) SendCode(client, RoomRequest::EnterRoom, code);
  if (client.Room) Report(client, true);
  return true;
}

}  // namespace Vantor
