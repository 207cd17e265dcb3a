#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// Begins the names of rooms that the backend has not ordered: their servers were started by hand.
constexpr std::string_view ROOM_BY_HAND = "by-hand-";

/// Tells the relay that a battle server is one of the backend's. It follows from the shared
/// secret, which thus never travels, and opens one room only.
std::string GetBattleServerProof(std::string_view shared_secret, std::string_view room);

}  // namespace Vantor
