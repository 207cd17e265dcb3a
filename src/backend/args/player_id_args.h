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

/// The base of arguments for changes to the account. The checksum shows the backend whether the
/// client's copy of the account still equals its own.
struct PlayerIdChecksumArgs : PlayerIdArgs {
  int64_t Checksum = 0;
  /// The account as the text that `Checksum` was computed from. Not sent, but used to log the
  /// differences if the backend's account has another checksum.
  std::string PlayerData;

  JSON_RECORD(Named("cs", Checksum), Unsent(PlayerData), MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
