#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Vantor {

class ServicesFolder;

/// All secrets of the backend. They follow from one random key, so none of them is stored with the
/// accounts. Times are milliseconds since 1970.
class Keys {
 public:
  static constexpr int64_t AUTH_TOKEN_LIFETIME = int64_t{12} * 3600 * 1000;

  /// Makes the key, and the file of secrets for the game, if the folder has none. Throws if there
  /// are accounts of another key.
  explicit Keys(const ServicesFolder& folder);

  /// Compares in constant time.
  static bool AreEqual(std::string_view a, std::string_view b);

  /// The shared secret for the commands of battle servers and testers.
  std::string GetSharedSecret() const { return Derive("shared", ""); }
  std::string GetPlayerSecret(std::string_view player_id) const {
    return Derive("player", player_id);
  }
  /// Authenticates the player to the realtime service.
  std::string GetBattleToken(std::string_view player_id) const {
    return Derive("battle", player_id);
  }
  /// Admits the player to a match.
  std::string GetRoomToken(std::string_view room, std::string_view player_id) const {
    return Derive("room " + std::string(room), player_id);
  }

  /// All members of an alliance have the same. In Base64, as the game wants it.
  std::string GetChatKey(std::string_view alliance_id) const;
  /// Lets a member into the alliance's channel of the chat service. `user` and `channel` are their
  /// `GetChatName`. `joined`: when the player became a member; each time has its own pass.
  std::string CreateChatPass(std::string_view user, std::string_view channel, int64_t joined) const;
  bool IsChatPass(std::string_view pass, std::string_view user, std::string_view channel) const;

  /// Older tokens stay valid until their time is over.
  std::string CreateAuthToken(std::string_view player_id, int64_t now) const;
  /// Whose it is; none if it is false or has expired.
  std::optional<std::string> ReadAuthToken(std::string_view token, int64_t now) const;
  /// When the player's device has signed it, in its own seconds; none if it is not the player's.
  std::optional<int64_t> ReadRequestToken(std::string_view token, std::string_view player_id) const;

  /// Encrypts data that is stored with the accounts and may contain secrets.
  std::string Seal(std::string_view text) const;
  /// Throws `CryptoError` if it was not sealed with this key.
  std::string Open(std::string_view sealed) const;

 private:
  std::string Derive(std::string_view purpose, std::string_view subject) const;

  Pellix::Bytes key_;
};

}  // namespace Vantor
