#include "services/command_server/replies.h"

#include "backend/xrq_json_adapter.h"
#include "core/vantor.h"
#include "platform/system/clock.h"
#include "services/command_server/database.h"
#include "services/command_server/keys.h"

namespace Vantor {

using Tarvo::XRQJsonAdapter;

/// Moves replies from an older version's table to the current tables, and encrypts them.
static void TakeOverOldReplies(Database& database, const Keys& keys) {
  if (database.Run("SELECT * FROM sqlite_master WHERE name = 'last_actions'").empty()) return;
  Database::Transaction transaction(database);
  database.Run(
      "INSERT OR IGNORE INTO replies (player, token, time, reply) "
      "SELECT player, token, 0, reply FROM last_actions WHERE token NOT NULL");
  database.Run(
      "INSERT OR IGNORE INTO latest_actions (player, time, tokens) "
      "SELECT player, time, ' ' || ifnull(token, '') || ' ' FROM last_actions");
  for (const Database::Row& row : database.Run(
           "SELECT rowid, reply FROM replies WHERE substr(reply, 1, 12) = '{\"requestId\"'")) {
    database.Run("UPDATE replies SET reply = ? WHERE rowid = ?",
                 {keys.Seal(row.GetText("reply")), row.GetInt("rowid")});
  }
  database.Run("DROP TABLE last_actions");
  transaction.Commit();
}

Replies::Replies(Database& database, const Keys& keys) : database_(database), keys_(keys) {
  TakeOverOldReplies(database_, keys_);
}

std::optional<Replies::Response> Replies::Find(std::string_view sender,
                                               std::string_view token) const {
  const auto known =
      database_.Run("SELECT reply FROM replies WHERE player = ? AND token = ?", {sender, token});
  if (known.empty()) return std::nullopt;
  return XRQJsonAdapter::DeserializeFromString<Response>(keys_.Open(known[0].GetText("reply")));
}

void Replies::Keep(std::string_view sender, std::string_view token, const Response& response) {
  // Uses the system time, because testers can change the backend's time.
  const int64_t now = Clock::GetUtcNow().ToUnixMilliseconds();
  ForgetOld(now - LIFETIME);
  const std::string reply = keys_.Seal(XRQJsonAdapter::SerializeToString(response));
  database_.Run(
      "INSERT INTO replies (rowid, player, token, time, reply) "
      "SELECT ifnull(max(rowid), 0) + ?5, ?1, ?2, ?3, ?4 FROM replies",
      {sender, token, now, reply, std::ssize(reply) / 1024 + 1});
}

void Replies::ForgetOld(int64_t before) {
  // If the stored replies take up more space than this, the oldest are deleted early, except for
  // replies to a player's latest actions.
  //
  // Each reply's row id is the previous row id plus the reply's size in kilobytes. So the
  // difference between two row ids is roughly the size of the replies stored in between.
  constexpr int64_t kMaxKilobytes = 200'000;
  for (const Database::Row& row : database_.Run(
           "SELECT replies.rowid AS id, instr(tokens, ' ' || token || ' ') AS place FROM replies "
           "LEFT JOIN latest_actions USING (player) WHERE replies.rowid IN "
           "(SELECT rowid FROM (SELECT rowid, time FROM replies WHERE time > 0 ORDER BY time "
           "LIMIT 10) WHERE time < ?1 OR rowid < (SELECT max(rowid) FROM replies) - ?2)",
           {before, kMaxKilobytes})) {
    const bool is_of_last_actions = row.GetInt("place") > 0;
    if (is_of_last_actions) {
      database_.Run("UPDATE replies SET time = 0 WHERE rowid = ?", {row.GetInt("id")});
    } else {
      database_.Run("DELETE FROM replies WHERE rowid = ?", {row.GetInt("id")});
    }
  }
}

void Replies::SetLastActions(std::string_view player, std::string_view actions, int64_t time) {
  database_.Run(
      "INSERT INTO latest_actions (player, time, tokens) VALUES (?1, ?2, ?3) "
      "ON CONFLICT DO UPDATE SET time = max(time, ?2), tokens = ?3",
      {player, time, actions});
}

void Replies::ForgetLastActions(std::string_view player) {
  database_.Run("DELETE FROM replies INDEXED BY last_replies WHERE player = ? AND time = 0",
                {player});
}

}  // namespace Vantor
