#pragma once

#include <string>

#include "platform/scenes/object.h"

namespace Pellix {

/// Tells observers about a battle's room.
struct ArenaCookie : Object {
  std::string Id;       // Of the room.
  std::string Context;  // The opposing player's id.
};

/// Tells observers how long a load has taken. The sender sets the fields that it knows.
struct TimingCookie : ArenaCookie {
  float ElapsedTime = 0;     // Seconds.
  bool IsCacheMiss = false;  // Content had to be downloaded.
  bool IsPvP = false;
};

}  // namespace Pellix
