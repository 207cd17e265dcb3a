#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/realtime/content_table.h"
#include "platform/realtime/realtime_host.h"
#include "platform/realtime/room_messages.h"
#include "platform/system/clock.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

/// The role of the server that the client is connected to. One process may have all three.
enum class ServerKind { Name, Master, Game };

PELLIX_ENUM(ClientState, Disconnected, ConnectingToNameServer, ConnectedToNameServer,
            ConnectingToMasterServer, Authenticating, ConnectedToMasterServer, Joining, Joined);

PELLIX_ENUM(StatusCode, Connect,
            // The client has called `Disconnect`.
            Disconnect,
            // The connection has failed: it was never established, it was lost, a message was
            // malformed, or the server closed it.
            ExceptionOnConnect, TimeoutDisconnect, ExceptionOnReceive, DisconnectByServer);

PELLIX_ENUM(RoomLogLevel, Error, Warning, Info);

struct OperationResponse {
  std::string ToText() const;

  RoomRequest Request = {};
  int16_t ReturnCode = RoomReturnCode::OK;
  std::string Message = {};
};

struct EventData {
  uint8_t Code = 0;
  /// An actor number; 0 is the room itself.
  int32_t Sender = 0;
  ContentTable Content = {};
};

struct RoomOptions {
  int MaxPlayers = 7;
  /// How long the room is kept without players.
  int EmptyRoomMs = 3000;
  Properties RoomProperties = {};
};

struct RoomPlayer {
  int32_t ActorNumber = 0;
  Properties PlayerProperties = {};
};

struct Room {
  std::string Name = {};
  Properties RoomProperties = {};
  /// By actor number, including the local player.
  std::map<int32_t, RoomPlayer> Players = {};
};

/// Credentials for the relay. Never log the parameters, which include secrets.
struct Authentication {
  std::string UserId = {};
  std::map<std::string, std::string> Parameters = {};
};

/// A client of the relay: lists its regions, and joins a room. Callbacks run in `Service`, and
/// `OnStateChanged` also in other calls. In `OnResponse` and `OnEvent`, `GetRoom` is up to date.
class RoomClient {
 public:
  /// Each region's code and "host:port".
  using Regions = std::vector<std::pair<std::string, std::string>>;

  /// How long the name server may take to list its regions. After that, an earlier list is used or,
  /// without one, a single region: `DEFAULT_REGION`, at the name server's address.
  static constexpr int REGIONS_TIMEOUT_MS = 5000;
  static constexpr const char* DEFAULT_REGION = "us";

  RoomClient(std::string master_address, std::string app_id, std::string app_version,
             RealtimeProtocol protocol);
  RoomClient(const RoomClient&) = delete;
  RoomClient& operator=(const RoomClient&) = delete;
  virtual ~RoomClient();

  // To be set before connecting.

  std::string NameServerAddress = {};
  /// Whether regions may be on other machines than the name server. If not, only the port of each
  /// region's address is used.
  bool IsNameServerTrusted = false;
  std::string NickName = {};
  Authentication Auth = {};
  RealtimeOptions Options = {};
  RealtimeProtocol Protocol;

  // The `Connect` functions don't wait for the connection. Failures are reported by `OnStatus` and
  // by the state `Disconnected`.

  void ConnectToNameServer();
  /// Asks the name server for the region, then connects to the region's master server. An empty
  /// code selects the first region.
  void ConnectToRegion(std::string code);
  void Connect();
  /// Also cancels an attempt to connect. Does nothing if the client is already disconnected.
  void Disconnect();

  // Requests return false, and send nothing, if `GetState` doesn't allow them.

  bool RequestRegions();
  bool JoinOrCreateRoom(std::string_view name, const RoomOptions& options);
  /// An empty name lets the relay choose one.
  bool CreateRoom(std::string_view name, const RoomOptions& options);
  /// `code` must be 60 or 61, or the relay disconnects the client. `content` is only read within
  /// the call.
  bool RaiseEvent(uint8_t code, const ContentTable& content, bool is_reliable,
                  std::span<const int32_t> target_actors);

  /// Sends, receives and makes the callbacks.
  void Service();
  /// Sends everything that is queued, at once.
  void Flush();
  /// Keeps the connection alive while nobody calls `Service`: sends, and queues received messages
  /// for the next `Service`. May be called from any thread.
  void SendOutgoing();
  /// Whether `Service` has anything to handle now. Also does what `SendOutgoing` does.
  bool HasIncoming();

  /// Empty until the regions are known.
  const Regions& GetRegions() const { return regions_; }
  ServerKind GetServerKind() const { return server_kind_; }
  ClientState GetState() const { return state_; }
  int GetRoundTripMs() const;
  int64_t GetBytesIn() const;
  int64_t GetBytesOut() const;
  const std::string& GetServerAddress() const { return server_address_; }
  /// Null outside of rooms.
  const Room* GetRoom() const { return room_ ? &*room_ : nullptr; }
  /// 0 until a room is joined; kept until the client connects again.
  int32_t GetActorNumber() const { return actor_number_; }
  /// The properties are sent at once in a room, else with the next request to join one.
  void SetPlayerProperties(Properties properties);

 protected:
  virtual void OnLog(RoomLogLevel, const std::string&) {}
  virtual void OnResponse(const OperationResponse&) {}
  virtual void OnStatus(StatusCode) {}
  virtual void OnEvent(EventData&) {}
  virtual void OnStateChanged(ClientState) {}

 private:
  void ConnectTo(ServerKind kind, const std::string& address);
  void SetState(ClientState state);
  void Fail(StatusCode status);
  bool EnterRoom(bool may_exist, std::string_view name, const RoomOptions& options);
  /// Sends `outgoing_`.
  void Send(bool is_reliable = true);
  bool TakeIncoming();
  void OnOpened();
  void OnMessage(ByteView message);
  void OnResponseMessage(WireReader& reader);
  void ReadRegions(WireReader& reader);
  void ReadRoom(WireReader& reader);
  void OnRegionsKnown();
  bool AreRegionsOverdue() const;

  const std::string master_address_;
  const std::string app_id_;
  const std::string app_version_;

  struct Incoming {
    RealtimeEventKind Kind = {};
    Bytes Message = {};
  };

  /// Guards the next three members, which `SendOutgoing` may use on another thread.
  mutable std::mutex mutex_;
  std::unique_ptr<RealtimeHost> host_;
  RealtimeConnection* connection_ = nullptr;
  std::deque<Incoming> waiting_;

  ServerKind server_kind_ = ServerKind::Name;
  ClientState state_ = ClientState::Disconnected;
  std::string server_address_;
  /// The region whose address `ConnectToRegion` awaits.
  std::optional<std::string> wanted_region_;
  std::optional<Stopwatch> since_region_request_;
  Regions regions_;
  std::optional<Room> room_;
  int32_t actor_number_ = 0;
  Properties player_properties_;
  bool was_disconnected_ = false;
  Bytes outgoing_;
  /// The message that is being handled.
  Incoming incoming_;
};

}  // namespace Pellix::inline Platform
