// Real battle servers under load: "arena_servers 20" plays as many matches at once, each of two
// devices without a game, and tells what the servers have cost.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <random>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "platform/system/files.h"
#include "testing/arena_peer.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace {

using namespace Vantor;

/// What a player does who is busy all the time.
void Act(ArenaPeer& peer, std::mt19937& random) {
  const InstanceId hero = peer.GetHero();
  const auto say = [&](const char* command) { peer.Order(command, hero, PackedUInt32(1)); };
  peer.Order("LOOK_COMMAND", hero, Vector3{0, 1.7F, 0}, peer.GetSomePlace(random));
  switch (random() % 20) {
    case 0:
      return say("TRANSITION_TO_IDLE_COMMAND");
    case 1:
      return peer.Order("SWAP_COMMAND", hero, static_cast<int32_t>(random() % 3));
    case 2:
      return say("ABILITY_COMMAND");
    case 3:
      return say("TRANSITION_TO_READY_COMMAND");
    case 4:
      return say("WEAPON_RELEASE_COMMAND");
    default:
      return peer.Order("WEAPON_ATTACK_COMMAND", hero, PackedUInt32(1), PackedUInt32(1));
  }
}

/// From the last match of each server.
std::vector<std::string> FindLines(const std::string& folder, size_t servers,
                                   const std::string& text) {
  std::vector<std::string> lines;
  for (size_t i = 1; i <= servers; i++) {
    const std::string path = Format("{0}/battles/{1}/output", folder, i);
    if (!Files::Exists(path)) continue;
    const std::string output(AsText(Files::ReadAll(path)));
    const size_t start = output.find(text);
    if (start != std::string::npos) {
      lines.push_back(output.substr(start, output.find('\n', start) - start));
    }
  }
  return lines;
}

double SumUpCpu(const std::vector<std::string>& lines) {
  constexpr std::string_view kBefore = "cpu ";
  double seconds = 0;
  for (const std::string& line : lines) {
    seconds += std::atof(line.c_str() + line.find(kBefore) + kBefore.size());
  }
  return seconds;
}

void Play(size_t matches) {
  const TemporaryFolder folder;
  const TestApplication application;
  TestServices services(folder.GetPath(), {.HasTrueClock = true});
  services.Grow({.ArenaWins = 10});
  std::vector<std::unique_ptr<ArenaPeer>> peers;
  for (size_t i = 0; i < 2 * matches; i++) peers.push_back(std::make_unique<ArenaPeer>(services));

  std::mt19937 random(1);
  const Stopwatch watch;
  constexpr int64_t kLongestMs = 300'000;
  const auto is_over = [&] {
    return FindLines(folder.GetPath(), matches, "The match has cost: ").size() == matches;
  };
  for (int frame = 0; watch.GetMilliseconds() < kLongestMs; frame++) {
    for (const auto& peer : peers) {
      peer->Update();
      if (peer->HasBegun() && peer->IsConnected() && frame % 5 == 0) Act(*peer, random);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    if (frame % 100 == 0 && is_over()) break;
  }
  for (const char* text : {"In room ", "The match has cost: "}) {
    const std::vector<std::string> lines = FindLines(folder.GetPath(), matches, text);
    for (const std::string& line : lines) std::puts(line.c_str());
    std::printf("Together: cpu %.2f s\n", SumUpCpu(lines));
  }
  int64_t bytes = 0;
  for (const auto& peer : peers) bytes += peer->GetBytesIn();
  std::printf("%.1f kB/s to each device\n", static_cast<double>(bytes) /
                                                static_cast<double>(watch.GetMilliseconds()) /
                                                static_cast<double>(peers.size()));
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Play(static_cast<size_t>(std::max(count > 1 ? std::atoi(arguments[1]) : 1, 1)));
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
