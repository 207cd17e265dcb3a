#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/realtime/host_lookup.h"

namespace Vantor::inline Configs {

/// The host whose services this game uses, as the setting `TarvoServer` names it. Who joins a host
/// trusts it with a match and not with his machine, so all that it sends is data from a stranger.
/// This is what it may decide.
struct JoinedHost {
  /// Whether it is the player's own machine, which has no secrets from itself.
  static bool IsOwn();

  /// Looks for the machine. The host may let his name lead elsewhere at any time, even into the
  /// player's own network, so the name is asked for once, and `Settle` goes by what was found.
  static Pellix::HostLookup LookUp();
  /// For a lookup that is done. False if there is no such machine.
  static bool Settle(const Pellix::HostLookup& lookup);

  /// How many settings a host may send. Each that is refused is an error, which takes its time.
  static constexpr int MAX_SETTINGS = 100;
  /// How many patches of the content a host may name. All are kept in memory.
  static constexpr int MAX_PATCHES = 20;
  /// The settings that the host sends, by their names; see the list. Anything else is an error in
  /// the log, and what the player has chosen stays.
  static void Set(std::string_view setting, std::string_view value);

  // Where to ask for what the host says is there. That is always the machine that was joined: a
  // host may know itself by an address that leads elsewhere from here, or name one of the player's
  // own network.

  /// "http://HOST:PORT/PATH", or the same with https. Throws `ArgumentException` for anything else,
  /// as it could be a file; empty stays empty. Only https goes by the name, which it proves.
  static std::string GetUrl(std::string_view url);
  /// "HOST:PORT" of a realtime service; empty stays empty.
  static std::string GetServer(std::string_view server);
  /// Whether the relay's regions may lie elsewhere: the player has named the name server himself.
  static bool HasTrustedRelay();

  /// A variant of the player's password for game services that the host may know: worthless
  /// elsewhere, and the password is slow to guess from it.
  static std::string GetPassword(const std::string& password);

  /// No reply to a command has more when it is unpacked; an account has 0.3 MB. The host's files
  /// may have `WebRequest::MAX_BYTES`.
  static constexpr int64_t MAX_REPLY_BYTES = 8 << 20;
};

}  // namespace Vantor::inline Configs
