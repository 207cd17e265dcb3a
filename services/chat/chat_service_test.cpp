/*
 * Tests the chat service over real local connections, with `ChatClient` on the other end. The
 * service runs on its own thread, while `Await` drives all clients on the test's thread until a
 * condition holds. Each `Talker` turns what it hears into lines, and the tests wait for a number
 * of lines: the first is the connection, the second the joined channel, so messages start at index
 * 2.
 */
#include "services/chat/chat_service.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>
#include <functional>
#include <optional>

#include "chat/chat_client.h"
#include "services/host/services_folder.h"
#include "testing/sample_files.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

/// A chat client that records each event as text: "+" (connected), "-" (disconnected),
/// "joined CHANNEL" or "CHANNEL SENDER: TEXT".
struct Talker final : ChatListener {
  Talker(int port, const std::string& user, RealtimeProtocol protocol = RealtimeProtocol::Udp)
      : Client(*this, protocol, "127.0.0.1:" + std::to_string(port), "app", "1", user) {}

  void OnConnected() override { Heard.emplace_back("+"); }
  void OnDisconnected() override { Heard.emplace_back("-"); }
  void OnSubscribed(const std::string& channel) override { Heard.push_back("joined " + channel); }
  void OnMessages(const std::string& channel, const std::vector<std::string>& senders,
                  const std::vector<std::string>& messages) override {
    for (size_t i = 0; i < messages.size(); i++) {
      Heard.push_back(channel + " " + senders[i] + ": " + messages[i]);
    }
  }

  // Declared before the client, so that it exists for as long as the client can call the listener.
  std::vector<std::string> Heard;
  ChatClient Client;
};

struct ChatServiceTest : testing::Test {
  // The old service has to end first to free its port and database. The folder stays the same, so
  // stored messages and keys outlive the restart.
  void Start(int port = 0) {
    Service.reset();
    Service.emplace(ServicesFolder(Folder.GetPath()), "127.0.0.1", port);
  }
  /// Waits until the talker has received `count` events.
  void AwaitLines(const Talker& talker, size_t count) {
    Await([&] { return talker.Heard.size() >= count; });
  }
  void Await(const std::function<bool()>& is_so) {
    const auto serve = [&] {
      for (Talker& talker : Talkers) talker.Client.Service();
      return is_so();
    };
    // A missing event ends the test with an exception instead of leaving it waiting forever.
    if (!Application.StepUntil(serve)) throw Exception("It is silent");
  }
  /// Returns the pass with which the backend would let this user join the chat channel.
  std::string GetPass(const std::string& user, const std::string& channel) const {
    // The keys come from the service's own folder, so the service accepts the pass.
    return Keys(ServicesFolder(Folder.GetPath())).CreateChatPass(user, channel, 1);
  }
  Talker& Greet(const std::string& user, RealtimeProtocol protocol = RealtimeProtocol::Udp) {
    Talker& talker = Talkers.emplace_back(Service->GetPort(), user, protocol);
    AwaitLines(talker, 1);
    return talker;
  }
  Talker& Join(const std::string& user, const std::string& channel,
               RealtimeProtocol protocol = RealtimeProtocol::Udp) {
    Talker& talker = Greet(user, protocol);
    talker.Client.Subscribe(channel, GetPass(user, channel), 50);
    // The second line is "-" instead if the service closes the connection, which lets tests check
    // for a refusal.
    AwaitLines(talker, 2);
    return talker;
  }

  TestApplication Application;
  TemporaryFolder Folder;
  std::optional<ChatService> Service;
  // A deque doesn't move its elements when it grows at the end, so the references returned by
  // `Join` and the one held by each client stay valid.
  std::deque<Talker> Talkers;
};

TEST_F(ChatServiceTest, ForwardsMessagesAndKeepsTheLatestAfterARestart) {
  Start();
  Talker& bob = Join("bob", "gulls", RealtimeProtocol::Tcp);
  Talker& eve = Join("eve", "terns");
  eve.Client.Publish("gulls", "let me in");
  // With this, each message exceeds the 1000 bytes allowed before joining, so the test also shows
  // that members may send more.
  const std::string rest(1500, '.');
  int count = 0;
  for (const char* user : {"ann", "dan", "fay"}) {
    Talker& talker = Join(user, "gulls");
    talker.Client.Publish("gulls", std::string(ChatPacket::MAX_TEXT_BYTES + 1, 'x'));
    // Joining and 17 messages use 18 of the 20 that a user may send at once, and the message that
    // is too long costs nothing. Three users thus send 51, one more than the history shows.
    for (int i = 0; i < 17; i++) talker.Client.Publish("gulls", std::to_string(++count) + rest);
    AwaitLines(bob, 2 + count);
  }
  EXPECT_EQ(bob.Heard[2], "gulls ann: 1" + rest) << "neither too long nor from outside";
  EXPECT_EQ(bob.Heard[52], "gulls fay: 51" + rest);
  EXPECT_EQ(eve.Heard.size(), 2U);

  Start(Service->GetPort());
  // Two lines from joining, 51 messages and the disconnection make 54.
  AwaitLines(bob, 54);
  EXPECT_EQ(bob.Heard.back(), "-");
  const Talker& carl = Join("carl", "gulls");
  AwaitLines(carl, 52);
  EXPECT_EQ(carl.Heard[2], "gulls ann: 2" + rest) << "the last fifty, oldest first";

  // Without her 17 messages, 34 remain, which makes 36 lines with the first two. Message 1 is back
  // because the service stores more than it shows.
  Service->DeleteTalk("gulls", "fay");
  const Talker& dora = Join("dora", "gulls");
  AwaitLines(dora, 36);
  EXPECT_EQ(dora.Heard[2], "gulls ann: 1" + rest) << "her messages have displaced nobody's";

  Service->KeepOnly({"terns"});
  Talker& late = Join("late", "gulls");
  late.Client.Publish("gulls", "Anybody here?");
  AwaitLines(late, 3);
  EXPECT_EQ(late.Heard[2], "gulls late: Anybody here?");
}

TEST_F(ChatServiceTest, AMemberCannotFillTheHistoryAlone) {
  Start();
  Talker& ann = Join("ann", "gulls");
  Talker& eve = Join("eve", "gulls");
  for (const char* text : {"1", "2", "3"}) ann.Client.Publish("gulls", text);
  // Ann's messages must be stored before Eve's, because the expected history depends on their
  // order.
  AwaitLines(ann, 5);
  for (const char* text : {"4", "5", "6", "7", "8"}) eve.Client.Publish("gulls", text);
  AwaitLines(ann, 10);
  const auto get_history = [&](const std::string& user) {
    Talker& talker = Greet(user);
    talker.Client.Subscribe("gulls", GetPass(user, "gulls"), 5);
    AwaitLines(talker, 7);
    return std::vector(talker.Heard.begin() + 2, talker.Heard.end());
  };
  using Lines = std::vector<std::string>;
  // Four fifths of 5 are 4, so Eve gets four places and her message 4 has to yield to Ann's
  // newest.
  EXPECT_EQ(get_history("bob"), (Lines{"gulls ann: 3", "gulls eve: 5", "gulls eve: 6",
                                       "gulls eve: 7", "gulls eve: 8"}));
  // Now nobody else fills the fifth place, so Eve gets it too.
  Service->DeleteTalk("gulls", "ann");
  EXPECT_EQ(get_history("carl"), (Lines{"gulls eve: 4", "gulls eve: 5", "gulls eve: 6",
                                        "gulls eve: 7", "gulls eve: 8"}));
}

TEST_F(ChatServiceTest, LimitsTheMessagesOfEachMember) {
  Start();
  Talker& ann = Join("ann", "gulls");
  const Talker& bob = Join("bob", "gulls");
  // Together with Hello and joining, this makes 92 packets, below the 100 at which the connection
  // would be closed. So only the limit on messages applies: 19 pass at once, then one per second.
  for (int i = 0; i < 90; i++) ann.Client.Publish("gulls", "again");
  Talker& carl = Join("carl", "gulls");
  carl.Client.Publish("gulls", "dinner");
  // Carl's message arrives although Ann's allowance is used up, so the limit is counted per user.
  Await([&] { return bob.Heard.back() == "gulls carl: dinner"; });
  EXPECT_LT(bob.Heard.size(), 40U);
}

TEST_F(ChatServiceTest, LimitsTheConnectionsOfEachMember) {
  Start();
  // Eleven attempts stay within the 20 that a user may send at once, so the refusal below comes
  // from the number of connections.
  for (int i = 0; i < 10; i++) EXPECT_EQ(Join("ann", "gulls").Heard[1], "joined gulls");
  EXPECT_EQ(Join("ann", "gulls").Heard[1], "-");
  EXPECT_EQ(Join("bob", "gulls").Heard[1], "joined gulls");
}

TEST_F(ChatServiceTest, AFullChatDisconnectsTheOldestMemberAtTheBusiestAddress) {
  constexpr size_t kMost = 500;
  // Must stay below the 64 strangers that the service admits. Each batch joins before the next one
  // connects.
  constexpr size_t kAtOnce = 50;
  Start();
  while (Talkers.size() < kMost) {
    for (size_t i = 0; i < kAtOnce; i++) {
      Talkers.emplace_back(Service->GetPort(), std::to_string(Talkers.size()));
    }
    const auto have_heard = [&](size_t lines) {
      return std::all_of(Talkers.end() - kAtOnce, Talkers.end(),
                         [&](const Talker& talker) { return talker.Heard.size() >= lines; });
    };
    Await([&] { return have_heard(1); });
    for (size_t i = Talkers.size() - kAtOnce; i < Talkers.size(); i++) {
      Talkers[i].Client.Subscribe("gulls", GetPass(std::to_string(i), "gulls"), 0);
    }
    Await([&] { return have_heard(2); });
  }
  EXPECT_EQ(Talkers[0].Heard.size(), 2U);
  // Bob is member 501. All clients share one address, so the one that joined first has to go.
  EXPECT_EQ(Join("bob", "gulls").Heard.back(), "joined gulls");
  AwaitLines(Talkers[0], 3);
  EXPECT_EQ(Talkers[0].Heard.back(), "-");
  EXPECT_EQ(Talkers[1].Heard.size(), 2U);
}

TEST_F(ChatServiceTest, UsersCanOnlyJoinAChannelWithAValidPersonalPass) {
  Start();
  Talker& ann = Join("ann", "gulls");
  Talker& bob = Join("bob", "gulls");
  Talker& eve = Greet("eve");
  eve.Client.Subscribe("gulls", GetPass("ann", "gulls"), 50);
  eve.Client.Subscribe("gulls", GetPass("eve", "terns"), 50);
  eve.Client.Publish("gulls", "let me in");
  // This needs `GetPass` to return the same text each time, since the service compares whole
  // passes.
  Service->EndPass(GetPass("bob", "gulls"));
  bob.Client.Publish("gulls", "one more thing");
  bob.Client.Subscribe("gulls", GetPass("bob", "gulls"), 50);
  for (Talker* stranger : {&eve, &bob}) {
    const size_t heard = stranger->Heard.size();
    const std::string user = stranger == &eve ? "eve" : "bob";
    // Refusals are silent, so there is nothing to wait for. The answer to this later request shows
    // that the earlier ones have been handled, and that the connection has survived them.
    stranger->Client.Subscribe("terns", GetPass(user, "terns"), 50);
    AwaitLines(*stranger, heard + 1);
    EXPECT_EQ(stranger->Heard.back(), "joined terns") << user;
  }
  ann.Client.Publish("gulls", "last words");
  // Disconnecting right after publishing must not lose the message, which Carl then finds in the
  // history.
  ann.Client.Disconnect();
  Await([&] { return ann.Client.IsOver(); });
  const Talker& carl = Join("carl", "gulls");
  AwaitLines(carl, 3);
  EXPECT_EQ(carl.Heard[2], "gulls ann: last words") << "and nothing else";
  EXPECT_EQ(ann.Heard.size(), 2U);
}

}  // namespace
}  // namespace Vantor
