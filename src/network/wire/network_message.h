#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <tuple>

#include "entities/instance_id.h"
#include "network/wire/network_hash.h"
#include "network/wire/wire_fields.h"
#include "platform/text/enum_table.h"

namespace Vantor {

class NetworkConnection;
class NetworkReader;

/// The type of a message on the wire. Those of the game itself begin at `UserMessage`.
PELLIX_ENUM(MsgType,
            // From the server
            ObjectDestroy = 1, Rpc = 2, ObjectSpawn = 3, Owner = 4, SyncEvent = 7, UpdateVars = 8,
            SyncList = 9, ObjectHide = 13, LocalClientAuthority = 15, NotReady = 36,
            // From a client
            Command = 5, Ready = 35, AddPlayer = 37,

            UserMessage = 1000);

/// Goes before each message of a packet.
struct MessageHeader {
  static constexpr size_t SIZE = 4;

  uint16_t BodySize = 0;
  MsgType Type{};
};

/// A message that has arrived, for the call of its handler.
struct NetworkMessage {
  MsgType Type;
  const std::shared_ptr<NetworkConnection>& Conn;
  /// Stands at the body, and ends with it.
  NetworkReader& Reader;
};

namespace Messages {

/// For messages without data.
struct EmptyMessage {
  static constexpr std::tuple<> WIRE_FIELDS{};
};

struct AddPlayerMessage {
  int16_t PlayerControllerId = 0;
  std::span<const uint8_t> MsgData;

  static constexpr std::tuple WIRE_FIELDS{&AddPlayerMessage::PlayerControllerId,
                                          &AddPlayerMessage::MsgData};
};

struct ObjectSpawnMessage {
  InstanceId NetId;
  NetworkHash AssetId;
  Vector3 Position;
  Quaternion Rotation;
  /// The state of all behaviours, one after the other.
  std::span<const uint8_t> Payload;

  static constexpr std::tuple WIRE_FIELDS{
      &ObjectSpawnMessage::NetId, &ObjectSpawnMessage::AssetId, &ObjectSpawnMessage::Position,
      &ObjectSpawnMessage::Rotation, &ObjectSpawnMessage::Payload};
};

/// The entity is no more, or is hidden from the client.
struct ObjectDestroyMessage {
  InstanceId NetId;

  static constexpr std::tuple WIRE_FIELDS{&ObjectDestroyMessage::NetId};
};

struct OwnerMessage {
  InstanceId NetId;
  PackedUInt32 PlayerControllerId;

  static constexpr std::tuple WIRE_FIELDS{&OwnerMessage::NetId, &OwnerMessage::PlayerControllerId};
};

/// Whether the client may command an entity that is not his player's.
struct ClientAuthorityMessage {
  InstanceId NetId;
  bool Authority = false;

  static constexpr std::tuple WIRE_FIELDS{&ClientAuthorityMessage::NetId,
                                          &ClientAuthorityMessage::Authority};
};

}  // namespace Messages
}  // namespace Vantor
