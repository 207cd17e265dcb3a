#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Vantor {

class ServicesFolder;

/// All secrets of the backend. All of them are derived from one random key, so they aren't stored
/// with the accounts. Times are milliseconds since 1970.
class Keys {
 public:
  static constexpr int64_t AUTH_TOKEN_LIFETIME = int64_t{12} * 3600 * 1000;

  /// Reads the key from the folder, or creates it if it doesn't exist. Throws if there are accounts
  /// but the key is missing. Also creates the file from which battle servers read the shared
  /// secret.
  explicit Keys(const ServicesFolder& folder);

  /// Compares two secrets in constant time.
  static bool AreEqual(std::string_view a, std::string_view b);

  /// The shared secret for the commands of battle servers and testers.
  std::string GetSharedSecret() const { return Derive("shared", ""); }
  std::string GetPlayerSecret(std::string_view player_id) const {
    return Derive("player", player_id);
  }
  /// The token with which the player's game authenticates itself to the relay, which forwards
  /// network packets during battles.
  std::string GetBattleToken(std::string_view player_id) const {
    return Derive("battle", player_id);
  }
  /// The token that the player's game sends to the relay to join the room of a match. The relay
  /// doesn't check it, but asks the backend who was invited.
  std::string GetRoomToken(std::string_view room, std::string_view player_id) const {
    return Derive("room " + std::string(room), player_id);
  }

  /// The key with which all members of an alliance encrypt the chat, in Base64.
  std::string GetChatKey(std::string_view alliance_id) const;
  /// Creates the pass with which a member can join the alliance's chat channel. Each membership has
  /// a different pass. `user`: the hash of the player's id. `channel`: the hash of the alliance's
  /// id. `joined`: when the player became a member.
  std::string CreateChatPass(std::string_view user, std::string_view channel, int64_t joined) const;
  bool IsChatPass(std::string_view pass, std::string_view user, std::string_view channel) const;

  /// Creates a token with which the player's game can send commands. Earlier tokens of the player
  /// remain valid until they expire.
  std::string CreateAuthToken(std::string_view player_id, int64_t now) const;
  /// Returns the id of the player for whom the token was created; empty if the token is invalid or
  /// has expired.
  std::optional<std::string> ReadAuthToken(std::string_view token, int64_t now) const;
  /// The time at which the player's device has signed the token, in seconds of the device's clock.
  /// Empty if the signature isn't the player's.
  std::optional<int64_t> ReadRequestToken(std::string_view token, std::string_view player_id) const;

  /// Encrypts data that is stored with the accounts and may contain secrets.
  std::string Seal(std::string_view text) const;
  /// Decrypts the result of `Seal`. If the data was encrypted with another key, usually throws
  /// `CryptoError`, but may also return a meaningless text.
  std::string Open(std::string_view sealed) const;

 private:
  std::string Derive(std::string_view purpose, std::string_view subject) const;

  Pellix::Bytes key_;
};

}  // namespace Vantor
