#include "services/command_server/alliance_feed.h"

#include "player_model/context/game_constants.h"
#include "player_model/rules/alliance_rules.h"
#include "player_model/rules/crate_weeks.h"
#include "player_model/rules/date_time_utils.h"
#include "services/command_server/alliances.h"
#include "services/command_server/command.h"

namespace Vantor {

using namespace TarvoShared;

AllianceFeed::Entry AllianceFeed::Entry::About(const Account& player, std::string_view type) {
  const AccountDetails& details = *player.Player->AccountDetails;
  return {.Type = type,
          .Player = player.Id,
          .Name = View(details.Name),
          .Avatar = View(details.CurrentAvatar)};
}

AllianceFeed::Entry AllianceFeed::Entry::About(const GuildMemberResult& member,
                                               std::string_view type) {
  return {.Type = type,
          .Player = View(member.PlayerId),
          .Name = View(member.Name),
          .Avatar = View(member.Avatar)};
}

/// Members don't see feed entries from before this time, except for open join requests.
static int64_t GetOldestTime(int64_t now) {
  return now - ConstantUtils::Get(GameConstants::ALLIANCE_MESSAGES_MAX_DAYS_OLD) *
                   DateTimeUtils::ONE_DAY_MS;
}

int64_t AllianceFeed::Add(Backend& backend, std::string_view alliance_id, const Entry& entry) {
  const int64_t now = backend.Clock.GetNow();
  backend.Database.Run(
      "DELETE FROM alliance_feed WHERE alliance = ?1 AND time < ?2 AND id NOT IN "
      "(SELECT id FROM alliance_requests WHERE alliance = ?1)",
      {alliance_id, GetOldestTime(now)});
  backend.Database.Run(
      "INSERT INTO alliance_feed (alliance, time, type, player, name, avatar, answered, by_name, "
      "role) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {alliance_id, now, entry.Type, entry.Player, entry.Name, entry.Avatar, entry.Answered,
       entry.ByName, entry.Role});
  const int64_t id = backend.Database.GetInt("SELECT last_insert_rowid()");
  // Members only see the latest entries, so older ones are deleted. Otherwise a player who keeps
  // joining and leaving could fill the disk.
  backend.Database.Run(
      "DELETE FROM alliance_feed WHERE alliance = ?1 AND id < (SELECT id FROM alliance_feed "
      "WHERE alliance = ?1 ORDER BY time DESC, id DESC LIMIT 1 OFFSET ?2) AND id NOT IN "
      "(SELECT id FROM alliance_requests WHERE alliance = ?1)",
      {alliance_id, 2 * ConstantUtils::Get(GameConstants::ALLIANCE_MESSAGES_LIMIT)});
  return id;
}

GuildNotificationResultList AllianceFeed::Read(Backend& backend, std::string_view alliance_id,
                                               int64_t since) {
  const int64_t now = backend.Clock.GetNow();
  // The list has a maximum length. Unanswered join requests have priority, the oldest first.
  // Otherwise many newer entries could push them out of the list.
  const auto rows = backend.Database.Run(
      "SELECT * FROM (SELECT f.id, type, f.player, name, avatar, answered, by_name, role, time "
      "FROM alliance_feed f LEFT JOIN alliance_requests r "
      "ON r.player = f.player AND r.alliance = f.alliance AND r.id = f.id "
      "WHERE f.alliance = ? AND time / 1000 > ? AND time / 1000 < ? "
      "AND (r.id NOT NULL OR type != ? AND time >= ?) "
      "ORDER BY r.id NULLS LAST, time DESC, f.id DESC LIMIT ?) ORDER BY time, id",
      {alliance_id, since, now / 1000, GuildNotificationType::JOIN_REQUEST, GetOldestTime(now),
       ConstantUtils::Get(GameConstants::ALLIANCE_MESSAGES_LIMIT)});
  GuildNotificationResultList list;
  list.Notifications.emplace();
  for (const Database::Row& row : rows) {
    auto& entry = *list.Notifications->emplace_back(std::make_shared<GuildNotificationResult>());
    entry.Id = std::to_string(row.GetInt("id"));
    entry.Type = row.GetText("type");
    entry.PlayerId = row.GetText("player");
    entry.Name = row.GetText("name");
    entry.Avatar = row.GetText("avatar");
    if (row.GetInt("answered") != 0) entry.RespondingToId = std::to_string(row.GetInt("answered"));
    entry.Data.emplace();
    if (!row.GetText("by_name").empty()) entry.Data->Set("byPlayerName", row.GetText("by_name"));
    if (entry.Type == GuildNotificationType::PROMOTION ||
        entry.Type == GuildNotificationType::DEMOTION) {
      entry.Data->Set("toRank", std::to_string(row.GetInt("role")));
    }
    entry.Date = DateTime::FromUnixMilliseconds(row.GetInt("time"));
  }
  return list;
}

void AllianceFeed::Notify(Backend& backend, std::string_view player_id, const GuildResult& alliance,
                          std::string_view type) {
  backend.Database.Run("INSERT INTO news (player, alliance, name, type) VALUES (?, ?, ?, ?)",
                       {player_id, View(alliance.Id), View(alliance.Name), type});
}

void AllianceFeed::BeginToListen(Call& call) {
  call.Backend.Database.Run("INSERT OR REPLACE INTO listeners (player, login_time) VALUES (?, ?)",
                            {call.PlayerId, call.Account->LoginTime});
}

/// Notifies the player of the alliance's weekly crate of rewards: once when the week begins, and
/// once when the crate can be collected.
static void NotifyOfCrate(Backend& backend, std::string_view player_id) {
  const auto rows = backend.Database.Run(
      "SELECT begun_week, full_week, joined, alliance FROM alliance_members WHERE player = ?",
      {player_id});
  if (rows.empty()) return;
  const CrateWeek week = GetCrateWeek(backend.Clock.GetNow());
  const bool is_new_week = rows[0].GetInt("begun_week") != week.Start;
  // The code below is slow. It is skipped if the player already knows that the crate is ready, or
  // joined too late to receive it.
  if (!is_new_week &&
      (rows[0].GetInt("full_week") == week.Start || rows[0].GetInt("joined") >= week.Start)) {
    return;
  }
  const Alliances::Record alliance = Alliances::Find(backend, rows[0].GetText("alliance"));
  if (is_new_week) {
    AllianceFeed::Notify(backend, player_id, *alliance, GuildNotificationType::CRATE_EVENT_ACTIVE);
    backend.Database.Run("UPDATE alliance_members SET begun_week = ? WHERE player = ?",
                         {week.Start, player_id});
  }
  const Alliances::Member member = AllianceRules::GetMemberFromAlliance(alliance, player_id);
  if (AllianceRules::CanMemberCollectCrate(member, *alliance)) {
    AllianceFeed::Notify(backend, player_id, *alliance, GuildNotificationType::CRATE_READY);
    backend.Database.Run("UPDATE alliance_members SET full_week = ? WHERE player = ?",
                         {week.Start, player_id});
  }
}

void AllianceFeed::AddNews(Call& call) {
  Database& database = call.Backend.Database;
  if (database.GetInt("SELECT login_time FROM listeners WHERE player = ?", {call.PlayerId}) !=
      call.Account->LoginTime) {
    return;
  }
  NotifyOfCrate(call.Backend, call.PlayerId);
  const auto news = database.Run(
      "SELECT alliance, name, type FROM news WHERE player = ? ORDER BY rowid", {call.PlayerId});
  if (news.empty()) return;
  for (const Database::Row& row : news) {
    Corvane::Tarvo::JsonObject message;
    message.Add("guildId", row.GetText("alliance"));
    message.Add("guildName", row.GetText("name"));
    message.Add("eventType", row.GetText("type"));
    call.AddMessage("guild", std::move(message));
  }
  database.Run("DELETE FROM news WHERE player = ?", {call.PlayerId});
}

}  // namespace Vantor
