#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/realtime/host_lookup.h"

namespace Vantor::inline Configs {

/// The host whose services this game uses, from the setting `TarvoServer`, and what it may decide.
/// A player trusts it with a match, but not with his machine, so all that it sends is untrusted
/// input.
struct JoinedHost {
  /// Whether the host is the player's own machine, which needs no protection from itself.
  static bool IsOwn();

  /// Resolves the host's name. The host's owner could later point the name elsewhere, even into the
  /// player's own network, so `Settle` keeps the first address.
  static Pellix::HostLookup LookUp();
  /// Call this after the lookup. Keeps the address that it found; false if there is none.
  static bool Settle(const Pellix::HostLookup& lookup);

  /// How many settings a host may send. Each refused one is logged as an error, which takes time.
  static constexpr int MAX_SETTINGS = 100;
  /// How many patches of the content a host may name. All are kept in memory.
  static constexpr int MAX_PATCHES = 20;
  /// Applies a setting that the host has sent, unless the player has set it. A setting that a host
  /// may not change is logged as an error.
  static void Set(std::string_view setting, std::string_view value);

  // Addresses that the host has sent, changed to lead to the joined machine: a host may know itself
  // by an address that leads elsewhere from here, or name one in the player's own network.

  /// `url`: of http or https. Throws `ArgumentException` for anything else, as it could be a file;
  /// empty stays empty. Only https URLs keep the host's name, which https verifies.
  static std::string GetUrl(std::string_view url);
  /// "HOST:PORT" of a realtime service; empty stays empty.
  static std::string GetServer(std::string_view server);
  /// True if the player has set the relay's name server: its regions may then be on other hosts.
  static bool HasTrustedRelay();

  /// The player's password for game services. Another machine's host gets only a variant, which is
  /// worthless elsewhere, and from which the password is slow to guess.
  static std::string GetPassword(const std::string& password);

  /// The largest reply to a command, after unpacking; an account has 0.3 MB. The host's files may
  /// have `WebRequest::MAX_BYTES`.
  static constexpr int64_t MAX_REPLY_BYTES = 8 << 20;
};

}  // namespace Vantor::inline Configs
