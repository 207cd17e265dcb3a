#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "core/vantor.h"
#include "network/transport/network_transport.h"
#include "platform/realtime/room_client.h"

namespace Vantor {

/// Sends and receives the packets of one battle through a room of the relay. The room's server is
/// the member with the lowest number that the relay has admitted as a server.
class RelayTransport final : public INetworkTransport, private RoomClient {
 public:
  /// What is known about the match before the room is joined.
  struct Match {
    std::string RoomName = {};
    /// Secret: never logged.
    std::string RoomToken = {};
    bool IsServer = false;
    /// The room's map, unless its server names another.
    std::string MapId = {};
    /// The player's id.
    std::string PlayerName = {};
    int32_t Players = 0;
    bool IsBotMatch = false;
    int32_t BotLevel = 0;
  };

  static constexpr int MAX_JOIN_GAME_FAILS = 4;
  static constexpr int64_t RETRY_DELAY = 5000;
  static constexpr int64_t DISCONNECT_THRESHOLD_MILLIS = 500;
  static constexpr int64_t BACKUP_SEND_INTERVAL = 200;
  static constexpr int64_t IDLE_INTERVAL = 1000;
  /// Limit for unread text messages; further ones are dropped.
  static constexpr size_t MAX_MESSAGES = 100;

  RelayTransport(std::string master_address, std::string app_id, RealtimeProtocol protocol,
                 Match match);
  ~RelayTransport() override;

  // These members must be set before `Connect` or `ConnectToRegion`.
  using RoomClient::Auth;
  using RoomClient::IsNameServerTrusted;
  using RoomClient::NameServerAddress;
  using RoomClient::NickName;
  using RoomClient::Options;
  /// Called once, with the map, when the room has a server.
  std::function<void(const std::string& map_id)> OnConnect;
  /// Called once if the room can't be joined or the connection is lost.
  std::function<void()> OnDisconnect;

  using RoomClient::Connect;
  using RoomClient::ConnectToRegion;

  void SetTransportReady() override {}
  bool IsTransportReady() const override { return GetState() == ClientState::Joined; }
  bool IsServer() const override { return match_.IsServer; }
  int GetServerPlayerId() const override { return server_player_id_; }
  std::string GetProvenId(int player_id) const override;
  int GetPeerCount() const override;
  void SendTransport(int player_id, std::span<const uint8_t> bytes, bool is_reliable) override;
  std::optional<ReceivedPacket> ReceiveTransport() override;
  void SendMessage(int player_id, std::string_view message) override;
  std::optional<ReceivedMessage> ReceiveMessage() override;
  void UpdateTransport() override;
  void FlushTransport() override { Flush(); }
  void DisconnectTransport() override { DestroyGame(); }
  int64_t GetTotalBytes() const override;

  /// In milliseconds.
  int GetPing() { return GetRoundTripMs(); }

 private:
  void OnLog(RoomLogLevel level, const std::string& message) override;
  void OnResponse(const OperationResponse& response) override;
  void OnStatus(StatusCode status) override;
  void OnEvent(EventData& event) override;

  void JoinRoom();
  void OnJoinFailed();
  Properties GenPlayerProperties() const;
  RoomOptions GenRoomOptions() const;
  void CheckConnected();
  void HandleDisconnect();
  /// Repeated calls are ignored.
  void DestroyGame();
  void BackupSendWorker();

  Match match_;
  const Stopwatch time_since_constructor_;
  int64_t last_time_stamp_ = 0;
  int server_player_id_ = -1;
  bool plugin_joined_ = false;
  int join_game_fail_count_ = 0;
  /// When to try to join again, in milliseconds of `time_since_constructor_`; 0 for never.
  int64_t retry_time_stamp_ = 0;

  std::deque<EventData> binary_events_;
  std::deque<ReceivedMessage> messages_;
  std::deque<int> players_left_;
  /// The last event, which owns the bytes that `ReceiveTransport` has returned.
  EventData current_;
  ContentTable send_data_;

  std::mutex backup_send_mutex_;
  std::condition_variable backup_send_wake_;
  bool backup_send_stop_ = false;
  /// Set in each frame, so that `backup_send_thread_` only sends while there are no frames.
  std::atomic<bool> has_been_served_ = false;
  std::thread backup_send_thread_;
};

}  // namespace Vantor
