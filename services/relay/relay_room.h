#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "platform/realtime/allowance.h"
#include "platform/realtime/room_client.h"

namespace Vantor {

class RelayRoom;

/// Somebody in a room, or on the way there.
struct RelayMember {
  /// The member is to go: what it still says counts no more.
  void Dismiss() {
    IsDismissed = true;
    Connection->Close();
  }

  RealtimeConnection* Connection = nullptr;
  /// The only room that is open to it.
  std::string RoomName = {};
  /// Proven; empty for a server.
  std::string PlayerId = {};
  bool IsServer = false;
  bool IsDismissed = false;
  RelayRoom* Room = nullptr;
  uint8_t Actor = 0;
  /// Visible to the other members.
  Properties MemberProperties = {};
};

/// The members of a room, and their shared properties. Members' events are forwarded unchanged;
/// only their receivers are read.
class RelayRoom {
 public:
  /// Players are notified of a leave by the last five bits of the actor's number.
  static constexpr uint8_t MAX_ACTOR = 31;
  static constexpr int MAX_MEMBERS = 7;

  /// How many may come is for the room's server to say.
  explicit RelayRoom(RoomOptions options) : options_(std::move(options)) {
    options_.MaxPlayers = MAX_MEMBERS;
  }

  /// Returns a `RoomReturnCode`. Who is there already, on another connection, makes way.
  int16_t TryEnter(RelayMember& member, const RoomOptions& options, Properties properties);
  void Leave(RelayMember& member, int64_t now);
  /// The member's allowance in bytes. It outlives his connection, so that reconnecting doesn't
  /// renew it.
  Allowance& GetSending(const RelayMember& member);
  void SetProperties(RelayMember& member, Properties properties);
  /// Forwards an event; `reader` is behind the request's number. False if a member may not send it.
  bool PassOn(const RelayMember& sender, WireReader& reader, bool is_reliable) const;
  bool IsAbandoned(int64_t now) const {
    return members_.empty() && now - empty_since_ > options_.EmptyRoomMs;
  }

 private:
  /// Reuses the number of a former member as late as possible, since packets for him may still
  /// arrive.
  uint8_t ChooseActor();
  void SendMember(const RelayMember& about, const RelayMember& to) const;
  void SendToOthers(const RelayMember& member, ByteView message) const;

  RoomOptions options_;
  std::map<uint8_t, RelayMember*> members_;
  /// By player; the server has no id.
  std::map<std::string, Allowance> sending_;
  uint8_t last_actor_ = 0;
  int64_t empty_since_ = 0;
};

}  // namespace Vantor
