#include "services/command_server/alliances.h"
#include "backend/args/account_args.h"
#include "backend/args/guild_args.h"
#include "backend/results/guild_results.h"
#include "backend/results/login_results.h"
#include "chat/chat_packet.h"
#include "player_model/game_status.h"
#include "services/command_server/backend_fixture.h"

namespace Vantor {
namespace {

using namespace TarvoShared;
using enum GameStatus;
using Corvane::Tarvo::AnyRecord;

constexpr int32_t kDaySeconds = 86'400;

struct AlliancesTest : BackendFixture {
  static GuildInfoArgs Describe(std::string name, bool is_open = true) {
    GuildInfoArgs info;
    info.Name = std::move(name);
    info.Description = "We row at dawn.";
    info.Icon = "FlagOar";
    info.OpenEnrollment = is_open;
    return info;
  }
  static GuildIdArgs Name(const OptionalText& alliance) {
    GuildIdArgs args;
    args.GuildId = alliance;
    return args;
  }
  static GuildJoinRequestArgs Ask(const OptionalText& alliance) {
    GuildJoinRequestArgs args;
    args.GuildId = alliance;
    return args;
  }
  static GuildJoinRequestActionArgs About(const TestPlayer& player) {
    GuildJoinRequestActionArgs args;
    args.MemberId = player.Id;
    return args;
  }
  static GameStatus Try(TestPlayer& player, std::string action, AnyRecord args = PlayerIdArgs()) {
    return static_cast<GameStatus>(player.Send(std::move(action), std::move(args)).Status);
  }

  TestPlayer AddRich() { return AddPlayer({.Level = 10, .IsRich = true}); }
  void WinMatches(TestPlayer& player, int32_t count) {
    SendSigned(player, "local.grow", GrowArgs{.PlayerId = player.Id, .ArenaWins = count});
  }
  /// Returns the entries of the player's alliance feed as texts. Each contains the entry's type,
  /// and the new rank if there is one.
  static std::vector<std::string> ReadFeed(TestPlayer& player, int64_t since = 0) {
    GuildNotificationArgs args;
    args.Since = since;
    const auto list =
        player.Ask<GuildNotificationResultList>("guild.notifications.get", std::move(args));
    std::vector<std::string> entries;
    for (const auto& entry : View(list.Notifications)) {
      const OptionalText* role = entry->Data->Find("toRank");
      entries.push_back(*entry->Type + (role ? " " + **role : ""));
    }
    return entries;
  }
  /// Returns the alliance notifications that the backend has added to a reply, as JSON.
  static std::string GetNews(const TestPlayer::Response& response) {
    const auto* news = response.Messages->Find("guild");
    return news ? news->ToText() : "";
  }
};

TEST_F(AlliancesTest, PlayersCanCreateAndFindAndJoinAndLeaveAnAlliance) {
  TestPlayer founder = AddRich();
  TestPlayer guest = AddRich();
  founder.Send("player.postLogin");
  guest.Send("player.postLogin");
  const int32_t coins = GetStored(founder, "item_cur_soft");
  EXPECT_EQ(Try(founder, "guild.create", Describe("The Gulls")), GuildInvalidName);
  const auto alliance = founder.Ask<GuildResult>("guild.create", Describe("Gulls", false));
  EXPECT_EQ(GetStored(founder, "item_cur_soft"), coins - 5000);
  EXPECT_EQ(alliance.Members->at(0)->Role, 3);
  EXPECT_EQ(founder.LogIn().GuildInfo->GuildId, alliance.Id);

  GuildSearchArgs search;
  for (const std::string& term : {std::string("gULL"), *alliance.Tag}) {
    search.SearchTerm = term;
    const auto found =
        guest.Ask<GuildSearchResult>("guild.search.byNameOrTag", GuildSearchArgs(search));
    ASSERT_EQ(found.GuildIndexResults->size(), 1U);
    EXPECT_EQ(found.GuildIndexResults->at(0)->GuildId, alliance.Id);
    EXPECT_EQ(found.GuildIndexResults->at(0)->ActiveMemberCount, 1);
  }
  EXPECT_EQ(Try(guest, "guild.join", Name(alliance.Id)), GuildIsNotOpenEnrollment);
  EXPECT_EQ(Try(founder, "guild.join.accept", About(guest)), AlreadyInAGuild) << "nobody asked";
  EXPECT_EQ(Try(guest, "guild.join.request", Ask(alliance.Id)), Ok);
  EXPECT_EQ(Try(guest, "guild.join.accept", About(guest)), NotInGuild);
  EXPECT_EQ(founder.Ask<GuildMemberResult>("guild.join.accept", About(guest)).Role, 0);
  const auto reply = guest.Send("player.keepAlive");
  EXPECT_NE(GetNews(reply).find("joinRequestAccepted"), std::string::npos);
  EXPECT_EQ(GetNews(guest.Send("player.keepAlive")), "") << "told once";

  PublicPlayersArgs profile;
  profile.PublicPlayerIds = {founder.Id};
  const auto found =
      guest.Ask<PublicPlayerProfileResultList>("player.getPublicPlayers", std::move(profile));
  ASSERT_TRUE(found.Profiles->at(0)->Guild);
  EXPECT_EQ(found.Profiles->at(0)->Guild->Name, "Gulls");

  // The backend refuses these commands if the member's rank is too low.
  for (const char* action : {"guild.eject", "guild.promote", "guild.demote"}) {
    EXPECT_EQ(Try(guest, action, About(founder)), NotEnoughGuildRank) << action;
  }
  EXPECT_EQ(Try(guest, "guild.edit", Describe("Mine")), NotEnoughGuildRank);
  EXPECT_EQ(Try(founder, "guild.demote", About(guest)), AlreadyNormalGuildMember);
  EXPECT_EQ(Try(founder, "guild.promote", About(guest)), Ok);
  Pass(1);
  EXPECT_EQ(ReadFeed(guest),
            (std::vector<std::string>{"created", "joinRequestAccepted", "join", "promotion 1"}));
  const auto key = guest.Ask<GuildChatKeyResult>("guild.get.chatKey").ChatKey;
  EXPECT_EQ(founder.Ask<GuildChatKeyResult>("guild.get.chatKey").ChatKey, key);

  EXPECT_EQ(Try(founder, "guild.eject", About(founder)), CannotEjectSelfFromGuild);
  EXPECT_EQ(Try(founder, "guild.eject", About(guest)), Ok);
  EXPECT_EQ(Try(guest, "guild.get.chatKey"), NotInGuild);
  EXPECT_NE(GetNews(guest.Send("player.keepAlive")).find("ejected"), std::string::npos);
  EXPECT_EQ(Try(founder, "guild.eject", About(guest)), NotInGuild);
  EXPECT_EQ(Try(founder, "guild.leave"), Ok);
  EXPECT_EQ(Try(guest, "guild.join", Name(alliance.Id)), GuildNotFound) << "it ended empty";
  EXPECT_EQ(guest.Send("guild.get.public", Name(alliance.Id)).Result.GetKind(),
            Corvane::Tarvo::JsonKind::Null);
}

TEST_F(AlliancesTest, ListsJoinRequestsUntilTheyAreAnswered) {
  TestPlayer founder = AddRich();
  TestPlayer other = AddRich();
  const OptionalText gulls = founder.Ask<GuildResult>("guild.create", Describe("Gulls", false)).Id;
  const OptionalText terns = other.Ask<GuildResult>("guild.create", Describe("Terns", false)).Id;
  TestPlayer patient = AddPlayer();
  TestPlayer hasty = AddPlayer();
  EXPECT_EQ(Try(patient, "guild.join.request", Ask(gulls)), Ok);
  EXPECT_EQ(Try(hasty, "guild.join.request", Ask(gulls)), Ok);
  EXPECT_EQ(Try(hasty, "guild.join.request", Ask(terns)), Ok);
  EXPECT_EQ(Try(other, "guild.join.accept", About(hasty)), Ok);
  Pass(15 * kDaySeconds);
  founder.LogIn();
  EXPECT_EQ(ReadFeed(founder), std::vector<std::string>{"joinRequest"});
  EXPECT_EQ(Try(founder, "guild.join.accept", About(patient)), Ok);
  Pass(1);
  EXPECT_EQ(ReadFeed(founder), (std::vector<std::string>{"joinRequestAccepted", "join"}));
  EXPECT_EQ(Backend->Database.GetInt("SELECT count(*) FROM alliance_feed WHERE alliance = ?",
                                     {View(gulls)}),
            2)
      << "what nobody can read is not kept";

  // If two officers promote the same member at once, only the first promotion counts.
  GuildRoleArgs promotion;
  promotion.MemberId = patient.Id;
  promotion.Role = 0;
  EXPECT_EQ(Try(founder, "guild.promote", GuildRoleArgs(promotion)), Ok);
  EXPECT_EQ(Try(founder, "guild.promote", GuildRoleArgs(promotion)), NotInGuild);
}

TEST_F(AlliancesTest, LimitsJoinRequestsPerAddressAndListsTheOldestFirst) {
  TestPlayer founder = AddRich();
  const OptionalText id = founder.Ask<GuildResult>("guild.create", Describe("Gulls", false)).Id;
  IsLocal = false;
  Address = "1.2.3.4";
  TestPlayer first = AddPlayer();
  EXPECT_EQ(Try(first, "guild.join.request", Ask(id)), Ok);
  std::vector<TestPlayer> crowd;
  for (int i = 0; i < 5; i++) {
    Pass(1);
    crowd.push_back(AddPlayer());
    EXPECT_EQ(Try(crowd.back(), "guild.join.request", Ask(id)), i < 4 ? Ok : GuildIsFull);
  }
  EXPECT_EQ(Try(founder, "guild.join.reject", About(crowd[0])), Ok);
  EXPECT_EQ(Try(crowd[4], "guild.join.request", Ask(id)), Ok);

  for (int i = 0; i < 200; i++) {
    Address = std::to_string(i);
    EXPECT_EQ(Try(*std::make_unique<TestPlayer>(AddPlayer()), "guild.join.request", Ask(id)), Ok);
  }
  Pass(1);
  const auto list = founder.Ask<GuildNotificationResultList>("guild.notifications.get");
  EXPECT_EQ(list.Notifications->size(), 100U);
  EXPECT_EQ(list.Notifications->front()->PlayerId, first.Id);
}

TEST_F(AlliancesTest, LimitsTheMembersPerAddressEvenAfterEjections) {
  TestPlayer founder = AddRich();
  const OptionalText id = founder.Ask<GuildResult>("guild.create", Describe("Gulls")).Id;
  IsLocal = false;
  Address = "1.2.3.4";
  std::vector<TestPlayer> crowd;
  const auto count_joined = [&] {
    int joined = 0;
    for (TestPlayer& player : crowd) joined += Try(player, "guild.join", Name(id)) == Ok;
    return joined;
  };
  for (int i = 0; i < 8; i++) crowd.push_back(AddPlayer());
  EXPECT_EQ(count_joined(), 5) << "a whole family";
  EXPECT_EQ(Try(crowd[0], "guild.leave"), Ok);
  EXPECT_EQ(Try(crowd[0], "guild.join", Name(id)), Ok);
  EXPECT_EQ(Try(founder, "guild.eject", About(crowd[1])), Ok);
  EXPECT_EQ(Try(crowd[1], "guild.join", Name(id)), Ok) << "that was a mistake";
  for (int i = 0; i < 5; i++) EXPECT_EQ(Try(founder, "guild.eject", About(crowd[i])), Ok);
  EXPECT_EQ(count_joined(), 0);
  Address = "1.2.3.5";
  EXPECT_EQ(Try(crowd[7], "guild.join", Name(id)), Ok);
  Address = "1.2.3.4";
  Pass(kDaySeconds);
  for (TestPlayer& player : crowd) player.LogIn();
  EXPECT_EQ(count_joined(), 5);
}

TEST_F(AlliancesTest, RefusesInvalidNames) {
  TestPlayer founder = AddRich();
  EXPECT_EQ(Try(founder, "guild.create", Describe("Gulls")), Ok);
  TestPlayer other = AddRich();
  for (const char* name : {"Gu", "TwentyOneCharactersXX", "two words", "sla/sh", "back\\slash",
                           "gulls", "a\u200Bbc", "xBilgeRat"}) {
    EXPECT_EQ(Try(other, "guild.create", Describe(name)), GuildInvalidName) << name;
  }
  GuildInfoArgs info = Describe("<b>Terns");
  info.Description = std::string(251, 'x');
  EXPECT_EQ(Try(other, "guild.create", GuildInfoArgs(info)), GuildInvalidDescription);
  info.Description = std::string(250, 'x');
  EXPECT_EQ(Try(other, "guild.create", GuildInfoArgs(info)), Ok);
  EXPECT_EQ(Try(other, "guild.create", Describe("Skuas")), AlreadyInAGuild);
}

TEST_F(AlliancesTest, ALeaderWhoLeavesIsReplacedAndAFullAllianceCannotBeJoined) {
  TestPlayer leader = AddRich();
  const OptionalText id = leader.Ask<GuildResult>("guild.create", Describe("Gulls")).Id;
  std::vector<TestPlayer> mates;
  for (int i = 0; i < 29; i++) {
    mates.push_back(AddPlayer());
    EXPECT_EQ(Try(mates.back(), "guild.join", Name(id)), Ok);
  }
  TestPlayer late = AddPlayer();
  EXPECT_EQ(Try(late, "guild.join", Name(id)), GuildIsFull);
  EXPECT_EQ(Try(late, "guild.join.request", Ask(id)), GuildIsFull);
  const auto open = late.Ask<GuildSearchResult>("guild.list.open").GuildIndexResults.value();
  ASSERT_EQ(open.size(), 1U) << "nobody can keep all others out";
  EXPECT_EQ(Try(late, "guild.join", Name(open.at(0)->GuildId)), Ok);

  // The last promotion makes the member the leader, and the old leader a general.
  for (int role = 1; role <= 3; role++) {
    EXPECT_EQ(Try(leader, "guild.promote", About(mates[5])), Ok);
  }
  EXPECT_EQ(Try(leader, "guild.promote", About(mates[5])), NotEnoughGuildRank);
  const auto get_leader = [&] {
    return mates[7].Ask<GuildResult>("guild.get").Members->at(0)->PlayerId;
  };
  EXPECT_EQ(get_leader(), mates[5].Id);
  EXPECT_EQ(Try(mates[5], "guild.leave"), Ok);
  EXPECT_EQ(get_leader(), leader.Id);
}

TEST_F(AlliancesTest, JoiningAndLeavingRepeatedlyIsLimited) {
  TestPlayer founder = AddRich();
  const OptionalText id = founder.Ask<GuildResult>("guild.create", Describe("Gulls")).Id;
  int joined = 0;
  for (int player = 0; player < 5; player++) {
    TestPlayer restless = AddPlayer();
    for (int i = 0; i < 50; i++) {
      joined += Try(restless, "guild.join", Name(id)) == Ok;
      Try(restless, "guild.leave");
    }
  }
  EXPECT_EQ(joined, 5 * 30);
  EXPECT_LT(Backend->Database.GetInt("SELECT count(*) FROM alliance_feed"), 250);
}

TEST_F(AlliancesTest, FormerMembersAreRemovedFromTheChatEvenIfTheFirstAttemptFails) {
  TestPlayer player = AddRich();
  player.Send("guild.create", Describe("Gulls"));
  const auto pass = player.Ask<GuildChatKeyResult>("guild.get.chatKey").ChatPass;
  std::vector<OptionalText> ended;
  Backend->EndChatPass = [&](const std::string& its_pass) {
    ended.emplace_back(its_pass);
    EXPECT_NO_THROW(Database::Transaction(Backend->Database)) << "that he has left is stored";
    if (ended.size() == 1) throw Exception("The disk is full");
  };
  std::vector<std::string> deleted;
  Backend->DeleteTalk = [&](const auto&, const auto& talker) { deleted.push_back(talker); };
  EXPECT_EQ(Try(player, "guild.leave"), Ok);
  for (int i = 0; i < 2; i++) player.Send("player.keepAlive");
  EXPECT_EQ(ended, (std::vector{pass, pass}));
  EXPECT_EQ(deleted, std::vector{GetChatName(player.Id)}) << "he was only there for a moment";
}

TEST_F(AlliancesTest, EachContributingMemberGetsTheWeeklyCrateOnce) {
  // The test starts at noon on a Monday.
  TestPlayer winner = AddRich();
  const OptionalText id = winner.Ask<GuildResult>("guild.create", Describe("Gulls")).Id;
  TestPlayer idler = AddPlayer();
  EXPECT_EQ(Try(idler, "guild.join", Name(id)), Ok);
  WinMatches(winner, 30);
  Pass(6 * kDaySeconds);
  winner.LogIn();
  EXPECT_EQ(Try(winner, "guild.crate.collect"), GuildCrateCannotBeClaimed) << "no share yet";

  Pass(kDaySeconds);
  winner.LogIn();
  EXPECT_NE(GetNews(winner.Send("player.postLogin")).find("crateEventActive"), std::string::npos);
  TestPlayer late = AddPlayer();
  EXPECT_EQ(Try(late, "guild.join", Name(id)), Ok);
  WinMatches(winner, 20);
  WinMatches(late, 1);
  EXPECT_EQ(Backend->Database.GetInt("SELECT count(*) FROM alliance_wins"), 21) << "of this week";
  EXPECT_EQ(Try(winner, "guild.crate.collect"), GuildCrateCannotBeClaimed) << "the week goes on";
  Pass(6 * kDaySeconds);
  winner.LogIn();
  EXPECT_NE(GetNews(winner.Send("player.postLogin")).find("crateReady"), std::string::npos);
  const int32_t coins = GetStored(winner, "item_cur_soft");
  const auto crate = winner.Ask<GuildCrateCollectResult>("guild.crate.collect");
  EXPECT_EQ(crate.CrateUid, "alliance_crate_1");
  EXPECT_EQ(GetStored(winner, "item_cur_soft"), coins + crate.Rewards->at(0)->Quantity);
  for (TestPlayer* player : {&winner, &idler, &late}) {
    player->LogIn();
    EXPECT_EQ(Try(*player, "guild.crate.collect"), GuildCrateCannotBeClaimed);
  }
}

TEST_F(AlliancesTest, BuiltInAlliancesExistForTheFirstPlayer) {
  Alliances::FoundFirst(*Backend);
  Alliances::FoundFirst(*Backend);
  TestPlayer player = AddPlayer();
  const auto open = player.Ask<GuildSearchResult>("guild.list.open").GuildIndexResults.value();
  ASSERT_EQ(open.size(), 2U);
  EXPECT_EQ(Try(player, "guild.join", Name(open.at(0)->GuildId)), Ok);
  EXPECT_EQ(player.Ask<GuildResult>("guild.get").MemberCount, 3);
  EXPECT_EQ(Try(player, "guild.leave"), Ok);
  player.Send("player.postLogin");
  const auto reply = player.Send("guild.join.request", Ask(open.at(1)->GuildId));
  EXPECT_NE(GetNews(reply).find("joinRequestAccepted"), std::string::npos) << "nobody plays them";
  EXPECT_EQ(player.Ask<GuildResult>("guild.get").MemberCount, 3);

  // If all alliances are closed or require a higher level, the backend creates a new one that the
  // player can join.
  for (const int64_t least_level : {1, 30}) {
    Backend->Database.Run("UPDATE alliances SET is_locked = ?1 = 1, min_level = ?1", {least_level});
    TestPlayer late = AddPlayer();
    const auto another = late.Ask<GuildSearchResult>("guild.list.open").GuildIndexResults.value();
    ASSERT_EQ(another.size(), 1U);
    EXPECT_EQ(Try(late, "guild.join", Name(another.at(0)->GuildId)), Ok);
  }
}

}  // namespace
}  // namespace Vantor
