#include "match/relay/relay_transport.h"

#include <array>
#include <chrono>
#include <utility>

#include "content/configs/constants.h"
#include "core/logging/debug.h"

namespace Vantor {

namespace {

constexpr uint8_t kSendMessage = 60;
constexpr uint8_t kSendBinary = 61;
constexpr uint8_t kPluginJoined = 62;
constexpr uint8_t kMessage = 28;
constexpr uint8_t kBytes = 29;

constexpr const char* kMapKey = "level";
constexpr const char* kPlayerKey = "playerName";
constexpr const char* kRoomKey = "serverroom";
constexpr const char* kPlayerCountKey = "numplayers";
constexpr const char* kIsBotMatchKey = "isBotMatch";
constexpr const char* kBotLevelKey = "botLevel";
constexpr const char* kServerKey = "server";
constexpr const char* kRoomTokenKey = "roomtoken";

}  // namespace

RelayTransport::RelayTransport(std::string master_address, std::string app_id,
                               RealtimeProtocol protocol, Match match)
    : RoomClient(std::move(master_address), std::move(app_id), Constants::RELAY_APP_VERSION,
                 protocol),
      match_(std::move(match)),
      backup_send_thread_(&RelayTransport::BackupSendWorker, this) {}

RelayTransport::~RelayTransport() {
  DestroyGame();
  backup_send_thread_.join();
}

// Keeps the connection alive while a map loads, since frames may stop for longer than the timeout.
void RelayTransport::BackupSendWorker() {
  std::unique_lock lock(backup_send_mutex_);
  int64_t interval = BACKUP_SEND_INTERVAL;
  while (!backup_send_wake_.wait_for(lock, std::chrono::milliseconds(interval),
                                     [this] { return backup_send_stop_; })) {
    // While frames run, it is enough to check now and then, which wakes the processor less.
    const bool has_been_served = has_been_served_.exchange(false);
    interval = has_been_served ? IDLE_INTERVAL : BACKUP_SEND_INTERVAL;
    if (!has_been_served) SendOutgoing();
  }
}

void RelayTransport::DestroyGame() {
  {
    const std::lock_guard lock(backup_send_mutex_);
    if (std::exchange(backup_send_stop_, true)) return;
  }
  backup_send_wake_.notify_all();
  Disconnect();
  // Later events must not call these callbacks.
  OnConnect = nullptr;
  OnDisconnect = nullptr;
}

void RelayTransport::HandleDisconnect() {
  const auto on_disconnect = std::exchange(OnDisconnect, nullptr);
  DestroyGame();
  if (on_disconnect) on_disconnect();
}

void RelayTransport::OnLog(RoomLogLevel level, const std::string& message) {
  if (level == RoomLogLevel::Error) Debug::LogError(message);
  if (level == RoomLogLevel::Warning) Debug::LogWarning(message);
  if (level == RoomLogLevel::Info) Debug::LogInfo(message);
}

void RelayTransport::OnStatus(StatusCode status) {
  switch (status) {
    case StatusCode::Connect:
      return;
    case StatusCode::Disconnect:
      Debug::LogInfo("OnStatusChanged.Disconnect");
      return;
    case StatusCode::ExceptionOnConnect:
      Debug::LogErrorFormat("Connection exception. StatusCode: {0}, Address {1}",
                            EnumTable<StatusCode>::GetName(status), GetServerAddress());
      break;
    default:
      Debug::LogErrorFormat("Connection error. StatusCode: {0}, Address: {1}",
                            EnumTable<StatusCode>::GetName(status), GetServerAddress());
  }
  HandleDisconnect();
}

void RelayTransport::OnResponse(const OperationResponse& response) {
  const bool is_ok = response.ReturnCode == RoomReturnCode::OK;
  if (response.Request == RoomRequest::Authenticate && is_ok) {
    JoinRoom();
  } else if (response.Request == RoomRequest::Authenticate) {
    Debug::LogErrorFormat("Authentication failed: {0}", response.ToText());
    HandleDisconnect();
  } else if (response.Request == RoomRequest::EnterRoom && !is_ok) {
    Debug::LogErrorFormat("Unhandled JoinGame response: {0}", response.ToText());
    OnJoinFailed();
  }
}

void RelayTransport::JoinRoom() {
  SetPlayerProperties(GenPlayerProperties());
  if (!JoinOrCreateRoom(match_.RoomName, GenRoomOptions())) {
    Debug::LogError("Join operation failed");
    HandleDisconnect();
  }
}

void RelayTransport::OnJoinFailed() {
  if (++join_game_fail_count_ >= MAX_JOIN_GAME_FAILS) {
    HandleDisconnect();
  } else {
    retry_time_stamp_ = time_since_constructor_.GetMilliseconds() + RETRY_DELAY;
  }
}

Properties RelayTransport::GenPlayerProperties() const {
  return {{kServerKey, match_.IsServer},
          {kPlayerKey, match_.PlayerName},
          {kRoomTokenKey, match_.RoomToken}};
}

RoomOptions RelayTransport::GenRoomOptions() const {
  return {.RoomProperties = {{kMapKey, match_.MapId},
                             {kRoomKey, match_.RoomName},
                             {kPlayerCountKey, match_.Players},
                             {kIsBotMatchKey, match_.IsBotMatch},
                             {kBotLevelKey, match_.BotLevel}}};
}

void RelayTransport::OnEvent(EventData& event) {
  switch (event.Code) {
    case kSendMessage:
      if (const auto* text = event.Content.Get<std::string>(kMessage);
          text && messages_.size() < MAX_MESSAGES) {
        messages_.push_back({event.Sender, *text});
      }
      break;
    case kSendBinary:
      // A peer may have sent an event without bytes.
      if (event.Content.Get<Bytes>(kBytes)) binary_events_.push_back(std::move(event));
      break;
    case kPluginJoined:
      plugin_joined_ = true;
      CheckConnected();
      break;
    case RoomEventCode::JOIN:
      CheckConnected();
      break;
    case RoomEventCode::LEAVE:
      players_left_.push_back(event.Sender);
      break;
    default:
      break;
  }
}

void RelayTransport::CheckConnected() {
  if (!plugin_joined_ || !OnConnect) return;
  const Room& room = *GetRoom();
  const auto server = std::find_if(room.Players.begin(), room.Players.end(), [](const auto& entry) {
    const bool* is_server = GetProperty<bool>(entry.second.PlayerProperties, kServerKey);
    return is_server && *is_server;
  });
  if (server == room.Players.end()) return;
  server_player_id_ = server->first;
  if (match_.IsServer && server_player_id_ != GetActorNumber()) {
    Debug::LogWarning("Joined as server but there already was one.");
    match_.IsServer = false;
    SetPlayerProperties(GenPlayerProperties());
  }
  const auto* map_id = GetProperty<std::string>(room.RoomProperties, kMapKey);
  std::exchange(OnConnect, nullptr)(map_id ? *map_id : match_.MapId);
}

std::string RelayTransport::GetProvenId(int player_id) const {
  const Room* room = GetRoom();
  const auto player = room ? room->Players.find(player_id) : decltype(room->Players.end())();
  if (!room || player == room->Players.end()) return "";
  const auto* id = GetProperty<std::string>(player->second.PlayerProperties, kPlayerKey);
  return id ? *id : "";
}

int RelayTransport::GetPeerCount() const {
  const Room* room = GetRoom();
  return room ? static_cast<int>(room->Players.size()) - 1 : 0;
}

void RelayTransport::SendTransport(int player_id, std::span<const uint8_t> bytes,
                                   bool is_reliable) {
  ContentValue& value = send_data_[kBytes];
  if (!std::holds_alternative<Bytes>(value)) value = Bytes();
  std::get<Bytes>(value).assign(bytes.begin(), bytes.end());
  const std::array<int32_t, 1> target = {player_id};
  RaiseEvent(kSendBinary, send_data_, is_reliable, target);
}

std::optional<ReceivedPacket> RelayTransport::ReceiveTransport() {
  if (!binary_events_.empty()) {
    current_ = std::move(binary_events_.front());
    binary_events_.pop_front();
    return ReceivedPacket{current_.Sender, false, *current_.Content.Get<Bytes>(kBytes)};
  }
  if (players_left_.empty()) return std::nullopt;
  const int player = players_left_.front();
  players_left_.pop_front();
  return ReceivedPacket{player, true, {}};
}

void RelayTransport::SendMessage(int player_id, std::string_view message) {
  ContentTable content;
  content[kMessage] = std::string(message);
  const std::array<int32_t, 1> target = {player_id};
  RaiseEvent(kSendMessage, content, /*is_reliable=*/true, target);
}

std::optional<ReceivedMessage> RelayTransport::ReceiveMessage() {
  if (messages_.empty()) return std::nullopt;
  ReceivedMessage message = std::move(messages_.front());
  messages_.pop_front();
  return message;
}

void RelayTransport::UpdateTransport() {
  const int64_t now = time_since_constructor_.GetMilliseconds();
  const int64_t elapsed = now - std::exchange(last_time_stamp_, now);
  if (elapsed > DISCONNECT_THRESHOLD_MILLIS && elapsed != now) {
    Debug::LogWarningFormat("UpdateTransport dangerous elapsed ms: {0}", elapsed);
  }
  if (retry_time_stamp_ != 0 && now >= retry_time_stamp_) {
    retry_time_stamp_ = 0;
    JoinRoom();
  }
  Service();
  has_been_served_ = true;
}

int64_t RelayTransport::GetTotalBytes() const { return GetBytesIn() + GetBytesOut(); }

}  // namespace Vantor
