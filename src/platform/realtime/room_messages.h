#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

// The protocol between room clients and the relay. A message is the number of its kind and its
// fields, in the order given here.

enum class RoomRequest : uint8_t {
  /// Application, version, user, then the authentication's texts as properties.
  Authenticate,
  GetRegions,
  /// Whether the room may exist, its name (empty: any), the most players, milliseconds that it is
  /// kept while empty, its properties, the player's properties.
  EnterRoom,
  /// All properties of the player.
  SetProperties,
  /// Code, how many actors it is for, their numbers as bytes, then the event's table.
  RaiseEvent,
};

enum class RoomMessage : uint8_t {
  /// The request's number, return code (16 bits), text. If the request has succeeded, then:
  /// for the regions, how many there are, each with name and address;
  /// for a room, its name, its properties, the player's own actor number, how many players there
  /// are, then each with actor number and properties.
  Response,
  /// Code, the sender's actor number, then the event's table.
  Event,
  /// Actor number, properties. Also sent when they have changed.
  Player,
  /// Actor number.
  PlayerLeft,
  /// All properties of the room.
  RoomProperties,
};

/// The relay's results of requests.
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
