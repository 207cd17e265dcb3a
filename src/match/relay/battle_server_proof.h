#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// Begins the names of rooms whose servers were started by hand, without a room's name.
constexpr std::string_view ROOM_BY_HAND = "by-hand-";

/// Proves to the relay that a battle server belongs to the backend. Derived from the shared secret,
/// which isn't sent to the relay, and valid for one room only.
std::string GetBattleServerProof(std::string_view shared_secret, std::string_view room);

}  // namespace Vantor
