#pragma once

#include <cstdint>
#include <string>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// The base of most commands' arguments, but not of those for authentication and the director.
struct PlayerIdArgs {
  OptionalText PlayerId;

  JSON_RECORD(PlayerId);
};

/// The arguments of commands whose rule the client has already applied to its own account. The
/// checksum shows the backend whether both accounts are still the same.
struct PlayerIdChecksumArgs : PlayerIdArgs {
  int64_t Checksum = 0;
  /// The text behind the checksum. It is not sent, but used for the report if the backend
  /// disagrees.
  std::string PlayerData;

  JSON_RECORD(Named("cs", Checksum), Unsent(PlayerData), MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
