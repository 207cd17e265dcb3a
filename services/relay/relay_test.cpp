/*
 * Tests a running relay through real client connections on the local machine. Each test starts its
 * own Relay on a free port and connects TestMember clients, which authenticate, enter their room
 * from the response callback and record what they receive. Clients make progress only while Await
 * calls their Service method, so a test must pass it every member whose state it waits for. Actor
 * numbers follow the order of entry, so the expected numbers and targets depend on who joins
 * first.
 */
#include "services/relay/relay.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>

#include "platform/system/clock.h"
#include "platform/text/format.h"
#include "testing/test_authority.h"

namespace Vantor {
namespace {

/// Accepts players whose token is their own id, and battle servers whose proof is "server".
struct ProofByName final : TestAuthority {
  bool IsBattleServer(const std::string&, std::string_view proof) const override {
    return proof == "server";
  }
  bool IsPlayer(const std::string& player_id, std::string_view token) const override {
    return player_id == token;
  }
};

struct TestMember final : RoomClient {
  TestMember(const std::string& address, const std::string& id, std::string room = "room",
             std::string proof = "", RealtimeProtocol protocol = RealtimeProtocol::Udp)
      : RoomClient(address, "app", "1.0", protocol), RoomName(std::move(room)) {
    NameServerAddress = address;
    // By default the proof equals the id, which ProofByName accepts both for players and for
    // "server".
    if (proof.empty()) proof = id;
    Auth.Parameters = {{"room", RoomName}, {"proof", proof}, {"token", proof}};
    // The relay takes a client without a player id for a battle server, so "server" leaves it out.
    if (id != "server") Auth.Parameters["playerId"] = id;
    // Every member, even a player, claims to be the server, uses a false name and includes a
    // token, so that tests can check what the relay corrects or removes.
    SetPlayerProperties({{"server", true}, {"playerName", "somebody"}, {"roomtoken", "secret"}});
  }

  // Entering the room must wait until authentication has succeeded, because the relay disconnects
  // clients that try it earlier. ReturnCode holds the latest response only; -100 means that there
  // was none yet.
  void OnResponse(const OperationResponse& response) override {
    ReturnCode = response.ReturnCode;
    if (response.Request != RoomRequest::Authenticate || ReturnCode != 0) return;
    // The level names the proof of its sender, so a test can tell whose room properties are in
    // force.
    JoinOrCreateRoom(RoomName,
                     {.MaxPlayers = MaxPlayers,
                      .RoomProperties = {{"level", "map of " + Auth.Parameters["proof"]}}});
  }
  void OnEvent(EventData& event) override {
    // Content key 29 is the one that Say uses. The relay's welcome event has code 62 and isn't
    // recorded here.
    if (event.Code == 61) Heard.push_back(std::get<std::string>(*event.Content.Find(29)));
    if (event.Code == RoomEventCode::LEAVE) Left.push_back(event.Sender);
  }
  void Say(const std::string& text, std::vector<int32_t> targets, bool is_reliable = true) {
    ContentTable content;
    content[29] = text;
    RaiseEvent(61, content, is_reliable, targets);
  }
  // Returns an empty value for a missing property, but throws if the actor isn't in the room.
  const ContentValue& GetSeen(int32_t actor, const char* property) const {
    static const ContentValue kNone;
    const Properties& properties = GetRoom()->Players.at(actor).PlayerProperties;
    const auto found = properties.find(property);
    return found == properties.end() ? kNone : found->second;
  }

  std::string RoomName;
  int MaxPlayers = 7;
  int16_t ReturnCode = -100;
  std::vector<std::string> Heard;
  std::vector<int32_t> Left;
};

struct RelayTest : testing::Test {
  static void Await(std::initializer_list<TestMember*> members,
                    const std::function<bool()>& is_so) {
    const Stopwatch watch;
    while (!is_so()) {
      // A failed assertion leaves only this function, so the calling test continues after the five
      // minutes are over.
      ASSERT_LT(watch.GetMilliseconds(), 300'000);
      for (TestMember* member : members) member->Service();
      RealtimeHost::Wait({}, 1);
    }
  }
  static void Join(TestMember& member) {
    member.Connect();
    Await({&member}, [&] { return member.GetRoom() != nullptr; });
  }

  // Declared before Service, so that it is destroyed after the relay whose thread calls it.
  ProofByName Authority;
  Relay Service{{.Port = 0}, Authority};
  const std::string Address = Service.GetAddress();
};

TEST_F(RelayTest, ForwardsMessagesBetweenPlayersAndTheirServer) {
  TestMember player(Address, "ann");
  TestMember server(Address, "server");
  Join(player);
  // Until a battle server enters, the room keeps the properties of the device that created it.
  EXPECT_EQ(player.GetRoom()->RoomProperties.at("level"), ContentValue("map of ann"));
  Join(server);
  Await({&player, &server}, [&] { return player.GetRoom()->Players.size() == 2; });
  Await({&player}, [&] {
    return player.GetRoom()->RoomProperties.at("level") == ContentValue("map of server");
  });
  // Members can't impersonate others, and secrets are not sent.
  EXPECT_EQ(server.GetSeen(1, "server"), ContentValue(false));
  EXPECT_EQ(server.GetSeen(1, "playerName"), ContentValue("ann"));
  EXPECT_EQ(server.GetSeen(1, "roomtoken"), ContentValue());
  // The same claim is kept here, because this member has proved that it is the battle server.
  EXPECT_EQ(player.GetSeen(2, "server"), ContentValue(true));

  player.Say("hello", {2});
  server.Say("welcome", {1}, false);
  Await({&player, &server}, [&] { return !server.Heard.empty() && !player.Heard.empty(); });
  EXPECT_EQ(server.Heard[0], "hello");
  EXPECT_EQ(player.Heard[0], "welcome");

  player.Disconnect();
  Await({&player, &server}, [&] { return !server.Left.empty(); });
  EXPECT_EQ(server.Left, std::vector<int32_t>{1});
}

TEST_F(RelayTest, AClientCanReconnectRightAfterDisconnecting) {
  TestMember player(Address, "ann");
  Join(player);
  player.Disconnect();
  player.Connect();
  player.Service();
  // Only checks that the new attempt is still alive after one Service call, not that it reaches
  // the room.
  EXPECT_NE(player.GetState(), ClientState::Disconnected);
}

TEST_F(RelayTest, OnlyInvitedPlayersCanJoinARoom) {
  // The cases fail at different steps: ann's token doesn't match her id, the stranger's token does
  // match, so only IsExpected can refuse him, and the last one has a wrong server proof.
  const struct {
    const char* Id;
    const char* Proof;
  } kRefused[] = {
      {"ann", "bob"}, {TestAuthority::STRANGER, TestAuthority::STRANGER}, {"server", "guess"}};
  for (const auto& [id, proof] : kRefused) {
    TestMember client(Address, id, "room", proof);
    client.Connect();
    Await({&client}, [&] { return client.ReturnCode != -100; });
    EXPECT_EQ(client.ReturnCode, RoomReturnCode::REFUSED) << id;
  }
  TestMember lost(Address, "ann");
  // The constructor has already stored "room" in the authentication parameters. So the relay
  // admits the client for that room, then refuses to let it enter this one.
  lost.RoomName = "another room";
  lost.Connect();
  // Skips both -100 and the 0 of the successful authentication.
  Await({&lost}, [&] { return lost.ReturnCode > 0; });
  EXPECT_FALSE(lost.GetRoom());
}

TEST_F(RelayTest, ClosesTheOldestUntrustedConnectionIfThereAreTooMany) {
  const Stopwatch watch;
  std::deque<TestMember> idle;
  // 70 exceeds the relay's MaxStrangers of 64. The ids differ, because a repeated id would make
  // the relay dismiss the player's former connection for another reason.
  for (int i = 0; i < 70; i++) {
    TestMember& member = idle.emplace_back(Address, TestAuthority::STRANGER + std::to_string(i),
                                           "room", "", RealtimeProtocol::Tcp);
    member.Connect();
    // Waiting for each response before the next connection makes idle[0] the oldest.
    Await({&member}, [&] { return member.ReturnCode != -100; });
  }
  Await({&idle[0]}, [&] { return idle[0].GetState() == ClientState::Disconnected; });
  // CheckClients closes idle clients after 30 seconds, so a shorter time shows that the limit on
  // strangers was the cause.
  EXPECT_LT(watch.GetMilliseconds(), 25'000) << "before his time is over";
}

TEST_F(RelayTest, DisconnectsMisbehavingMembers) {
  TestMember server(Address, "server");
  TestMember honest(Address, "ann");
  Join(server);
  Join(honest);
  // Each act gets a new connection for bob, and must lead to its disconnection. The server is
  // actor 1 and ann is actor 2.
  const auto disturb = [&](const std::function<void(TestMember&)>& act) {
    TestMember cheat(Address, "bob");
    Join(cheat);
    act(cheat);
    Await({&cheat, &honest, &server},
          [&] { return cheat.GetState() == ClientState::Disconnected; });
  };
  // Players may only send to the battle server, not to each other.
  disturb([](TestMember& cheat) { cheat.Say("psst", {2}); });
  // PassOn accepts only the codes 60 and 61 from members, so nobody can forge the relay's welcome
  // event.
  disturb([](TestMember& cheat) { cheat.RaiseEvent(62, {}, true, std::array{1}); });
  disturb([](TestMember& cheat) {
    // With kMessageCost, these count as at least 5000 * 400 = 2 million bytes, far beyond a
    // device's allowance.
    for (int i = 0; i < 5000; i++) cheat.Say(std::string(300, 'x'), {1});
  });
  EXPECT_TRUE(honest.Heard.empty());
  honest.Say("still here", {1});
  // Looks at the last message, because part of the flood may have reached the server before.
  Await({&honest, &server},
        [&] { return !server.Heard.empty() && server.Heard.back() == "still here"; });

  // When a player connects again, the new connection replaces the old one.
  TestMember again(Address, "ann");
  // The older connection is already in the room, so it is TryEnter that removes it, not
  // DismissFormer.
  Join(again);
  Await({&honest, &again, &server}, [&] { return honest.GetState() == ClientState::Disconnected; });
  again.Say("me", {1});
  Await({&again, &server}, [&] { return server.Heard.back() == "me"; });
}

TEST_F(RelayTest, DisconnectsMembersWithTooManyProperties) {
  TestMember server(Address, "server");
  TestMember cheat(Address, "bob");
  Join(server);
  Join(cheat);
  Properties many;
  // The relay allows 16 properties. The names alone take 910 bytes, while a device's whole message
  // may have 1000.
  for (int i = 0; i < 255; i++) many[Format("a{0}", i)] = true;
  cheat.SetPlayerProperties(many);
  Await({&cheat, &server}, [&] { return cheat.GetState() == ClientState::Disconnected; });
  Await({&server}, [&] { return !server.Left.empty(); });
}

TEST_F(RelayTest, AMemberCanReconnectManyTimes) {
  TestMember first(Address, "ann");
  // Must have no effect, since only a battle server can lower the limit of a room. Otherwise
  // nobody else could enter.
  first.MaxPlayers = 1;
  Join(first);
  TestMember server(Address, "server");
  Join(server);
  EXPECT_EQ(server.GetActorNumber(), 2);
  // Enough entries to pass MAX_ACTOR: bob gets 3 to 31 in 29 entries, then ChooseActor wraps
  // around, skips 1 and 2, which are in use, and returns 3 again.
  for (int i = 0; i < 40; i++) {
    TestMember again(Address, "bob");
    Join(again);
    EXPECT_NE(again.GetActorNumber(), 2);
    EXPECT_LE(again.GetActorNumber(), RelayRoom::MAX_ACTOR);
  }
  // A receiver that is listed several times gets the message once.
  const std::vector<int32_t> often(31, 2);
  first.Say("hello", often);
  first.Say("end", {2});
  Await({&first, &server}, [&] { return !server.Heard.empty() && server.Heard.back() == "end"; });
  // "end" was sent last, so a repeated "hello" would have been counted by now.
  EXPECT_EQ(server.Heard.size(), 2U);
}

TEST_F(RelayTest, ReconnectingDoesNotRenewTheTrafficLimit) {
  TestMember server(Address, "server");
  Join(server);
  const Stopwatch watch;
  // The server stays in the room, so the room and its allowance for bob outlive each of his
  // connections.
  for (int i = 0; i < 10; i++) {
    TestMember flood(Address, "bob");
    flood.Connect();
    const auto is_out = [&] { return flood.GetState() == ClientState::Disconnected; };
    // Later connections may be closed before they enter, when the allowance can't pay for
    // kEntryCost.
    Await({&flood}, [&] { return flood.GetRoom() || is_out(); });
    for (int n = 0; n < 800; n++) flood.Say(std::string(380, 'x'), {1});
    Await({&flood, &server}, is_out);
  }
  // The traffic to the server must be limited, because it delays the opponent's commands.
  EXPECT_LT(380 * std::ssize(server.Heard), 60'000 + 40 * watch.GetMilliseconds());
}

TEST_F(RelayTest, SendsTheListOfRegions) {
  // This relay only supplies the list; the client then joins its room on the fixture's relay.
  Relay other({.Port = 0, .Regions = {{"eu", "example.org:1"}, {"us", Address}}}, Authority);
  TestMember client(other.GetAddress(), "ann");
  client.ConnectToRegion("us");
  Await({&client}, [&] { return client.GetRoom() != nullptr; });
  EXPECT_EQ(client.GetServerAddress(), Address);
  EXPECT_EQ(client.GetRegions()[0].second, "127.0.0.1:1") << "no other machine than its own";

  // An unlisted region must end in a disconnection, not in a fallback to another one.
  client.ConnectToRegion("asia");
  Await({&client}, [&] { return client.GetState() == ClientState::Disconnected; });
}

}  // namespace
}  // namespace Vantor
