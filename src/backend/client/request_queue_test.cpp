#include <gtest/gtest.h>

#include "backend/client/auth_helper.h"
#include "backend/records/server_messages.h"
#include "platform/system/lifetime.h"
#include "testing/error_of.h"
#include "testing/test_application.h"
#include "testing/test_queue.h"

namespace Corvane::Tarvo {
namespace {

using namespace std::chrono_literals;

JsonCommandResponse Entry(int32_t status, std::string result = "{}", std::string messages = "{}") {
  return {0, status, {}, {std::move(result)}, std::get<JsonObject>(JsonParser::Parse(messages))};
}

struct RequestQueueTest : testing::Test, TestQueue {
  RequestQueueTest()
      : TestQueue({.KeepAliveListener = [this](const std::string&) { Heard += "alive "; }}) {
    Queue->SetPlayerId("id");
    Queue->SetPlayerSecret("secret");
  }

  /// A command that appends its outcome to `Heard`.
  CommandDescriptor Command(const std::string& name) {
    return CommandDescriptor().SetCommandName(name).SetCallback([this](CommandCallResult& result) {
      Heard += Pellix::Format("{0}:{1} ", result.GetAction(), result.GetStatus());
      result.Consume();
    });
  }
  void CallTogether(std::initializer_list<const char*> names) {
    for (const char* name : names) Queue->LazyCommand(Command(name));
    Queue->Flush();
  }
  void Pass(TimeSpan time) {
    Application.Step(std::chrono::duration<double>(time).count());
    Queue->AdvanceTime(time);
  }

  Pellix::TestApplication Application;
  std::string Heard;
};

TEST_F(RequestQueueTest, SendsOneBatchAtATimeInOrder) {
  for (const char* name : {"a", "b", "c", "d", "e", "f"}) Queue->LazyCommand(Command(name));
  EXPECT_EQ(DescribeRequest(), "") << "a full batch waits too";
  Queue->CallCommand(Command("g"));
  Queue->AsyncCommand(Command("h"));
  EXPECT_EQ(Unanswered.size(), 2U);
  for (const char* batch : {"a#1 b#2 c#3 d#4 e#5", "h#8", "f#6 g#7"}) {
    EXPECT_FALSE(Queue->IsIdle());
    EXPECT_EQ(DescribeRequest(), batch);
    Answer();
  }
  EXPECT_EQ(Heard, "a:0 b:0 c:0 d:0 e:0 h:0 f:0 g:0 ");
  EXPECT_TRUE(Queue->IsIdle());
}

TEST_F(RequestQueueTest, AFlushSendsAFullBatchAndTheNextCommandWaitsAgain) {
  for (const char* name : {"a", "b", "c", "d", "e"}) Queue->LazyCommand(Command(name));
  EXPECT_TRUE(Queue->IsSending());
  Queue->Flush();
  EXPECT_EQ(DescribeRequest(), "a#1 b#2 c#3 d#4 e#5");
  Answer();
  Queue->LazyCommand(Command("f"));
  EXPECT_FALSE(Queue->IsSending()) << "it waits for company";
}

TEST_F(RequestQueueTest, TheFirstTimedCommandDecidesWhenItsBatchIsSent) {
  Queue->TimedCommand(Command("a"), {}, 10);
  Pass(2s);
  Queue->TimedCommand(Command("b"), {}, 1);
  Pass(7999ms);
  EXPECT_EQ(DescribeRequest(), "");
  Pass(1ms);
  EXPECT_EQ(DescribeRequest(), "a#1 b#2");
}

TEST_F(RequestQueueTest, RenewsAnExpiredTokenAndResendsTheRemainingCommands) {
  CallTogether({"a", "b", "c"});
  Queue->CallCommand(Command("d"));
  const OptionalText token = GetRequest().Commands->at(1).Token;
  Answer({Entry(0), Entry(800)});
  EXPECT_EQ(DescribeRequest(), "auth.getAuthToken#5");
  Answer({Entry(0, "\"new\"")});
  EXPECT_EQ(DescribeRequest(), "b#2 c#3");
  EXPECT_EQ(GetRequest().AuthKey, "new");
  EXPECT_EQ(GetRequest().Commands->at(0).Token, token);
  Answer();
  Answer();
  EXPECT_EQ(Heard, "a:0 b:0 c:0 d:0 ");
}

TEST_F(RequestQueueTest, ARefusedAsyncCommandIsResentAfterTheCurrentBatch) {
  Queue->AsyncCommand(Command("a"));
  Queue->CallCommand(Command("b"));
  Answer({Entry(800)});
  for (const char* batch : {"b#2", "a#1"}) {
    EXPECT_EQ(DescribeRequest(), batch);
    Answer();
  }
  EXPECT_TRUE(Queue->IsIdle());
}

TEST_F(RequestQueueTest, RetriesAfterLongerAndLongerDelays) {
  CallTogether({"a", "b"});
  Queue->CallCommand(Command("c"));
  for (const auto& [status, delay] :
       {std::pair(727, 1ms), {787, 500ms}, {914, 1000ms}, {916, 2000ms}, {953, 2000ms}}) {
    Answer({Entry(status)});
    Pass(delay - 1ms);
    EXPECT_EQ(DescribeRequest(), "") << status;
    Pass(1ms);
    ASSERT_EQ(DescribeRequest(), "a#1 b#2") << status;
  }
  Pass(4s);
  Answer({Entry(0), Entry(916)});
  Pass(1ms);
  EXPECT_EQ(DescribeRequest(), "b#2") << "after a calm it begins anew";
  Answer();
  EXPECT_EQ(Heard, "a:0 b:0 ");
}

TEST_F(RequestQueueTest, ContinuesAfterAnExpectedStatusOrIfTheCallbackSkipsAFailure) {
  Queue->LazyCommand(Command("a").AddExpectedStatus({5}));
  Queue->LazyCommand(Command("b").SetCallback([](CommandCallResult& result) {
    EXPECT_EQ(Pellix::ErrorOf([&] { result.Consume(); }),
              "Response status of: 6 was not expected.");
    result.Skip();
  }));
  Queue->LazyCommand(Command("c").SetCallback(
      Pellix::Lifetime().Bind([](CommandCallResult&) { FAIL() << "its owner has gone"; })));
  Queue->CallCommand(Command("d"));
  Answer({Entry(5), Entry(6)});
  Pass(1ms);
  EXPECT_EQ(DescribeRequest(), "c#3 d#4");
  Answer();
  EXPECT_EQ(Heard, "a:5 d:0 ");
  EXPECT_TRUE(Errors.empty());
}

TEST(RequestQueue, StopsAfterAnErrorAndReportsIt) {
  const auto reply = [](const std::string& entries) {
    return R"({"serverTimestamp":1000,"data":[)" + entries + "]}";
  };
  const auto refusal = [&](int status) {
    return reply(Pellix::Format(R"({{"requestId":1,"status":{0}}})", status));
  };
  const struct {
    std::vector<std::string> Replies;
    const char* Error;
  } kCases[] = {
      {{"<html>"}, "JsonDeserializationException"},
      {{R"({"data":[{"requestId":1}]})"}, "does not tell the server's time"},
      {{R"({"serverTimestamp":1000})"}, "Batch size from server (0) does not match client (1)"},
      {{reply("{},{}")}, "Batch size from server (2) does not match client (1)"},
      {{reply("null")}, "Exception"},
      {{reply(R"({"requestId":2})")}, "out of order: commandIndex=0 and requestId=1"},
      {{refusal(801)}, "AuthorizationException"},
      {{refusal(802)}, "NotLoggedInException"},
      {{refusal(917)}, "Response status of: 917"},
      {{refusal(800), reply(R"({"requestId":2,"status":800})")}, "AuthRenewException"},
      {{refusal(800), reply(R"({"requestId":2,"result":{}})")}, "no auth token"},
  };
  for (const auto& [replies, error] : kCases) {
    SCOPED_TRACE(replies.back());
    TestQueue test;
    test.Queue->SetPlayerId("id");
    test.Queue->SetPlayerSecret("secret");
    test.Queue->CallCommand(CommandDescriptor().SetCommandName("a"));
    for (const std::string& text : replies) test.Answer(text);
    test.Queue->CallCommand(CommandDescriptor().SetCommandName("b"));
    test.Queue->AdvanceTime(1h);
    ASSERT_EQ(test.Errors.size(), 1U);
    EXPECT_NE(test.Errors[0].find(error), std::string::npos) << test.Errors[0];
    EXPECT_EQ(test.DescribeRequest(), "");
  }
}

TEST_F(RequestQueueTest, ACallbackMayDestroyTheQueue) {
  Queue->LazyCommand(Command("a").SetCallback([this](CommandCallResult&) {
    Queue->Dispose();
    Queue = nullptr;
  }));
  Queue->CallCommand(Command("b"));
  Answer();
  EXPECT_EQ(Heard, "");
  EXPECT_TRUE(Errors.empty());
}

TEST_F(RequestQueueTest, TheEstimatedServerTimeOnlyGoesBackIfTheServersClockDoes) {
  const auto sync = [&](int64_t server_seconds) {
    Queue->CallCommand(Command("a"));
    Answer({}, server_seconds);
    return Queue->GetServerUtcNow().ToUnixSeconds();
  };
  Queue->CallCommand(Command("a"));
  EXPECT_EQ(GetRequest().Commands->at(0).Time.ToUnixSeconds(), 0);
  Answer({}, 1000);
  Pass(10s);
  EXPECT_EQ(sync(1011), 1007) << "3 s behind, and a second off is not worth a change";
  EXPECT_EQ(sync(1012), 1009);
  EXPECT_EQ(sync(1008), 1008) << "a little back, and it waits";
  EXPECT_EQ(sync(500), 500) << "somebody has set it";
}

TEST_F(RequestQueueTest, ObserversGetTheirMessagesAndBadMessagesAreIgnored) {
  const auto observe = [&](bool throws) {
    return Queue->AddMessageObserver<GuildMessage>("guild", [=, this](const auto& messages, auto&) {
      if (throws) throw std::runtime_error("fault of an observer");
      for (const GuildMessage& message : messages) Heard += *message.Message->EventType + " ";
    });
  };
  observe(false).End();
  const Pellix::Subscription observers[] = {observe(true), observe(false)};
  CallTogether({"a", "b"});
  Answer({Entry(0, "{}", R"({"login":[{"message":{"loginTime":77}}],
                             "guild":[{},{"message":{"eventType":"ejected"}}],
                             "keepAlive":[{"message":{"keepAliveTime":1499999990}}]})"),
          Entry(0, "{}", R"({"guild":[3],"login":5,"keepAlive":[{"message":[]}]})")},
         1'500'000'000);
  Pass(19s);
  EXPECT_EQ(Heard, "ejected a:0 b:0 ");
  Pass(1s);
  EXPECT_EQ(Heard, "ejected a:0 b:0 alive ");
  Queue->CallCommand(Command("c"));
  EXPECT_EQ(GetRequest().LastLoginTime, 77);
}

TEST_F(RequestQueueTest, AFailedAccountCreationKeepsTheOldPlayerId) {
  for (const JsonCommandResponse& entry : {Entry(7000), Entry(0, R"({"playerId":"new"})")}) {
    int errors = 0;
    AuthHelper(*Queue).GeneratePlayer([&](const auto& error) { errors += error != nullptr; });
    Answer({entry});
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(Queue->GetPlayerId(), "id");
    EXPECT_TRUE(Queue->IsIdle());
  }
}

}  // namespace
}  // namespace Corvane::Tarvo
