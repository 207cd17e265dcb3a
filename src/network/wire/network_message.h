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

/// The type of a network message. Types that are not used by the replication itself begin at
/// `UserMessage`.
PELLIX_ENUM(MsgType,
            // Sent by the server
            ObjectDestroy = 1, Rpc = 2, ObjectSpawn = 3, Owner = 4, SyncEvent = 7, UpdateVars = 8,
            SyncList = 9, ObjectHide = 13, LocalClientAuthority = 15, NotReady = 36,
            // Sent by a client
            Command = 5, Ready = 35, AddPlayer = 37,

            UserMessage = 1000);

/// The header of each message in a packet.
struct MessageHeader {
  static constexpr size_t SIZE = 4;

  uint16_t BodySize = 0;
  MsgType Type{};
};

/// A received message, valid during the call of its handler.
struct NetworkMessage {
  MsgType Type;
  const std::shared_ptr<NetworkConnection>& Conn;
  /// Reads the body of the message.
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
  /// The initial state of all the entity's network behaviours, one after the other.
  std::span<const uint8_t> Payload;

  static constexpr std::tuple WIRE_FIELDS{
      &ObjectSpawnMessage::NetId, &ObjectSpawnMessage::AssetId, &ObjectSpawnMessage::Position,
      &ObjectSpawnMessage::Rotation, &ObjectSpawnMessage::Payload};
};

/// Reports that the entity was destroyed, or that the client may no longer see it.
struct ObjectDestroyMessage {
  InstanceId NetId;

  static constexpr std::tuple WIRE_FIELDS{&ObjectDestroyMessage::NetId};
};

struct OwnerMessage {
  InstanceId NetId;
  PackedUInt32 PlayerControllerId;

  static constexpr std::tuple WIRE_FIELDS{&OwnerMessage::NetId, &OwnerMessage::PlayerControllerId};
};

/// Permits or forbids a client to send commands for an entity. The client's own hero needs no such
/// permission.
struct ClientAuthorityMessage {
  InstanceId NetId;
  bool Authority = false;

  static constexpr std::tuple WIRE_FIELDS{&ClientAuthorityMessage::NetId,
                                          &ClientAuthorityMessage::Authority};
};

}  // namespace Messages
}  // namespace Vantor
