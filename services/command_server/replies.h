#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "backend/records/batch_records.h"

namespace Vantor {

class Database;
class Keys;

/// What commands were answered. One whose answer was lost on the way comes again, and must not be
/// run a second time.
///
/// Answers are forgotten after a while, but for those to a player's last batch of actions: a device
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

  /// `actions`: the tokens of the player's last batch so far, each between blanks. `time`: up to
  /// when the player's game has predicted; it never goes back.
  void SetLastActions(std::string_view player, std::string_view actions, int64_t time);
  /// For when a player begins another batch: then he has got the answers to the last.
  void ForgetLastActions(std::string_view player);

 private:
  /// A few at a time, since others wait.
  void ForgetOld(int64_t before);

  Database& database_;
  const Keys& keys_;
};

}  // namespace Vantor
