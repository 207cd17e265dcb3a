#include <algorithm>
#include <utility>

#include "backend/args/guild_args.h"
#include "content/schema/live_sheets.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/alliance_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/loot_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "services/command_server/address_shares.h"
#include "services/command_server/alliance_feed.h"
#include "services/command_server/alliances.h"
#include "services/command_server/command.h"

namespace Vantor {

namespace {

using namespace TarvoShared;
using namespace AllianceRules;
using enum GameStatus;
using AllianceFeed::Entry;
using Alliances::Member;
using Alliances::Record;

// An unmodified game must only get the error statuses that it expects from each command. Any other
// status makes the game show a fatal error.

/// An alliance, and the member who performs an action in it. This member is usually the sender of
/// the command. In built-in alliances, the leader automatically accepts requests to join.
struct Own {
  Own(Record alliance, Member self) : Alliance(std::move(alliance)), Self(std::move(self)) {}
  explicit Own(Call& call) : Alliance(Alliances::FindOf(call.Backend, call.PlayerId)) {
    Require(Alliance != nullptr, NotInGuild, "The player is in no alliance");
    Self = GetMemberFromAlliance(Alliance, call.PlayerId);
  }
  /// Returns a member of the alliance. Fails with `NotInGuild` if the member has left. This status
  /// makes the game reload the alliance.
  Member GetMate(const OptionalText& id) const {
    Member mate = GetMemberFromAlliance(Alliance, View(id));
    Require(mate != nullptr, NotInGuild, "There is no such member");
    return mate;
  }

  /// Returns a member of the alliance. Fails if the member's rank is no longer `args.Role`, so that
  /// a repeated promotion can't accidentally make the member the leader. A negative role allows any
  /// rank.
  Member GetMate(const GuildRoleArgs& args) const {
    Member mate = GetMate(args.MemberId);
    Require(args.Role < 0 || args.Role == mate->Role, NotInGuild, "The member has another rank");
    return mate;
  }

  Record Alliance;
  Member Self;
};

void RequireRank(bool is_allowed) {
  Require(is_allowed, NotEnoughGuildRank, "The player's rank is too low");
}

Record RequireAlliance(Call& call, const OptionalText& id) {
  Record alliance = Alliances::Find(call.Backend, View(id));
  Require(alliance != nullptr, GuildNotFound, "There is no such alliance");
  return alliance;
}

void RequireNoAlliance(Call& call) {
  Require(!Alliances::FindOf(call.Backend, call.PlayerId), AlreadyInAGuild,
          "The player has an alliance already");
}

void RequireLevel(Call& call, const GuildResult& alliance) {
  Require(
      call.GetPlayer().GetAccountLevel() >= alliance.MembershipRestrictions->MinLevelAtEnrollment,
      GuildScoreRequirementNotMet, "The player's level is too low");
}

// Commands for founding and editing alliances

/// Checks the name, description and other data that the player has entered for an alliance, and
/// copies them to `alliance`.
void Write(Call& call, const GuildInfoArgs& args, GuildResult& alliance) {
  constexpr int32_t kMaxLevel = 100;
  Backend& backend = call.Backend;
  const int64_t same_names =
      backend.Database.GetInt("SELECT count(*) FROM alliances WHERE lower_name = ? AND id != ?",
                              {Text::ToLower(View(args.Name)), View(alliance.Id)});
  Require(
      IsAllianceNameValid(View(args.Name)) && !backend.IsRude(View(args.Name)) && same_names == 0,
      GuildInvalidName, "The name is not allowed, or taken");
  Require(
      IsAllianceDescriptionValid(View(args.Description)) && !backend.IsRude(View(args.Description)),
      GuildInvalidDescription, "The description is not allowed");
  const auto icons = ConstantUtils::GetList(GameConstants::ALLIANCE_ICON_LIST);
  Require(std::ranges::count(icons, View(args.Icon)) > 0 && args.MinLevelAtEnrollment >= 0 &&
              args.MinLevelAtEnrollment <= kMaxLevel,
          InvalidArgument, "There is no such icon or level");
  alliance.Name = args.Name;
  alliance.Description = args.Description;
  alliance.Icon = args.Icon;
  alliance.MembershipRestrictions =
      std::make_shared<GuildMembershipRestrictionsResult>(GuildMembershipRestrictionsResult{
          args.OpenEnrollment, args.LockedEnrollment, args.MinLevelAtEnrollment});
}

GuildResult Create(Call& call, const GuildInfoArgs& args) {
  using namespace GameConstants;
  constexpr size_t kMaxRegionLength = 16;
  PlayerModel& player = call.GetPlayer();
  const int32_t cost = ConstantUtils::GetPrice(ALLIANCE_CREATION_COST);
  RequireNoAlliance(call);
  GuildResult alliance;
  Write(call, args, alliance);
  alliance.Region = View(args.Region).substr(0, kMaxRegionLength);
  Require(player.GetAccountLevel() >= ConstantUtils::Get(ALLIANCE_CREATE_MINIMUM_LEVEL),
          NotEnoughLevel, "The player's level is too low");
  Require(HasEnoughSoftCurrency(player, cost), NotEnoughResources, "The player cannot pay");
  DeductResource(player, ConstantUtils::Get(SOFT_CURRENCY), cost);
  return *Alliances::Find(call.Backend, Alliances::Found(call.Backend, alliance, *call.Account));
}

void Edit(Call& call, const GuildInfoArgs& args) {
  const Own own(call);
  RequireRank(CanMemberEditInfo(own.Self));
  Write(call, args, *own.Alliance);
  const GuildMembershipRestrictionsResult& restrictions = *own.Alliance->MembershipRestrictions;
  call.Backend.Database.Run(
      "UPDATE alliances SET name = ?2, lower_name = ?3, description = ?4, icon = ?5, is_open = ?6, "
      "is_locked = ?7, min_level = ?8 WHERE id = ?1",
      {View(own.Alliance->Id), View(args.Name), Text::ToLower(View(args.Name)),
       View(args.Description), View(args.Icon), int64_t{restrictions.OpenEnrollment},
       int64_t{restrictions.LockedEnrollment}, restrictions.MinLevelAtEnrollment});
}

// Commands that return data of alliances

GuildResult Get(Call& call, const PlayerIdArgs&) { return *Own(call).Alliance; }

/// If the alliance no longer exists, this command and `GetByTag` return null, because games can't
/// handle an error here.
Record GetPublic(Call& call, const GuildIdArgs& args) {
  return Alliances::Find(call.Backend, View(args.GuildId));
}

Record GetByTag(Call& call, const GuildTagArgs& args) {
  const auto rows = call.Backend.Database.Run(
      "SELECT id FROM alliances WHERE cast(number AS TEXT) = ?", {View(args.Tag)});
  return rows.empty() ? nullptr : Alliances::Find(call.Backend, rows[0].GetText("id"));
}

/// Members count as active if they have logged in after this time.
int64_t GetActiveSince(const Call& call) {
  return call.Now - ConstantUtils::Get(GameConstants::ALLIANCE_ACTIVE_MEMBERS_DAYS_AGO) *
                        DateTimeUtils::ONE_DAY_MS;
}

GuildSearchResult List(const std::vector<Database::Row>& rows) {
  GuildSearchResult result;
  result.GuildIndexResults.emplace();
  for (const Database::Row& row : rows) {
    auto& entry = *result.GuildIndexResults->emplace_back(std::make_shared<GuildIndexResult>());
    entry.GuildId = row.GetText("id");
    entry.Tag = std::to_string(row.GetInt("number"));
    entry.Name = row.GetText("name");
    entry.NameLowerCase = row.GetText("lower_name");
    entry.Icon = row.GetText("icon");
    entry.Region = row.GetText("region");
    entry.OpenEnrollment = row.GetInt("is_open") != 0;
    entry.LockedEnrollment = row.GetInt("is_locked") != 0;
    entry.MinLevel = row.GetInt("min_level");
    entry.Created = DateTime::FromUnixMilliseconds(row.GetInt("created"));
    entry.Members = row.GetInt("members");
    entry.ActiveMemberCount = row.GetInt("active");
  }
  return result;
}

/// Lists alliances that the player can join immediately or by request. Alliances with the most
/// active members come first.
GuildSearchResult ListOpen(Call& call, const PlayerIdArgs&) {
  using namespace GameConstants;
  Alliances::FoundOpen(call.Backend);
  return List(call.Backend.Database.Run(
      "SELECT id, number, a.name, lower_name, icon, region, is_open, is_locked, min_level, created,"
      " count(*) AS members, sum(last_login >= ?) AS active FROM alliances a "
      "JOIN alliance_members m ON m.alliance = a.id "
      "WHERE is_locked = 0 AND min_level <= ? GROUP BY a.id HAVING members < ? "
      "ORDER BY active DESC, members DESC, number LIMIT 50",
      {GetActiveSince(call), call.GetPlayer().GetAccountLevel(),
       ConstantUtils::Get(ALLIANCE_MAX_SIZE)}));
}

GuildSearchResult Search(Call& call, const GuildSearchArgs& args) {
  const std::string_view term = Text::Trim(View(args.SearchTerm));
  if (term.empty()) return List({});
  return List(call.Backend.Database.Run(
      "SELECT id, number, a.name, lower_name, icon, region, is_open, is_locked, min_level, created,"
      " count(*) AS members, sum(last_login >= ?2) AS active FROM alliances a "
      "JOIN alliance_members m ON m.alliance = a.id "
      "WHERE instr(lower_name, ?1) > 0 OR cast(number AS TEXT) = ?1 GROUP BY a.id "
      "ORDER BY instr(lower_name, ?1), members DESC, number LIMIT 50",
      {Text::ToLower(term), GetActiveSince(call)}));
}

// Commands for joining and leaving alliances

/// Limits how many accounts of one network address can join the same alliance, or ask to join it.
/// `what`: see `AddressShares`.
void RequireShare(Call& call, const std::string& what) {
  if (AddressShares::TryTake(call, what)) return;
  constexpr const char* kReason = "Too many from one address join an alliance, or ask to";
  call.Backend.ReportError(kReason, call.SenderAddress);
  throw ModelException(GuildIsFull, kReason);
}

GuildResult Join(Call& call, const GuildIdArgs& args) {
  RequireNoAlliance(call);
  const Record alliance = RequireAlliance(call, args.GuildId);
  const GuildMembershipRestrictionsResult& restrictions = *alliance->MembershipRestrictions;
  Require(restrictions.OpenEnrollment && !restrictions.LockedEnrollment, GuildIsNotOpenEnrollment,
          "One has to ask, or cannot join");
  RequireLevel(call, *alliance);
  RequireShare(call, "alliance " + *alliance->Id);
  Alliances::Join(call.Backend, *alliance, *call.Account);
  return *Alliances::Find(call.Backend, View(alliance->Id));
}

/// Adds the player's request to join this alliance, unless there already is one.
void AddRequest(Call& call, const GuildResult& alliance) {
  Database& database = call.Backend.Database;
  if (database.GetInt("SELECT count(*) FROM alliance_requests WHERE player = ? AND alliance = ?",
                      {call.PlayerId, View(alliance.Id)}) > 0) {
    return;
  }
  // Limits requests, because officers have to refuse each of them individually.
  RequireShare(call, "request " + *alliance.Id);
  const int64_t id =
      AllianceFeed::Add(call.Backend, View(alliance.Id),
                        Entry::About(*call.Account, GuildNotificationType::JOIN_REQUEST));
  database.Run("INSERT INTO alliance_requests (player, alliance, id) VALUES (?, ?, ?)",
               {call.PlayerId, View(alliance.Id), id});
}

/// Removes the player's request to join the alliance, adds the answer to the alliance's feed, and
/// notifies the player. Returns false if the request was already answered, or if the player has
/// joined an alliance.
bool AnswerRequest(Call& call, const Own& own, const OptionalText& player,
                   std::string_view answer) {
  RequireRank(CanMemberAcceptOtherMembers(own.Self));
  Database& database = call.Backend.Database;
  const int64_t id =
      database.GetInt("SELECT id FROM alliance_requests WHERE player = ? AND alliance = ?",
                      {View(player), View(own.Alliance->Id)});
  const std::optional<Account> asking = Account::Find(call.Backend, View(player));
  if (id == 0 || !asking) return false;
  database.Run("DELETE FROM alliance_requests WHERE player = ? AND alliance = ?",
               {View(player), View(own.Alliance->Id)});
  Entry entry = Entry::About(*asking, answer);
  entry.Answered = id;
  entry.ByName = View(own.Self->Name);
  AllianceFeed::Add(call.Backend, View(own.Alliance->Id), entry);
  AllianceFeed::Notify(call.Backend, View(player), *own.Alliance, answer);
  return true;
}

void Welcome(Call& call, const Own& own, const OptionalText& player) {
  Require(AnswerRequest(call, own, player, GuildNotificationType::JOIN_REQUEST_ACCEPTED),
          AlreadyInAGuild, "The player asks no more");
  Alliances::Join(call.Backend, *own.Alliance, *Account::Find(call.Backend, View(player)));
}

GuildMemberResult AcceptRequest(Call& call, const GuildJoinRequestActionArgs& args) {
  const Own own(call);
  Welcome(call, own, args.MemberId);
  const Record alliance = Alliances::Find(call.Backend, View(own.Alliance->Id));
  return *GetMemberFromAlliance(alliance, View(args.MemberId));
}

void RequestToJoin(Call& call, const GuildJoinRequestArgs& args) {
  const Record alliance = RequireAlliance(call, args.GuildId);
  const GuildMembershipRestrictionsResult& restrictions = *alliance->MembershipRestrictions;
  Require(!restrictions.LockedEnrollment &&
              alliance->MemberCount < ConstantUtils::Get(GameConstants::ALLIANCE_MAX_SIZE),
          GuildIsFull, "The alliance takes nobody in");
  Require(!restrictions.OpenEnrollment, GuildIsOpenEnrollment, "One can simply join");
  RequireLevel(call, *alliance);
  // Does nothing if the player is already in an alliance. This isn't an error, because an alliance
  // may have accepted the player a moment ago.
  if (Alliances::FindOf(call.Backend, call.PlayerId)) return;
  AddRequest(call, *alliance);
  // The built-in alliances have no real members who could answer, so they accept requests
  // immediately.
  const Own sailor(alliance, alliance->Members->at(0));
  if (sailor.Self->LastLogin == DateTime::FromUnixMilliseconds(0)) {
    RequireShare(call, "alliance " + *alliance->Id);
    Welcome(call, sailor, call.PlayerId);
  }
}

void RejectRequest(Call& call, const GuildJoinRequestActionArgs& args) {
  AnswerRequest(call, Own(call), args.MemberId, GuildNotificationType::JOIN_REQUEST_REJECTED);
}

void Leave(Call& call, const PlayerIdArgs&) {
  const Own own(call);
  AllianceFeed::Add(call.Backend, View(own.Alliance->Id),
                    Entry::About(*own.Self, GuildNotificationType::LEAVE));
  Alliances::Leave(call.Backend, *own.Alliance, own.Self);
}

void Eject(Call& call, const GuildMemberArgs& args) {
  const Own own(call);
  Require(args.MemberId != call.PlayerId, CannotEjectSelfFromGuild, "One cannot eject oneself");
  const Member mate = own.GetMate(args.MemberId);
  RequireRank(CanMemberEjectOtherMember(own.Self, mate));
  Entry entry = Entry::About(*mate, GuildNotificationType::EJECTED);
  entry.ByName = View(own.Self->Name);
  AllianceFeed::Add(call.Backend, View(own.Alliance->Id), entry);
  AllianceFeed::Notify(call.Backend, View(mate->PlayerId), *own.Alliance,
                       GuildNotificationType::EJECTED);
  // The limit of members per IP address still counts the ejected member for a day. Otherwise
  // somebody could keep joining with other accounts.
  call.Backend.Database.Run(
      "UPDATE address_shares SET until = ? WHERE what = ? AND player = ? AND until = ?",
      {call.Now + DateTimeUtils::ONE_DAY_MS, "alliance " + *own.Alliance->Id, View(mate->PlayerId),
       AddressShares::FOREVER});
  Alliances::Leave(call.Backend, *own.Alliance, mate, true);
}

void Promote(Call& call, const GuildRoleArgs& args) {
  const Own own(call);
  const Member mate = own.GetMate(args);
  RequireRank(CanMemberChangeOtherMemberRole(own.Self, mate));
  Alliances::SetRole(call.Backend, *own.Alliance, mate, mate->Role + 1);
  // There can only be one leader. So if the member becomes the leader, the old leader gets the
  // member's previous rank.
  if (mate->Role + 1 == static_cast<int32_t>(GuildRole::Leader)) {
    Alliances::SetRole(call.Backend, *own.Alliance, own.Self, mate->Role);
  }
}

void Demote(Call& call, const GuildRoleArgs& args) {
  const Own own(call);
  const Member mate = own.GetMate(args);
  RequireRank(CanMemberChangeOtherMemberRole(own.Self, mate));
  Require(mate->Role > 0, AlreadyNormalGuildMember, "The member has no rank to lose");
  Alliances::SetRole(call.Backend, *own.Alliance, mate, mate->Role - 1);
}

// Commands for the rewards of alliance members

GuildCrateCollectResult CollectCrate(Call& call, const PlayerIdArgs&) {
  const Own own(call);
  PlayerModel& player = call.GetPlayer();
  const std::string_view crate = GetCrateTier(own.Alliance->TotalWins).Uid;
  const std::string_view reward = GetCrateRewardUid(crate, player.GetAccountLevel());
  Require(CanMemberCollectCrate(own.Self, *own.Alliance) && !reward.empty(),
          GuildCrateCannotBeClaimed, "There is no crate for the player now");
  const auto items = GetContent().GetStringArray(reward, AllianceRewardsColumnId::ItemUids);
  const auto counts = GetContent().GetIntArray(reward, AllianceRewardsColumnId::ItemCounts);
  SharedRandom random = RewardUtils::GetLootRandom();
  LootItems loot;
  for (size_t i = 0; i < std::min(items.size(), counts.size()); i++) {
    std::ranges::copy(RewardUtils::ResolveLootItems(items[i], counts[i], random),
                      std::back_inserter(loot));
  }
  Redeem(player, loot);
  TrackOperation(player, OperationTypes::OPEN_ANY_CRATE);
  call.Backend.Database.Run("UPDATE alliance_members SET last_crate = ? WHERE player = ?",
                            {call.Now, call.PlayerId});
  GuildCrateCollectResult result;
  result.CrateUid = crate;
  result.Rewards.emplace();
  for (const Loot& item : loot) result.Rewards->push_back(std::make_shared<Loot>(item));
  return result;
}

GuildNotificationResultList GetNotifications(Call& call, const GuildNotificationArgs& args) {
  return AllianceFeed::Read(call.Backend, View(Own(call).Alliance->Id), args.Since);
}

GuildChatKeyResult GetChatKey(Call& call, const PlayerIdArgs&) {
  const Own own(call);
  return {call.Backend.Keys.GetChatKey(View(own.Alliance->Id)),
          Alliances::GetChatPass(call.Backend, *own.Alliance, own.Self)};
}

}  // namespace

Commands GetAllianceCommands() {
  using enum Sender;
  return {
      {"guild.get", Player, Get},
      {"guild.get.public", Player, GetPublic},
      {"guild.get.public.byTag", Player, GetByTag},
      {"guild.list.open", Player, ListOpen},
      {"guild.search.byName", Player, Search},
      {"guild.search.byNameOrTag", Player, Search},

      {"guild.create", Player, Create},
      {"guild.edit", Player, Edit},
      {"guild.join", Player, Join},
      {"guild.join.request", Player, RequestToJoin},
      {"guild.join.accept", Player, AcceptRequest},
      {"guild.join.reject", Player, RejectRequest},
      {"guild.leave", Player, Leave},
      {"guild.eject", Player, Eject},
      {"guild.promote", Player, Promote},
      {"guild.demote", Player, Demote},

      {"guild.crate.collect", Player, CollectCrate},
      {"guild.notifications.get", Player, GetNotifications},
      {"guild.get.chatKey", Player, GetChatKey},
  };
}

}  // namespace Vantor
