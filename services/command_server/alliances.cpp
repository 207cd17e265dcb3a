#include "services/command_server/alliances.h"

#include <algorithm>

#include "chat/chat_packet.h"
#include "platform/system/crypto.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/alliance_rules.h"
#include "player_model/rules/crate_weeks.h"
#include "player_model/rules/date_time_utils.h"
#include "services/command_server/account.h"
#include "services/command_server/alliance_feed.h"
#include "services/command_server/backend.h"

namespace Vantor {

using namespace TarvoShared;

namespace {

DateTime ToDate(int64_t time) { return DateTime::FromUnixMilliseconds(time); }

Alliances::Member ReadMember(Backend& backend, const CrateWeek& week, const Database::Row& row) {
  auto member = std::make_shared<GuildMemberResult>();
  member->PlayerId = row.GetText("player");
  member->Role = static_cast<int32_t>(row.GetInt("role"));
  member->JoinDate = ToDate(row.GetInt("joined"));
  member->LastCrateCollection = ToDate(row.GetInt("last_crate"));
  member->Name = row.GetText("name");
  member->Avatar = row.GetText("avatar");
  member->PlayerLevel = static_cast<int32_t>(row.GetInt("level"));
  member->LastLogin = ToDate(row.GetInt("last_login"));
  const auto wins = backend.Database.Run(
      "SELECT count(*) AS wins, max(time) AS last FROM alliance_wins WHERE alliance = ? AND player "
      "= ? AND "
      "time >= ? AND time < ?",
      {row.GetText("alliance"), row.GetText("player"), week.Start, week.CollectionStart});
  member->Wins = static_cast<int32_t>(wins[0].GetInt("wins"));
  member->LastWin = ToDate(wins[0].GetInt("last"));
  return member;
}

void DeleteAlliance(Database& database, std::string_view id) {
  database.Run("DELETE FROM alliances WHERE id = ?", {id});
  database.Run("DELETE FROM alliance_wins WHERE alliance = ?", {id});
  database.Run("DELETE FROM alliance_feed WHERE alliance = ?", {id});
  database.Run("DELETE FROM alliance_requests WHERE alliance = ?", {id});
}

}  // namespace

Alliances::Record Alliances::Find(Backend& backend, std::string_view id) {
  const auto rows = backend.Database.Run(
      "SELECT number, created, name, description, icon, region, is_open, is_locked, min_level "
      "FROM alliances WHERE id = ?",
      {id});
  if (rows.empty()) return nullptr;
  const Database::Row& row = rows[0];
  auto alliance = std::make_shared<GuildResult>();
  alliance->Id = id;
  alliance->Tag = std::to_string(row.GetInt("number"));
  alliance->Created = ToDate(row.GetInt("created"));
  alliance->Name = row.GetText("name");
  alliance->Description = row.GetText("description");
  alliance->Icon = row.GetText("icon");
  alliance->Region = row.GetText("region");
  alliance->MembershipRestrictions = std::make_shared<GuildMembershipRestrictionsResult>(
      GuildMembershipRestrictionsResult{row.GetInt("is_open") != 0, row.GetInt("is_locked") != 0,
                                        static_cast<int32_t>(row.GetInt("min_level"))});

  const int64_t now = backend.Clock.GetNow();
  const CrateWeek week = GetCrateWeek(now);
  alliance->WinAccumulationStartDate = ToDate(week.Start);
  alliance->CrateCollectionStartDate = ToDate(week.CollectionStart);
  alliance->CrateCollectionEndDate = ToDate(week.End);
  alliance->AccumulatingWins = now < week.CollectionStart;
  alliance->TotalWins = static_cast<int32_t>(backend.Database.GetInt(
      "SELECT count(*) FROM alliance_wins WHERE alliance = ? AND time >= ? AND time < ?",
      {id, week.Start, week.CollectionStart}));

  alliance->Members.emplace();
  for (const Database::Row& member : backend.Database.Run(
           "SELECT player, role, joined, last_crate, name, avatar, level, last_login, alliance "
           "FROM alliance_members WHERE alliance = ? ORDER BY role DESC, joined, player",
           {id})) {
    alliance->Members->push_back(ReadMember(backend, week, member));
  }
  alliance->MemberCount = static_cast<int32_t>(alliance->Members->size());
  const DateTime active_since =
      ToDate(now).AddDays(-ConstantUtils::Get(GameConstants::ALLIANCE_ACTIVE_MEMBERS_DAYS_AGO));
  alliance->ActiveMemberCount = static_cast<int32_t>(std::ranges::count_if(
      *alliance->Members, [&](const Member& member) { return member->LastLogin >= active_since; }));
  return alliance;
}

Alliances::Record Alliances::FindOf(Backend& backend, std::string_view player_id) {
  const auto rows =
      backend.Database.Run("SELECT alliance FROM alliance_members WHERE player = ?", {player_id});
  return rows.empty() ? nullptr : Find(backend, rows[0].GetText("alliance"));
}

std::shared_ptr<GuildInfo> Alliances::GetInfo(Backend& backend, std::string_view player_id) {
  auto info = std::make_shared<GuildInfo>();
  info->PlayerHasOutstandingJoinRequest =
      backend.Database.GetInt("SELECT count(*) FROM alliance_requests WHERE player = ?",
                              {player_id}) > 0;
  const auto rows = backend.Database.Run(
      "SELECT a.id, a.name, a.number, a.icon, m.joined FROM alliance_members m JOIN alliances a "
      "ON a.id = m.alliance WHERE m.player = ?",
      {player_id});
  if (rows.empty()) return info->PlayerHasOutstandingJoinRequest ? info : nullptr;
  info->GuildId = rows[0].GetText("id");
  info->GuildName = rows[0].GetText("name");
  info->Tag = std::to_string(rows[0].GetInt("number"));
  info->Icon = rows[0].GetText("icon");
  info->JoinDate = ToDate(rows[0].GetInt("joined"));
  return info;
}

std::string Alliances::Found(Backend& backend, const GuildResult& alliance,
                             const Account& founder) {
  std::string id = Crypto::ToHex(Crypto::RandomBytes(12));
  const GuildMembershipRestrictionsResult& restrictions = *alliance.MembershipRestrictions;
  backend.Database.Run(
      "INSERT INTO alliances (id, created, name, lower_name, description, icon, region, is_open, "
      "is_locked, min_level) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {id, backend.Clock.GetNow(), View(alliance.Name), Text::ToLower(View(alliance.Name)),
       View(alliance.Description), View(alliance.Icon), View(alliance.Region),
       int64_t{restrictions.OpenEnrollment}, int64_t{restrictions.LockedEnrollment},
       restrictions.MinLevelAtEnrollment});
  AllianceFeed::Add(backend, id,
                    AllianceFeed::Entry::About(founder, GuildNotificationType::CREATED));
  Join(backend, *Find(backend, id), founder, GuildRole::Leader);
  return id;
}

void Alliances::Join(Backend& backend, const GuildResult& alliance, const Account& player,
                     GuildRole role) {
  Database& database = backend.Database;
  if (alliance.MemberCount >= ConstantUtils::Get(GameConstants::ALLIANCE_MAX_SIZE)) {
    throw ModelException(GameStatus::GuildIsFull, "The alliance has no place left");
  }
  const AccountDetails& details = *player.Player->AccountDetails;
  const int64_t now = backend.Clock.GetNow();
  // Joining and leaving add rows to the databases of accounts and chat, so joins are limited.
  constexpr int32_t kMaxInHour = 30;
  if (!backend.Joins.TryCount(player.Id, kMaxInHour, now)) {
    throw ModelException(GameStatus::GuildIsFull, "The player has joined too many of late");
  }
  database.Run("DELETE FROM alliance_requests WHERE player = ?", {player.Id});
  database.Run(
      "INSERT INTO alliance_members (player, alliance, role, joined, begun_week, name, avatar, "
      "level, last_login) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
      {player.Id, View(alliance.Id), static_cast<int64_t>(role), now, GetCrateWeek(now).Start,
       View(details.Name), View(details.CurrentAvatar), player.Player->GetAccountLevel(),
       player.LoginTime});
  if (role == GuildRole::Leader) return;
  AllianceFeed::Add(backend, View(alliance.Id),
                    AllianceFeed::Entry::About(player, GuildNotificationType::JOIN));
}

void Alliances::SetRole(Backend& backend, const GuildResult& alliance, const Member& member,
                        int32_t role) {
  backend.Database.Run("UPDATE alliance_members SET role = ? WHERE player = ?",
                       {role, View(member->PlayerId)});
  auto entry =
      AllianceFeed::Entry::About(*member, role > member->Role ? GuildNotificationType::PROMOTION
                                                              : GuildNotificationType::DEMOTION);
  entry.Role = role;
  AllianceFeed::Add(backend, View(alliance.Id), entry);
}

void Alliances::Leave(Backend& backend, const GuildResult& alliance, const Member& member,
                      bool is_ejected) {
  backend.Database.Run("DELETE FROM alliance_members WHERE player = ?", {View(member->PlayerId)});
  backend.Database.Run("INSERT INTO ended_chat_passes (pass) VALUES (?)",
                       {GetChatPass(backend, alliance, member)});
  // Also deletes the chat messages of members who leave within a day. Otherwise somebody could join
  // an open alliance, replace all messages, and leave again.
  const int64_t stay = backend.Clock.GetNow() - member->JoinDate.ToUnixMilliseconds();
  if (is_ejected || stay < DateTimeUtils::ONE_DAY_MS) {
    backend.Database.Run("INSERT INTO unwanted_talkers (channel, talker) VALUES (?, ?)",
                         {GetChatName(View(alliance.Id)), GetChatName(View(member->PlayerId))});
  }
  backend.HasNewsForChat = true;
  // Finds the highest-ranking of the other members. The list is sorted by rank, highest first.
  const auto next =
      std::ranges::find_if(*alliance.Members, [&](const Member& other) { return other != member; });
  if (next == alliance.Members->end()) return DeleteAlliance(backend.Database, View(alliance.Id));
  if (member->Role == static_cast<int32_t>(GuildRole::Leader)) {
    SetRole(backend, alliance, *next, member->Role);
  }
}

void Alliances::RemoveFormerMembersFromChat(Backend& backend) try {
  if (!backend.HasNewsForChat) return;
  Database& database = backend.Database;
  for (const Database::Row& row : database.Run("SELECT rowid, pass FROM ended_chat_passes")) {
    backend.EndChatPass(row.GetText("pass"));
    database.Run("DELETE FROM ended_chat_passes WHERE rowid = ?", {row.GetInt("rowid")});
  }
  for (const Database::Row& row :
       database.Run("SELECT rowid, channel, talker FROM unwanted_talkers")) {
    backend.DeleteTalk(row.GetText("channel"), row.GetText("talker"));
    database.Run("DELETE FROM unwanted_talkers WHERE rowid = ?", {row.GetInt("rowid")});
  }
  backend.HasNewsForChat = false;
} catch (const std::exception& e) {
  backend.ReportError(e.what(), "ending the pass of a member");
}

std::vector<std::string> Alliances::ListChatChannels(Backend& backend) {
  std::vector<std::string> channels;
  for (const Database::Row& row : backend.Database.Run("SELECT id FROM alliances")) {
    channels.push_back(GetChatName(row.GetText("id")));
  }
  return channels;
}

std::string Alliances::GetChatPass(const Backend& backend, const GuildResult& alliance,
                                   const Member& member) {
  return backend.Keys.CreateChatPass(GetChatName(*member->PlayerId), GetChatName(View(alliance.Id)),
                                     member->JoinDate.ToUnixMilliseconds());
}

void Alliances::UpdateMember(Backend& backend, const Account& account) {
  const AccountDetails& details = *account.Player->AccountDetails;
  backend.Database.Run(
      "UPDATE alliance_members SET name = ?2, avatar = ?3, level = ?4, last_login = ?5 "
      "WHERE player = ?1",
      {account.Id, View(details.Name), View(details.CurrentAvatar),
       account.Player->GetAccountLevel(), account.LoginTime});
}

void Alliances::CountWin(Backend& backend, std::string_view player_id) {
  const int64_t now = backend.Clock.GetNow();
  backend.Database.Run(
      "INSERT INTO alliance_wins (alliance, player, time) "
      "SELECT alliance, player, ? FROM alliance_members WHERE player = ?",
      {now, player_id});
  // Deletes the wins of earlier weeks, because they no longer count toward the alliance's weekly
  // crate of rewards.
  backend.Database.Run(
      "DELETE FROM alliance_wins WHERE time < ? AND alliance = "
      "(SELECT alliance FROM alliance_members WHERE player = ?)",
      {GetCrateWeek(now).Start, player_id});
}

}  // namespace Vantor
