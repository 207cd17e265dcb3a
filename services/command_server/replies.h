#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "backend/records/batch_records.h"

namespace Vantor {

class Database;
class Keys;

/// Stored replies. A game whose reply was lost sends the command again, which must not run a second
/// time.
///
/// Replies are deleted after a while, except those to a player's last batch of actions: a device
/// may sleep for hours before it sends that again.
class Replies {
 public:
  using Response = Corvane::Tarvo::JsonCommandResponse;

  /// Milliseconds.
  static constexpr int64_t LIFETIME = 600'000;

  /// Both must outlive it.
  Replies(Database& database, const Keys& keys);

  std::optional<Response> Find(std::string_view sender, std::string_view token) const;
  void Keep(std::string_view sender, std::string_view token, const Response& response);

  /// `actions`: the tokens of the player's last batch so far, each between blanks. `time`: that of
  /// the game's latest prediction; it never decreases.
  void SetLastActions(std::string_view player, std::string_view actions, int64_t time);
  /// Called when a player begins another batch, which means that he has the replies to the last.
  void ForgetLastActions(std::string_view player);

 private:
  /// A few at a time, since others wait.
  void ForgetOld(int64_t before);

  Database& database_;
  const Keys& keys_;
};

}  // namespace Vantor
