#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Vantor::inline Configs {

/// All that the host may decide whose services this game uses: the one that the setting
/// `TarvoServer` names. Whoever joins him trusts him with a match and not with his machine, so
/// what he sends is data from a stranger.
struct JoinedHost {
  /// Whether it is the player's own machine, which has no secrets from itself.
  static bool IsOwn();

  /// The settings that the host sends, by their names; see the list. Anything else is an error in
  /// the log, and what the player has chosen stays.
  static void Set(std::string_view setting, std::string_view value);

  // Where to ask for what the host says is there. That is always the machine that was joined: he
  // may know himself by an address that leads elsewhere from here, or name one of the player's own
  // network.

  /// "http://HOST:PORT/PATH", or the same with https. Throws `ArgumentException` for anything else,
  /// as it could be a file; empty stays empty.
  static std::string GetUrl(std::string_view url);
  /// "HOST:PORT" of a realtime service; empty stays empty.
  static std::string GetServer(std::string_view server);
  /// Whether the relay's regions may lie elsewhere: the player has named the name server himself.
  static bool HasTrustedRelay();

  /// What the host may know of a secret that the player also uses elsewhere: it is worth nothing
  /// there.
  static std::string GetSecret(const std::string& secret);

  /// No reply to a command has more when it is unpacked; an account has 0.3 MB. What his files may
  /// have is up to `WebRequest::MAX_BYTES`.
  static constexpr int64_t MAX_REPLY_BYTES = 8 << 20;
};

}  // namespace Vantor::inline Configs
