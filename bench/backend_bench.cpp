/*
 * Measures the backend as a client meets it: single commands, the slow end of their distribution,
 * a crowd, and the frame that takes in a large reply. The first three start a VeteranServices and
 * let ConnectedPlayers post to its address, mostly with SwapTeam as the command. The last needs a
 * whole application, because it times the game's own frame and not the round trip.
 */
#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>
#include <vector>

#include "app/main_scene.h"
#include "backend/args/account_args.h"
#include "backend/args/character_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "backend/results/login_results.h"
#include "camera_input/input_manager.h"
#include "compare.h"
#include "platform/scenes/scene.h"
#include "services/host/services_client.h"
#include "testing/test_application.h"
#include "testing/test_player.h"
#include "testing/test_services.h"

namespace Vantor {
namespace {

/// A player far into the game: each command reads, writes and hashes the large account.
const GrowArgs kVeteran = {
    .Level = 20, .IsRich = true, .HasAllCharacters = true, .HasAllMissions = true, .Rating = 1500};

struct VeteranServices {
  VeteranServices() { Services.Grow(kVeteran); }

  // Declared before Services, whose initializer reads the path; members are also destroyed in
  // reverse order, so the services end before their folder does.
  TemporaryFolder Folder;
  TestServices Services{Folder.GetPath()};
};

// Joins a TestPlayer to a backend: whatever the player sends goes out through Client. The lambda
// in Player holds `this`, so an object must stay where it was built and not be copied or moved.
struct ConnectedPlayer {
  explicit ConnectedPlayer(const TestServices& services) : Client(services.GetAddress()) {}

  /// Throws if the backend refuses.
  void SwapTeam() {
    // Reversed in the local model first, then copied into the arguments: a team of A, B, C is sent
    // as C, B, A. The copy lets args be moved away while the model keeps its list.
    std::ranges::reverse(Player.Model->CharSelection);
    TarvoShared::CharactersSelectArgs args;
    args.Characters = Player.Model->CharSelection;
    if (Player.Send("player.characters.select", std::move(args)).Status != 0) {
      throw Exception("A command has failed");
    }
  }

  ServicesClient Client;
  TestPlayer Player{[this](const std::string& body) { return Client.Post(body).Body; }};
};

Measured Repeating(void (*request)(ConnectedPlayer&)) {
  // The backend and the connection are built before the loop, once per call of the benchmark, so
  // neither is part of the time.
  return [request](benchmark::State& state) {
    const VeteranServices backend;
    ConnectedPlayer player(backend.Services);
    for ([[maybe_unused]] const auto _ : state) request(player);
  };
}

double MeasureSlowCommand() {
  const VeteranServices backend;
  ConnectedPlayer player(backend.Services);
  std::vector<double> times(2000);
  for (double& time : times) {
    const auto start = std::chrono::steady_clock::now();
    player.SwapTeam();
    time = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }
  std::ranges::sort(times);
  // Index 2000 * 99 / 100 = 1980 of the sorted times, so only the 19 after it may be slower. The
  // product must come first, as 99 / 100 alone is 0 in integers.
  return times[times.size() * 99 / 100];
}

/// How long 200 players at once need to log in and send ten commands each, in seconds.
double ServeCrowd() {
  const VeteranServices backend;
  std::atomic<int> failures = 0;
  const auto start = std::chrono::steady_clock::now();
  std::vector<std::jthread> players;
  for (int i = 0; i < 200; i++) {
    players.emplace_back([&] {
      // An exception that leaves a thread's function ends the whole program, so failures are
      // counted here and reported after the threads are joined.
      try {
        ConnectedPlayer player(backend.Services);
        for (int command = 0; command < 10; command++) player.SwapTeam();
      } catch (const std::exception&) {
        failures++;
      }
    });
  }
  // After the joins no thread can change the count or use the backend, and the clock includes the
  // last player's final command.
  for (std::jthread& player : players) player.join();
  if (failures > 0) throw Exception("Not all players were served");
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// CPU seconds of the longest frame that handles a login's reply, which has the whole account.
double MeasureFrameOfReply() {
  TestApplication application({.Arguments = {"bench", "IsViewDisabled=true", "LogLoading=false"},
                               .ShippedFolder = GetSampleContent()});
  // The account grows before the scene loads, so that the game starts with the large one.
  application.GetServices().Grow(kVeteran);
  RegisterScenes();
  Scene::Load("MainScene");
  application.Step();
  if (!application.StepUntil(TestServices::HasGameStarted)) {
    throw Exception("The game does not start");
  }
  TarvoClient& client = *TarvoClient::GetInstance();
  double longest = 0;
  for (int i = 0; i < 50; i++) {
    bool is_answered = false;
    const auto take = [&](CommandCallResult& result) {
      client.UpdatePlayerModel(result.Consume<TarvoShared::LoginResult>()->PlayerModel);
      is_answered = true;
    };
    client.CallCommand(
        client.CreateNewCommand("login", TarvoShared::LoginArgs()).SetCallback(take));
    double frame = 0;
    while (!is_answered && application.GetErrors().empty()) {
      const double start = GetThreadSeconds();
      application.Step();
      // Overwritten by each step: after the loop it holds the last one, in which the answer was
      // taken. Frames that merely waited for the reply are dropped.
      frame = GetThreadSeconds() - start;
    }
    longest = std::max(longest, frame);
  }
  return longest;
}

}  // namespace
}  // namespace Vantor

void Pellix::RegisterBackendBenchmarks() {
  using namespace Vantor;
  Compare("a command with its checksum, there and back",
          Repeating([](ConnectedPlayer& player) { player.SwapTeam(); }), "an empty request",
          Repeating([](ConnectedPlayer& player) { player.Client.Post("batch={}"); }));
  LimitLongest("the slowest of 99 in 100 commands", 5000, MeasureSlowCommand);
  LimitLongest("200 players at once: a login and 10 commands", 5'000'000, ServeCrowd);
  LimitLongest("the longest frame with a reply", 4000, MeasureFrameOfReply);
}
