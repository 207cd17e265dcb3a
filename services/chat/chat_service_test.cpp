#include "services/chat/chat_service.h"

#include <gtest/gtest.h>

#include <deque>
#include <optional>

#include "chat/chat_client.h"
#include "testing/sample_files.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

/// Notes what it hears: "+" and "-" for the connection, "joined CHANNEL", "CHANNEL SENDER: TEXT".
struct Talker final : ChatListener {
  Talker(int port, const std::string& user)
      : Client(*this, "127.0.0.1:" + std::to_string(port), "app", "1", user) {}

  void OnConnected() override { Heard.emplace_back("+"); }
  void OnDisconnected() override { Heard.emplace_back("-"); }
  void OnSubscribed(const std::string& channel) override { Heard.push_back("joined " + channel); }
  void OnMessages(const std::string& channel, const std::vector<std::string>& senders,
                  const std::vector<std::string>& messages) override {
    for (size_t i = 0; i < messages.size(); i++) {
      Heard.push_back(channel + " " + senders[i] + ": " + messages[i]);
    }
  }

  std::vector<std::string> Heard;
  ChatClient Client;
};

struct ChatServiceTest : testing::Test {
  void Start(int port = 0) {
    Service.reset();
    Service.emplace(Folder.GetPath() + "/chats", "127.0.0.1", port);
  }
  /// Until the talker has heard so much.
  void AwaitLines(const Talker& talker, size_t count) {
    const auto has_heard = [&] {
      for (Talker& other : Talkers) other.Client.Service();
      return talker.Heard.size() >= count;
    };
    if (!Application.StepUntil(has_heard)) throw Exception("It is silent");
  }
  Talker& Join(const std::string& user, const std::string& channel) {
    Talker& talker = Talkers.emplace_back(Service->GetPort(), user);
    AwaitLines(talker, 1);
    talker.Client.Subscribe(channel, 50);
    AwaitLines(talker, 2);
    return talker;
  }

  TestApplication Application;
  TemporaryFolder Folder;
  std::optional<ChatService> Service;
  std::deque<Talker> Talkers;
};

TEST_F(ChatServiceTest, CarriesMessagesWithinAChannelAndKeepsTheLastOverARestart) {
  Start();
  Talker& ann = Join("ann", "gulls");
  Talker& bob = Join("bob", "gulls");
  Talker& eve = Join("eve", "terns");
  eve.Client.Publish("gulls", "let me in");
  ann.Client.Publish("gulls", std::string(ChatPacket::MAX_TEXT_BYTES + 1, 'x'));
  for (int i = 1; i <= 51; i++) ann.Client.Publish("gulls", std::to_string(i));
  AwaitLines(bob, 53);
  EXPECT_EQ(bob.Heard[2], "gulls ann: 1") << "neither too long nor from outside";
  EXPECT_EQ(bob.Heard[52], "gulls ann: 51");
  EXPECT_EQ(eve.Heard.size(), 2U);

  Start(Service->GetPort());
  AwaitLines(bob, 54);
  EXPECT_EQ(bob.Heard.back(), "-");
  const Talker& carl = Join("carl", "gulls");
  AwaitLines(carl, 52);
  EXPECT_EQ(carl.Heard[2], "gulls ann: 2") << "the last fifty, oldest first";
}

}  // namespace
}  // namespace Vantor
