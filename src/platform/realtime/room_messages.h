#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

// The protocol between room clients and the relay. A message is the number of its kind and its
// fields, in the order given here.

enum class RoomRequest : uint8_t {
  /// Fields: application, version, user, then the authentication's texts as properties.
  Authenticate,
  GetRegions,
  /// Fields: whether the room may already exist, its name (empty: any), the most players,
  /// milliseconds that it is kept while empty, its properties, the player's properties.
  EnterRoom,
  /// Field: all properties of the player.
  SetProperties,
  /// Fields: code, how many actors receive it, their numbers as bytes, then the event's table.
  RaiseEvent,
};

enum class RoomMessage : uint8_t {
  /// Fields: the request's number, return code (16 bits), text. If the request succeeded, then:
  /// for the regions, how many there are, each with name and address;
  /// for a room, its name, its properties, the player's own actor number, how many players there
  /// are, then each with actor number and properties.
  Response,
  /// Fields: code, the sender's actor number, then the event's table.
  Event,
  /// Fields: actor number, properties. Also sent when the properties have changed.
  Player,
  /// Field: actor number.
  PlayerLeft,
  /// Field: all properties of the room.
  RoomProperties,
};

/// Results of requests to the relay.
struct RoomReturnCode {
  static constexpr int16_t OK = 0;
  static constexpr int16_t REFUSED = 32767;
  static constexpr int16_t GAME_EXISTS = 32766;
  static constexpr int16_t GAME_FULL = 32765;
};

/// Events that report who joins and leaves. Players can't send them.
struct RoomEventCode {
  static constexpr uint8_t LEAVE = 254;
  static constexpr uint8_t JOIN = 255;
};

}  // namespace Pellix::inline Platform
