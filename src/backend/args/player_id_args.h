#pragma once

#include <cstdint>
#include <string>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// The arguments that all commands to the backend have.
struct PlayerIdArgs {
  OptionalText PlayerId;

  JSON_RECORD(PlayerId);
};

/// The arguments of commands that change the account. The rule has run on the client before, so the
/// backend can tell whether both still have the same account.
struct PlayerIdChecksumArgs : PlayerIdArgs {
  int64_t Checksum = 0;
  /// The text behind the checksum. It is not sent, but used for the report if the backend
  /// disagrees.
  std::string PlayerData;

  JSON_RECORD(Named("cs", Checksum), Unsent(PlayerData), MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
