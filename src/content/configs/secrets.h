#pragma once

#include <string>
#include <string_view>

namespace Vantor::inline Configs {

/// Keys of a deployment or a player, which must not be in the source code. The key NAME comes from
/// the environment variable VANTOR_NAME, or from a line "NAME=value" of a file: the one that
/// VANTOR_SECRETS names, or "secrets" in the shipped folder.
struct Secrets {
  /// Sent with every request to the backend.
  static constexpr const char* CLIENT_GAE_AUTH_HEADER = "CLIENT_GAE_AUTH_HEADER";
  /// Sent with the commands of battle servers.
  static constexpr const char* RELAY_SHARED_SECRET2 = "RELAY_SHARED_SECRET2";
  /// The player's own; see the setting `GameServicesPassword`.
  static constexpr const char* GAME_SERVICES_PASSWORD = "GAME_SERVICES_PASSWORD";

  /// Empty if there is none. Ignores the case of `name`.
  static std::string GetSecretValue(std::string_view name);
};

}  // namespace Vantor::inline Configs
