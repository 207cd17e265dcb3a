#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "backend/records/batch_records.h"

namespace Vantor {

class Database;
class Keys;

/// Stores the replies to commands. If a reply is lost, the game sends the command again, and gets
/// the stored reply.
///
/// Replies are deleted after `LIFETIME`, or earlier if they need too much space. There is an
/// exception for actions: commands that the game applies to its own copy of the account before it
/// sends them. The replies to a player's latest actions are kept until the player's next actions,
/// because a device may be suspended for a long time before it sends a command again.
class Replies {
 public:
  using Response = Corvane::Tarvo::JsonCommandResponse;

  /// How long most replies are stored, in milliseconds.
  static constexpr int64_t LIFETIME = 600'000;

  /// `database` and `keys` must outlive this object.
  Replies(Database& database, const Keys& keys);

  std::optional<Response> Find(std::string_view sender, std::string_view token) const;
  void Keep(std::string_view sender, std::string_view token, const Response& response);

  /// Records the player's latest actions, whose replies must be kept. `actions`: the tokens that
  /// identify these commands, each surrounded by spaces. `time`: the time of the latest action, in
  /// milliseconds since 1970; ignored if it is earlier than the recorded time.
  void SetLastActions(std::string_view player, std::string_view actions, int64_t time);
  /// Deletes expired replies to the player's previous batch of actions. Call this when a new batch
  /// begins. The game has then received all earlier replies.
  void ForgetLastActions(std::string_view player);

 private:
  /// Deletes replies from before this time (milliseconds since 1970), and the oldest ones if they
  /// need too much space. Keeps replies to players' latest actions. Only handles a few per call, so
  /// that other commands aren't delayed.
  void ForgetOld(int64_t before);

  Database& database_;
  const Keys& keys_;
};

}  // namespace Vantor
