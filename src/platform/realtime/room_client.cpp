/*
 * Runs the client side of a room protocol: optionally asks a name server for regions,
 * authenticates with a master server, then enters a room over that same connection. SendOutgoing
 * moves network events into a queue, and Service takes them out one by one and turns them into
 * state changes and callbacks, so Service must be called regularly. Requests are written to a
 * shared buffer that Send passes to the connection. The host, the connection and the queue are
 * touched only under the mutex, which is released before a callback runs.
 */
#include "platform/realtime/room_client.h"

#include <algorithm>
#include <utility>

#include "platform/realtime/host_lookup.h"
#include "platform/text/format.h"

namespace Pellix::inline Platform {

std::string OperationResponse::ToText() const {
  return Format("request {0}: {1} {2}", static_cast<int>(Request), ReturnCode, Message);
}

RoomClient::RoomClient(std::string master_address, std::string app_id, std::string app_version,
                       RealtimeProtocol protocol)
    : Protocol(protocol),
      master_address_(std::move(master_address)),
      app_id_(std::move(app_id)),
      app_version_(std::move(app_version)) {}

RoomClient::~RoomClient() = default;

void RoomClient::ConnectToNameServer() { ConnectTo(ServerKind::Name, NameServerAddress); }

void RoomClient::ConnectToRegion(std::string code) {
  wanted_region_ = std::move(code);
  ConnectToNameServer();
}

void RoomClient::Connect() { ConnectTo(ServerKind::Master, master_address_); }

// Drops everything that belongs to the previous connection, including its unread messages. The
// wanted region is kept, since ConnectToRegion sets it just before coming here. SetState comes
// last because its callback may already use the new connection.
void RoomClient::ConnectTo(ServerKind kind, const std::string& address) {
  server_kind_ = kind;
  server_address_ = address;
  room_.reset();
  since_region_request_.reset();
  was_disconnected_ = false;
  actor_number_ = 0;
  {
    const std::lock_guard lock(mutex_);
    connection_ = nullptr;
    waiting_.clear();
    host_ = RealtimeHost::Connect(Protocol, address, Options);
  }
  // Sends the first packet now, if possible, instead of in the next frame.
  SendOutgoing();
  SetState(kind == ServerKind::Name ? ClientState::ConnectingToNameServer
                                    : ClientState::ConnectingToMasterServer);
}

// Runs no callback and leaves the state and the room as they are. It only raises a flag, and the
// next Service reports the disconnect. Without a host it does nothing, so a second call is not
// reported again.
void RoomClient::Disconnect() {
  since_region_request_.reset();
  const std::lock_guard lock(mutex_);
  if (!host_) return;
  connection_ = nullptr;
  waiting_.clear();
  host_.reset();
  was_disconnected_ = true;
}

void RoomClient::SetState(ClientState state) {
  if (std::exchange(state_, state) != state) OnStateChanged(state);
}

void RoomClient::Fail(StatusCode status) {
  Disconnect();
  // Disconnect has just raised this flag. Left set, it would make Service report a second,
  // ordinary disconnect after the failure.
  was_disconnected_ = false;
  room_.reset();
  state_ = ClientState::Disconnected;
  OnStatus(status);
  OnStateChanged(state_);
}

// Without an open connection the message is dropped silently, so the true that the request methods
// return does not mean that it was sent.
void RoomClient::Send(bool is_reliable) {
  const std::lock_guard lock(mutex_);
  if (connection_) connection_->Send(outgoing_, is_reliable);
}

void RoomClient::SendOutgoing() {
  const std::lock_guard lock(mutex_);
  RealtimeEvent event;
  while (host_ && host_->Poll(event)) {
    const bool has_ended =
        event.Kind == RealtimeEventKind::Closed || event.Kind == RealtimeEventKind::Lost;
    // Follows the newest polled event, which Service may not have handled yet. After a loss, sends
    // are dropped and the round trip reads 0 before the callbacks learn of it.
    connection_ = has_ended ? nullptr : event.Connection;
    waiting_.push_back({event.Kind, {event.Message.begin(), event.Message.end()}});
  }
  if (host_) host_->Flush();
}

bool RoomClient::HasIncoming() {
  SendOutgoing();
  const std::lock_guard lock(mutex_);
  // A local disconnect and an overdue region request put nothing in the queue, yet they need a
  // call of Service too.
  return !waiting_.empty() || was_disconnected_ || AreRegionsOverdue();
}

bool RoomClient::AreRegionsOverdue() const {
  return since_region_request_ && since_region_request_->GetMilliseconds() > REGIONS_TIMEOUT_MS;
}

bool RoomClient::RequestRegions() {
  if (state_ != ClientState::ConnectedToNameServer) return false;
  WireWriter(outgoing_).Write(RoomRequest::GetRegions);
  Send();
  // Starts the timeout and also marks a request as open; a response that finds no open request is
  // ignored.
  since_region_request_.emplace();
  return true;
}

bool RoomClient::JoinOrCreateRoom(std::string_view name, const RoomOptions& options) {
  return EnterRoom(/*may_exist=*/true, name, options);
}

bool RoomClient::CreateRoom(std::string_view name, const RoomOptions& options) {
  return EnterRoom(/*may_exist=*/false, name, options);
}

// Works only in the state after authentication. Joining then blocks a second request until the
// server answers, and a refusal restores the earlier state. MaxPlayers travels in 8 bits and
// EmptyRoomMs in 16, so they must not exceed 255 and 65535.
bool RoomClient::EnterRoom(bool may_exist, std::string_view name, const RoomOptions& options) {
  if (state_ != ClientState::ConnectedToMasterServer) return false;
  WireWriter writer(outgoing_);
  writer.Write(RoomRequest::EnterRoom);
  writer.Write(may_exist);
  writer.Write(name);
  writer.Write(static_cast<uint8_t>(options.MaxPlayers));
  writer.Write(static_cast<uint16_t>(options.EmptyRoomMs));
  writer.Write(options.RoomProperties);
  writer.Write(player_properties_);
  Send();
  SetState(ClientState::Joining);
  return true;
}

void RoomClient::SetPlayerProperties(Properties properties) {
  // Kept outside a room as well, because EnterRoom sends these properties along with its request.
  player_properties_ = std::move(properties);
  if (!room_) return;
  room_->Players[actor_number_].PlayerProperties = player_properties_;
  WireWriter writer(outgoing_);
  writer.Write(RoomRequest::SetProperties);
  writer.Write(player_properties_);
  Send();
}

bool RoomClient::RaiseEvent(uint8_t code, const ContentTable& content, bool is_reliable,
                            std::span<const int32_t> target_actors) {
  if (!room_) return false;
  WireWriter writer(outgoing_);
  writer.Write(RoomRequest::RaiseEvent);
  writer.Write(code);
  // The count and each actor number take one byte, so at most 255 targets fit. An empty list is
  // sent as a count of 0.
  writer.Write(static_cast<uint8_t>(target_actors.size()));
  for (const int32_t actor : target_actors) writer.Write(static_cast<uint8_t>(actor));
  writer.Write(content);
  Send(is_reliable);
  return true;
}

int RoomClient::GetRoundTripMs() const {
  const std::lock_guard lock(mutex_);
  return connection_ ? connection_->GetRoundTripMs() : 0;
}

int64_t RoomClient::GetBytesIn() const {
  const std::lock_guard lock(mutex_);
  return host_ ? host_->GetBytesIn() : 0;
}

int64_t RoomClient::GetBytesOut() const {
  const std::lock_guard lock(mutex_);
  return host_ ? host_->GetBytesOut() : 0;
}

bool RoomClient::TakeIncoming() {
  const std::lock_guard lock(mutex_);
  if (waiting_.empty()) return false;
  // Moved out of the queue, so that a callback which reconnects, and thereby clears the queue,
  // does not destroy the message still being read.
  incoming_ = std::move(waiting_.front());
  waiting_.pop_front();
  return true;
}

void RoomClient::Service() {
  SendOutgoing();
  // Takes one message at a time, since a callback may close the connection, or open another.
  while (TakeIncoming()) {
    switch (incoming_.Kind) {
      case RealtimeEventKind::Opened:
        OnOpened();
        break;
      case RealtimeEventKind::Received:
        OnMessage(incoming_.Message);
        break;
      case RealtimeEventKind::Closed:
        Fail(StatusCode::DisconnectByServer);
        break;
      case RealtimeEventKind::Lost:
        // Loss before the connection opened means that the server was not reached; later it counts
        // as a timeout.
        Fail(state_ == ClientState::ConnectingToNameServer ||
                     state_ == ClientState::ConnectingToMasterServer
                 ? StatusCode::ExceptionOnConnect
                 : StatusCode::TimeoutDisconnect);
        break;
    }
  }
  if (AreRegionsOverdue()) {
    OnLog(RoomLogLevel::Warning, "The name server does not tell its regions");
    // Goes on as if the server had answered, with the regions known so far or the default one.
    // This also closes the request, so the timeout fires once and a late answer is ignored.
    OnRegionsKnown();
    OnResponse({.Request = RoomRequest::GetRegions});
  }
  if (std::exchange(was_disconnected_, false)) {
    room_.reset();
    OnStatus(StatusCode::Disconnect);
    SetState(ClientState::Disconnected);
  }
  // Sends what the callbacks have queued. New packets are left for the next call.
  Flush();
}

void RoomClient::Flush() {
  const std::lock_guard lock(mutex_);
  if (host_) host_->Flush();
}

void RoomClient::OnOpened() {
  OnStatus(StatusCode::Connect);
  if (server_kind_ == ServerKind::Name) {
    // Must precede RequestRegions, which refuses to run in any other state.
    SetState(ClientState::ConnectedToNameServer);
    if (wanted_region_) RequestRegions();
    return;
  }
  SetState(ClientState::Authenticating);
  Properties parameters;
  for (const auto& [name, value] : Auth.Parameters) parameters[name] = value;
  WireWriter writer(outgoing_);
  writer.Write(RoomRequest::Authenticate);
  writer.Write(std::string_view(app_id_));
  writer.Write(std::string_view(app_version_));
  writer.Write(std::string_view(Auth.UserId.empty() ? NickName : Auth.UserId));
  writer.Write(parameters);
  Send();
}

// The first byte selects the kind of message. An unknown kind or a malformed message ends the
// connection, apart from events, which return before the final check.
void RoomClient::OnMessage(ByteView message) {
  WireReader reader(message);
  switch (static_cast<RoomMessage>(reader.Read<uint8_t>())) {
    case RoomMessage::Response:
      OnResponseMessage(reader);
      break;
    case RoomMessage::Event: {
      EventData event{.Code = reader.Read<uint8_t>(), .Sender = reader.Read<uint8_t>()};
      event.Content = reader.ReadTable();
      // A malformed event is only dropped: another player must not be able to end this connection.
      if (reader.IsSound() && room_) OnEvent(event);
      return;
    }
    case RoomMessage::Player: {
      const int32_t actor = reader.Read<uint8_t>();
      Properties properties = reader.ReadProperties();
      if (!room_ || !reader.IsSound()) break;
      // Must be looked up before the assignment below, which inserts the actor. A known player
      // only gets new properties, without another join event.
      const bool is_new = !room_->Players.contains(actor);
      room_->Players[actor] = {actor, std::move(properties)};
      EventData event{.Code = RoomEventCode::JOIN, .Sender = actor};
      if (is_new) OnEvent(event);
      break;
    }
    case RoomMessage::PlayerLeft: {
      EventData event{.Code = RoomEventCode::LEAVE, .Sender = reader.Read<uint8_t>()};
      // Erasing tells whether the actor was known, so a repeated or unknown departure raises no
      // event.
      if (room_ && room_->Players.erase(event.Sender) > 0) OnEvent(event);
      break;
    }
    case RoomMessage::RoomProperties:
      if (room_) room_->RoomProperties = reader.ReadProperties();
      break;
    default:
      Fail(StatusCode::ExceptionOnReceive);
      return;
  }
  if (!reader.IsSound()) Fail(StatusCode::ExceptionOnReceive);
}

void RoomClient::OnResponseMessage(WireReader& reader) {
  OperationResponse response;
  response.Request = static_cast<RoomRequest>(reader.Read<uint8_t>());
  response.ReturnCode = reader.Read<int16_t>();
  response.Message = reader.ReadText();
  const bool is_ok = response.ReturnCode == RoomReturnCode::OK;
  switch (response.Request) {
    case RoomRequest::Authenticate:
      if (is_ok) SetState(ClientState::ConnectedToMasterServer);
      break;
    case RoomRequest::GetRegions:
      if (!since_region_request_) return;
      if (is_ok) ReadRegions(reader);
      OnRegionsKnown();
      // Reported as a success even if the server refused, since the list now holds at least the
      // default region.
      response.ReturnCode = RoomReturnCode::OK;
      break;
    case RoomRequest::EnterRoom:
      if (is_ok) ReadRoom(reader);
      if (!is_ok) SetState(ClientState::ConnectedToMasterServer);
      break;
    default:
      break;
  }
  // A malformed response is not reported here; OnMessage fails the connection right after.
  if (reader.IsSound()) OnResponse(response);
}

void RoomClient::ReadRegions(WireReader& reader) {
  regions_.clear();
  for (int count = reader.Read<uint8_t>(); count > 0 && reader.IsSound(); count--) {
    std::string code = reader.ReadText();
    std::string address = reader.ReadText();
    if (!IsNameServerTrusted) {
      // Keeps only the port the server named and takes the host from the name server's own
      // address. With the name server at alpha:10, a region at beta:20 becomes alpha:20.
      address =
          Format("{0}:{1}", SplitAddress(NameServerAddress).first, SplitAddress(address).second);
    }
    regions_.emplace_back(std::move(code), std::move(address));
  }
}

void RoomClient::OnRegionsKnown() {
  since_region_request_.reset();
  if (regions_.empty()) regions_.emplace_back(DEFAULT_REGION, NameServerAddress);
  if (!wanted_region_) return;
  // Cleared before connecting, so that a later region list does not trigger another move. An empty
  // code takes the first region: with eu and us listed, "" gives eu and "us" gives us, while
  // "asia" fails the connection.
  const std::string code = *std::exchange(wanted_region_, std::nullopt);
  const auto region = std::find_if(regions_.begin(), regions_.end(), [&](const auto& entry) {
    return code.empty() || entry.first == code;
  });
  if (region == regions_.end()) {
    OnLog(RoomLogLevel::Error, "There is no region " + code);
    Fail(StatusCode::ExceptionOnConnect);
  } else {
    ConnectTo(ServerKind::Master, region->second);
  }
}

void RoomClient::ReadRoom(WireReader& reader) {
  Room room;
  room.Name = reader.ReadText();
  room.RoomProperties = reader.ReadProperties();
  actor_number_ = reader.Read<uint8_t>();
  for (int count = reader.Read<uint8_t>(); count > 0 && reader.IsSound(); count--) {
    const int32_t actor = reader.Read<uint8_t>();
    room.Players[actor] = {actor, reader.ReadProperties()};
  }
  if (!reader.IsSound()) return;
  // The room is built aside and stored only when it was read completely. It must be in place
  // before SetState, whose callback may look at it or raise events.
  room_ = std::move(room);
  server_kind_ = ServerKind::Game;
  SetState(ClientState::Joined);
}

}  // namespace Pellix::inline Platform
