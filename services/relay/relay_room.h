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

/// A client of the relay. It can only join one room.
struct RelayMember {
  /// Disconnects the member. Its remaining messages are ignored.
  void Dismiss() {
    IsDismissed = true;
    Connection->Close();
  }

  RealtimeConnection* Connection = nullptr;
  /// The only room that this client may join.
  std::string RoomName = {};
  /// The player's id; empty for a battle server.
  std::string PlayerId = {};
  bool IsServer = false;
  bool IsDismissed = false;
  RelayRoom* Room = nullptr;
  uint8_t Actor = 0;
  /// The properties that the other members can see.
  Properties MemberProperties = {};
};

/// The members and the properties of a room. Forwards events between the members.
class RelayRoom {
 public:
  /// Each member of a room has a different actor number, from 1 to this value.
  static constexpr uint8_t MAX_ACTOR = 31;
  static constexpr int MAX_MEMBERS = 7;

  /// Allows up to `MAX_MEMBERS` members. The battle server can set a lower limit when it joins.
  explicit RelayRoom(RoomOptions options) : options_(std::move(options)) {
    options_.MaxPlayers = MAX_MEMBERS;
  }

  /// Adds a member, and returns a `RoomReturnCode`. Closes the player's older connection to this
  /// room, if there is one.
  int16_t TryEnter(RelayMember& member, const RoomOptions& options, Properties properties);
  void Leave(RelayMember& member, int64_t now);
  /// The traffic limit of a member, in bytes. Reconnecting doesn't reset it while the room exists.
  Allowance& GetSending(const RelayMember& member);
  void SetProperties(RelayMember& member, Properties properties);
  /// Forwards an event to other members. `reader` contains the sender's message, and must already
  /// have read the message's first byte, its type. Returns false if the event is malformed or the
  /// sender isn't allowed to send it.
  bool PassOn(const RelayMember& sender, WireReader& reader, bool is_reliable) const;
  bool IsAbandoned(int64_t now) const {
    return members_.empty() && now - empty_since_ > options_.EmptyRoomMs;
  }

 private:
  /// Returns an unused actor number. Reuses old numbers as late as possible, because packets for
  /// former members may still arrive.
  uint8_t ChooseActor();
  void SendMember(const RelayMember& about, const RelayMember& to) const;
  void SendToOthers(const RelayMember& member, ByteView message) const;

  RoomOptions options_;
  std::map<uint8_t, RelayMember*> members_;
  /// The traffic limit of each player, by player id. The battle server's limit is stored under an
  /// empty id.
  std::map<std::string, Allowance> sending_;
  uint8_t last_actor_ = 0;
  int64_t empty_since_ = 0;
};

}  // namespace Vantor
