/*
 * Tests the polling for a match through a whole logged-in game that talks to a local server. A
 * test scripts the answers, `Serve` hands them out in the order of the polls, and `Pass` advances
 * the game and returns the polls so far as letters. The handlers write what they hear into
 * `Heard`, so one string shows which of them ran and in what order.
 */
#include "backend/client/connection/matchmaking_controller.h"

#include <gtest/gtest.h>

#include <mutex>

#include "backend/args/arena_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/http_url.h"
#include "backend/client/request_queue.h"
#include "backend/results/battle_results.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/battle_match_manager.h"
#include "player_model/model/player_model.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Vantor {
namespace {

/// A logged-in game. The test chooses the answers to its polls for a match.
struct Matchmaking : testing::Test {
  // The settings must name the test server before frames run, since the client reads them when it
  // asks the director. Without `TarvoRealAuth` the player id serves as the auth key, so no token
  // is requested.
  Matchmaking() {
    Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
    Settings& settings = Settings::GetInstance();
    settings.TarvoServer = Server.GetAddress();
    settings.ClientGaeAuthHeader = "test";
    settings.TarvoRealAuth = false;
    const TarvoClient& client = GameService::Get().TarvoClient.Create();
    EXPECT_TRUE(Game.StepUntil([&] { return client.IsLoggedIn(); }));
  }

  void Serve(TestServer::Connection& connection) {
    using namespace Corvane::Tarvo;
    const std::string& request = connection.GetRequest();
    if (request.starts_with("GET")) return connection.Answer(200, R"({"directorVersion":"1"})");
    const std::string batch =
        RequestUtils::UnescapeDataString(request.substr(request.find("batch=") + 6));
    // Reading one command is enough here, because the client flushes its queue before it adds a
    // poll.
    const JsonCommand command =
        TypeSerializer::DeserializeFromString<JsonRequest>(batch).Commands->at(0);
    // Does for creating the account and for the login. The rating is not 0, as the client logs an
    // error for that.
    std::string result = R"({"playerId":"id","secret":"s","playerModel":{"arena":{"rating":1}}})";
    if (command.Action == "player.findMatch") {
      const std::lock_guard lock(Mutex);
      const auto args = TypeSerializer::FromInternalRep<TarvoShared::FindMatchArgs>(
          std::get<JsonText>(command.Args));
      // The number of earlier polls is the index: the first poll finds `Polls` empty and gets
      // `Answers[0]`. So the letter must be appended afterwards.
      result = Answers.at(Polls.size());
      Polls += args.ShouldCancel ? 'c' : 'p';
    }
    connection.Answer(200,
                      Format(R"({{"serverTimestamp":1,"data":[{{"requestId":{0},"result":{1}}}]}})",
                             command.RequestId, result));
  }

  void Search(std::vector<std::string> answers) {
    const std::lock_guard lock(Mutex);
    Answers = std::move(answers);
    Polls = Heard = "";
    Controller = std::make_shared<MatchmakingController>(MatchmakingController::Search{
        .OnMatch = [this](const auto& match) { Heard += *match.RoomId; },
        .OnGetMatchResult = [this](const auto& answer) { Heard += std::to_string(answer.Count); }});
    Controller->FindMatch();
  }
  /// Steps the game. Returns the answered polls so far: "c" for one that cancels, else "p".
  std::string Pass(double seconds) {
    Game.Step(seconds);
    const auto queue = GameService::Get().TarvoClient->GetRequestQueue();
    // Waits until the reply to a poll sent in this step has been handled, since the next poll is
    // timed from it.
    EXPECT_TRUE(Game.StepUntil([&] { return queue->IsIdle(); }, 0));
    const std::lock_guard lock(Mutex);
    return Polls;
  }

  std::mutex Mutex;
  std::vector<std::string> Answers;
  std::string Polls;
  // Declared after the mutex and the strings that `Serve` uses, so it is destroyed before them.
  TestServer Server{std::bind_front(&Matchmaking::Serve, this)};
  TestFramework Game;
  std::string Heard;
  std::shared_ptr<MatchmakingController> Controller;
};

// The first answer comes at 0.01 seconds, so the second poll is due at 1.01 and not yet at 1.00.
// The answer "null" neither ends the search nor reaches a handler. After the room, `Cleanup` still
// sends a cancelling poll, but the room "late" is not reported.
TEST_F(Matchmaking, PollsEachSecondUntilTheBackendNamesARoom) {
  Search({R"({"Count":1})", "null", R"({"RoomId":"room","PlayerModel":{"arena":{"rating":9}}})",
          R"({"RoomId":"late"})"});
  EXPECT_EQ(Pass(0.01), "p");
  EXPECT_EQ(Pass(0.99), "p");
  EXPECT_EQ(Pass(0.01), "pp");
  EXPECT_EQ(Pass(1), "ppp");
  EXPECT_EQ(Pass(5), "ppp");
  EXPECT_EQ(GameService::Get().TarvoClient->GetPlayerModel()->Arena->GetRating(), 9);
  Controller->Cleanup();
  EXPECT_EQ(Pass(5), "pppc");
  EXPECT_EQ(Heard, "1room");
}

TEST_F(Matchmaking, StopsWhenTheBackendEndsTheSearchAndMayOutliveTheClient) {
  for (const char* end : {R"({"Count":2,"WasCancelled":true})", R"({"Count":2,"WaitTime":5})"}) {
    Search({R"({"Count":1})", end});
    EXPECT_EQ(Pass(0.01), "p");
    // Drops the test's own reference first, so what remains of the search must keep the controller
    // alive.
    std::exchange(Controller, nullptr)->Cancel();
    EXPECT_EQ(Pass(1), "pc");
    EXPECT_EQ(Pass(5), "pc");
    EXPECT_EQ(Heard, "12");
  }
  // The script is empty, as no poll is expected once the client is gone.
  Search({});
  GameService::Get().TarvoClient.Reset();
  Controller->Cleanup();
  Game.Step(1);
  EXPECT_TRUE(Game.GetErrors().empty());
}

// `Polls` is not reset between the two searches, so a third poll would get the room "late". The
// test holds the match info itself and can check that it still has the room "r" after the manager
// is gone.
TEST_F(Matchmaking, StoresTheFoundMatchUnlessItsManagerIsDestroyed) {
  Answers = {R"({"Count":1})", R"({"RoomId":"r","Token":"t","IsBotMatch":true,"BotLevel":3})",
             R"({"RoomId":"late"})"};
  auto manager = std::make_shared<BattleMatchManager>();
  const std::shared_ptr<BattleMatchInfo> match = manager->GetMatchInfo();
  const auto search = [&] {
    manager->StartSearch([this] { Heard += "match"; }, [this](const auto&) { Heard += "wait "; },
                         {"charRook"}, "squad_geese", "map_lock");
  };
  search();
  for (int second = 0; second < 4; second++) Pass(1);
  search();
  manager.reset();
  for (int second = 0; second < 2; second++) Pass(1);
  EXPECT_EQ(Heard, "wait match");
  EXPECT_EQ(Format("{0} {1} {2} {3} {4}", match->Room, match->Token, match->MapId,
                   match->IsBotMatch, match->BotLevel),
            "r t map_lock True 3");
}

}  // namespace
}  // namespace Vantor
