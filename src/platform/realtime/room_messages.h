#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

// The protocol between room clients and the relay. A message consists of its kind, a `RoomRequest`
// or `RoomMessage`, and its fields in the order given here.

enum class RoomRequest : uint8_t {
  /// Fields: application id, application version, user id, `Authentication::Parameters`.
  Authenticate,
  GetRegions,
  /// Fields: whether the room may already exist, its name (if empty, the relay chooses), how many
  /// players it may have, for how many milliseconds it is kept while empty, its properties, the
  /// player's properties.
  EnterRoom,
  /// Field: all properties of the player.
  SetProperties,
  /// Fields: event code, number of receivers, their actor numbers as bytes, the event's table.
  RaiseEvent,
};

enum class RoomMessage : uint8_t {
  /// Fields: the `RoomRequest`, `RoomReturnCode`, text. If the request succeeded, then
  /// for `GetRegions`: the number of regions, and the code and address of each;
  /// for `EnterRoom`: the room's name and properties, the receiver's actor number, the number of
  /// players, and the actor number and properties of each.
  Response,
  /// Fields: event code, the sender's actor number, the event's table.
  Event,
  /// Sent when a player joins, or changes his properties. Fields: actor number, properties.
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

/// Codes of the events that report who joins and leaves. Players can't send these events.
struct RoomEventCode {
  static constexpr uint8_t LEAVE = 254;
  static constexpr uint8_t JOIN = 255;
};

}  // namespace Pellix::inline Platform
