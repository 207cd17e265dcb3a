/*
 * Plays the alliance manager in a scripted game against test services, while further players send
 * their commands straight to the same services. The fixture raises the account and waits for the
 * game and the backend before a test begins. Tests act through the manager or through another
 * player, then wait until the manager's data or a message shows the result, because replies arrive
 * while game time passes. Texts heard by a test's chat callback gather in `Texts`, where
 * `WaitForText` looks for them. The sorting test needs no game and uses `IsBefore` directly.
 */
#include "player_meta/alliance/alliance_manager.h"

#include <gtest/gtest.h>

#include "backend/args/account_args.h"
#include "backend/args/guild_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "backend/records/server_messages.h"
#include "chat/chat_client.h"
#include "chat/chat_packet.h"
#include "chat/relay_chat_message.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_msg_controller.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"
#include "services/host/services_client.h"
#include "testing/play/scripted_player.h"
#include "testing/test_player.h"

namespace Vantor {
namespace {

using namespace TarvoShared;

/// The alliance's other member: a chat client without a game.
struct OtherMember final : ChatListener {
  // The parameter is moved away first, so the later initialisers must read `Player`. The player
  // must already be a member, or the request for the key is refused.
  OtherMember(TestPlayer player, const std::string& alliance)
      : Player(std::move(player)),
        Channel(GetChatName(alliance)),
        Key(Player.Ask<GuildChatKeyResult>("guild.get.chatKey")),
        Client(*this, RealtimeProtocol::Udp, Settings::GetInstance().RelayChatServer, "app", "1",
               GetChatName(Player.Id)) {}

  void OnConnected() override { Client.Subscribe(Channel, *Key.ChatPass, 50); }
  void OnDisconnected() override {}
  void OnSubscribed(const std::string&) override {}
  void OnMessages(const std::string&, const std::vector<std::string>&,
                  const std::vector<std::string>& messages) override {
    // Kept encrypted, as they came; the test decrypts them with `Key.ChatKey`.
    for (const std::string& message : messages) Heard.push_back(message);
  }

  // Members are initialised in this order: the key is asked for through `Player`, and `Client`
  // comes last since it reports to this object, which fills `Heard`.
  TestPlayer Player;
  std::string Channel;
  GuildChatKeyResult Key;
  std::vector<std::string> Heard;
  ChatClient Client;
};

struct AllianceManagerTest : testing::Test {
  AllianceManagerTest() {
    Player.GetServices().Grow({.Level = 10, .IsRich = true});
    Player.WaitForStart();
    Player.WaitForBackend();
  }
  // The new player posts through the fixture's `Client`, so it must not outlive the fixture.
  TestPlayer AddPlayer() {
    return TestPlayer([this](const std::string& body) { return Client.Post(body).Body; });
  }
  AllianceManager& GetManager() { return *GameService::Get().AllianceManager; }
  // Compares whole texts. One that is already in `Texts` ends the wait at once.
  void WaitForText(const std::string& text) {
    // Game time passes while the chat service answers, so the limit is high.
    Player.WaitFor(
        text, [&] { return std::ranges::count(Texts, text) > 0; }, 600);
  }

  // Declared before `Client`, which asks it for the address of the services.
  ScriptedPlayer Player{{.Settings = {"IsTutorialDisabled=true"}, .TakesPictures = false}};
  ServicesClient Client{Player.GetServices().GetAddress()};
  std::vector<std::string> Texts;
};

TEST(AllianceMsg, SortingDoesNotDependOnTheOrderOfArrival) {
  const auto say = [](const char* sender, int64_t time) {
    return std::make_shared<const AllianceMsg>(AllianceMsg{.SenderId = sender, .TimeStamp = time});
  };
  const auto tell = [](const char* id, const char* about) {
    return std::make_shared<const AllianceMsg>(
        AllianceMsg{.MsgId = id, .SenderId = about, .TimeStamp = 2000});
  };
  // At 2000 the backend's two messages come first, and "9" precedes "10" because the length of the
  // id is compared before its text. The players' messages of that time follow by sender, "a"
  // before "b".
  const AllianceMsgs talk = {say("b", 1000), tell("9", "b"), tell("10", "a"),
                             say("a", 2000), say("b", 2000), say("a", 3000)};
  AllianceMsgs received = {talk[2], talk[5], talk[4], talk[1], talk[3], talk[0]};
  std::ranges::stable_sort(received, IsBefore);
  EXPECT_EQ(received, talk);
}

TEST_F(AllianceManagerTest, ManagesAMemberFromRequestToEjection) {
  AllianceManager& manager = GetManager();
  EXPECT_FALSE(manager.IsInAlliance());
  const int32_t coins = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  manager.CreateAlliance({.Name = "Gulls",
                          .Description = "We row at dawn.",
                          .Type = AllianceEnrollmentType::Request,
                          .Icon = "FlagOar"});
  Player.WaitFor("the alliance", [&] { return manager.IsInAlliance(); });
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), coins - 5000);
  EXPECT_EQ(manager.GetCurrentMember()->Role, 3);

  AllianceMsgController& messages = manager.GetAllianceMsgController();
  messages.GetNotificationController().SetRefreshRate(1);
  std::shared_ptr<const AllianceMsg> request;
  // The backend's messages add an empty text to `Texts`. `request` keeps the whole message, since
  // the acceptance needs both its sender and its id.
  const Subscription subscription = messages.AddCallback([&](const AllianceMsgs& msgs, bool) {
    for (const auto& msg : msgs) {
      Texts.push_back(msg->Text);
      if (msg->MsgType == AllianceMsgType::NotificationJoinRequest) request = msg;
    }
  });
  messages.SendChatMsg("Hello, you bilgerat!");
  // There is no wait here: the player's own message must reach the callback within `SendChatMsg`,
  // and already masked.
  EXPECT_EQ(Texts.back(), "Hello, you ****") << "shown at once";

  TestPlayer guest = AddPlayer();
  GuildJoinRequestArgs args;
  args.GuildId = manager.GetAllianceData()->Id;
  guest.Ask<PlayerIdArgs>("guild.join.request", std::move(args));
  Player.WaitFor("the request", [&] { return request != nullptr; });
  manager.AcceptRequest(request->SenderId, request->MsgId);
  Player.WaitFor("the new member", [&] { return manager.FindMember(guest.Id) != nullptr; });
  manager.PromoteMember(manager.FindMember(guest.Id));
  // The member is looked up again at each try, since a reply can replace the records.
  Player.WaitFor("the promotion", [&] { return manager.FindMember(guest.Id)->Role == 1; });

  // Takes a copy of `guest`, who is still needed below to change the account's name.
  OtherMember other(guest, *manager.GetAllianceData()->Id);
  // No game drives this chat client, so the condition itself has to call `Service`.
  Player.WaitFor("what was said before", [&] {
    other.Client.Service();
    return !other.Heard.empty();
  });
  const std::string& key = *other.Key.ChatKey;
  EXPECT_EQ(RelayChatMessage::Decrypt(other.Heard[0], key)->Message.Text, "Hello, you ****");
  // Whoever has the key can claim any sender id, name and picture, which the next steps make use
  // of.
  const auto say = [&](const std::string& as, const std::string& text) {
    other.Client.Publish(other.Channel,
                         RelayChatMessage::Encrypt(
                             {as, "Guest", text, "avatar_rook", PlayerMetaUtils::GetTime()}, key));
    other.Client.Service();
  };
  // Claims the id of the game's own player. The six messages below are sent later and do arrive,
  // so its absence from `Texts` afterwards is not mere delay.
  say(PlayerCommandUtils::GetPlayerId(), "I am somebody else");
  int reloads = 0;
  EventObservers observers;
  observers.OnClient(EventId::AllianceUpdated, [&] { reloads++; });
  // Each message bears a name or picture unlike the member's record. Waiting for the backend lets
  // a reload finish before the next message, so that it could cause another: without the limit
  // there could be six.
  for (const char* text : {"Ahoy", "Is", "anybody", "at", "home", "today?"}) {
    say(guest.Id, text);
    WaitForText(text);
    Player.WaitForBackend();
    Player.Pass(2);
  }
  EXPECT_EQ(std::ranges::count(Texts, "I am somebody else"), 0);
  EXPECT_LT(reloads, 4) << "not for each message with a wrong name";

  // Lets the minute pass in which `OnChatMsgReceived` would not reload again.
  Player.Pass(60);
  AccountSettingsArgs details;
  details.Name = "Guest";
  guest.Ask<PlayerIdArgs>("player.account.update", std::move(details));
  // The name was changed at the backend alone. The manager learns of it because this message
  // differs from its record, which makes it reload the alliance.
  say(guest.Id, "I have a new name");
  Player.WaitFor("the new name", [&] { return manager.FindMember(guest.Id)->Name == "Guest"; });

  manager.EjectMember(manager.FindMember(guest.Id));
  Player.WaitFor("his departure", [&] { return !manager.FindMember(guest.Id); });
  EXPECT_EQ(manager.GetAllianceData()->MemberCount, 1);
  for (const char* text : {"I must go.", "Good night!"}) messages.SendChatMsg(text);
  // The two messages were shown as soon as they were sent. Unless they are removed, `WaitForText`
  // would succeed without any history from the chat service.
  Texts.clear();
  // From here on, use `GetManager()` instead of `manager` and `messages`, which were taken from
  // the game before the restart.
  Player.Restart();
  EXPECT_TRUE(GetManager().IsInAlliance());
  const Subscription history =
      GetManager().GetAllianceMsgController().AddCallback([&](const AllianceMsgs& msgs, bool) {
        for (const auto& msg : msgs) Texts.push_back(msg->Text);
      });
  WaitForText("Good night!");
}

TEST_F(AllianceManagerTest, AnAllianceCanBeFoundedAfterARefusalForTooManyJoins) {
  AllianceManager& manager = GetManager();
  const AllianceInfo info{.Name = "Gulls", .Description = "", .Icon = "FlagOar"};
  // Affects one request, as the second attempt succeeds without a reset. `GuildIsFull` is among
  // the refusals that `SendCreateGuildCommand` expects, so the connection stays open for that
  // attempt.
  Player.GetServices().FailWithStatus("guild.create",
                                      static_cast<int32_t>(GameStatus::GuildIsFull));
  manager.CreateAlliance(info);
  Player.WaitToSee("This crew is complete.");
  manager.CreateAlliance(info);
  Player.WaitFor("the alliance", [&] { return manager.IsInAlliance(); });
}

TEST_F(AllianceManagerTest, AllowsANewJoinRequestAfterLeaving) {
  AllianceManager& manager = GetManager();
  GuildSearchArgs search;
  search.SearchTerm = "KettleWatch";
  const std::string id = *AddPlayer()
                              .Ask<GuildSearchResult>("guild.search.byName", std::move(search))
                              .GuildIndexResults->at(0)
                              ->GuildId;
  for (int i = 0; i < 2; i++) {
    // The second round is the real check: the request of the first round must no longer count once
    // the player has joined and left.
    ASSERT_TRUE(manager.CanRequestToJoin(id));
    manager.RequestJoinAlliance(id);
    Player.WaitFor("the alliance", [&] { return manager.IsInAlliance(); });
    manager.LeaveAlliance();
    Player.WaitForBackend();
  }
}

TEST_F(AllianceManagerTest, AllowsNoNewJoinRequestAfterARejection) {
  Player.GetServices().Grow({.Level = 10, .IsRich = true});
  TestPlayer captain = AddPlayer();
  GuildInfoArgs info;
  info.Name = "Gulls";
  info.Description = "We row at dawn.";
  info.Icon = "FlagOar";
  const std::string id = *captain.Ask<GuildResult>("guild.create", std::move(info)).Id;
  AllianceManager& manager = GetManager();
  manager.RequestJoinAlliance(id);
  Player.WaitForBackend();
  EXPECT_FALSE(manager.CanRequestToJoin(id));
  bool is_answered = false;
  // Observes the backend's message itself, since a rejection changes nothing in the manager that
  // the test could wait for.
  const Subscription answers =
      TarvoClient::GetInstance()
          ->GetRequestQueue()
          ->AddMessageObserver<Corvane::Tarvo::GuildMessage>(
              "guild", [&](const auto&, const auto&) { is_answered = true; });
  GuildJoinRequestActionArgs answer;
  answer.MemberId = PlayerCommandUtils::GetPlayerId();
  captain.Ask<PlayerIdArgs>("guild.join.reject", std::move(answer));
  Player.WaitFor(
      "the answer", [&] { return is_answered; }, 120);
  // The manager holds messages back until their reply has changed the account, so it may handle
  // the rejection later than the observer above.
  Player.Pass(1);
  EXPECT_FALSE(manager.CanRequestToJoin(id));
}

}  // namespace
}  // namespace Vantor
