#pragma once

#include <string>

#include "core/vantor.h"
#include "platform/scenes/object.h"

namespace Vantor {

/// The payload of `BattleLocalPlayerDisconnected`.
struct ArenaCookie : Object {
  std::string Id;       // Of the battle's room.
  std::string Context;  // The opposing player's id.
};

/// How long a load has taken. The payload of `ApplicationFinishedLoading`,
/// `BattleLocalPlayerFinishedLoading` and `BattleAllPlayersFinishedLoading`, whose senders set the
/// fields that they know.
struct TimingCookie final : ArenaCookie {
  float ElapsedTime = 0;     // Seconds.
  bool IsCacheMiss = false;  // Content had to be downloaded.
  bool IsPvP = false;
};

}  // namespace Vantor
