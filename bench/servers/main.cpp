// Real battle servers under load: "arena_servers 20" runs 20 matches at once, each with two
// simulated devices, and prints the servers' CPU and memory use. "arena_servers 20 PROGRAM"
// measures another build of the game.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <future>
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

/// Sends a random command of a player, mostly an attack.
void Press(ArenaPeer& peer, std::mt19937& random) {
  const InstanceId hero = peer.GetHero();
  const auto say = [&](const char* command) { peer.Order(command, hero, PackedUInt32(1)); };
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
      return peer.Order("WEAPON_RELEASE_COMMAND", hero, PackedUInt32(1), PackedUInt32(0));
    default:
      return peer.Order("WEAPON_ATTACK_COMMAND", hero, PackedUInt32(1), PackedUInt32(1));
  }
}

/// The line with `text` in the output of each server, from `text` on. Servers without such a line
/// are left out.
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

/// Adds up the numbers that follow the text `before`.
double SumUp(const std::vector<std::string>& lines, std::string_view before) {
  double sum = 0;
  for (const std::string& line : lines) {
    const size_t place = line.find(before);
    if (place != std::string::npos) sum += std::atof(line.c_str() + place + before.size());
  }
  return sum;
}

/// The cost on this machine, in percent of a core, of waking up as often as a battle server and
/// doing nothing: a lower bound for a match.
double MeasureIdling(const std::atomic<bool>& is_over) {
  timespec cpu{};
  const Stopwatch watch;
  while (!is_over) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &cpu);
  return (static_cast<double>(cpu.tv_sec) * 1e3 + static_cast<double>(cpu.tv_nsec) * 1e-6) /
         static_cast<double>(watch.GetMilliseconds()) * 100;
}

size_t Count(const std::string& text, std::string_view part) {
  size_t count = 0;
  for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) count++;
  return count;
}

void Play(size_t matches, const std::string& program) {
  const TemporaryFolder folder;
  const TestApplication application;
  TestServices::Options options{.HasTrueClock = true};
  if (!program.empty()) options.Arguments = {"--game", program};
  TestServices services(folder.GetPath(), options);
  services.Grow({.ArenaWins = 10});
  std::vector<std::unique_ptr<ArenaPeer>> peers;
  for (size_t i = 0; i < 2 * matches; i++) peers.push_back(std::make_unique<ArenaPeer>(services));

  std::atomic<bool> has_ended = false;
  std::future<double> idling =
      std::async(std::launch::async, [&has_ended] { return MeasureIdling(has_ended); });
  std::mt19937 random(1);
  const Stopwatch watch;
  constexpr int64_t kLongestMs = 300'000;
  const auto is_over = [&] {
    return FindLines(folder.GetPath(), matches, "The match has cost: ").size() == matches;
  };
  for (int frame = 0; watch.GetMilliseconds() < kLongestMs; frame++) {
    for (const auto& peer : peers) {
      peer->Update();
      if (!peer->HasBegun() || !peer->IsConnected()) continue;
      // The player aims some 15 times a second, and presses something three times.
      if (frame % 3 == 0) peer->LookAt(peer->GetSomePlace(random));
      if (frame % 15 == 0) Press(*peer, random);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    if (frame % 100 == 0 && is_over()) break;
  }
  has_ended = true;
  for (const char* text : {"In room ", "The match has cost: "}) {
    const std::vector<std::string> lines = FindLines(folder.GetPath(), matches, text);
    for (const std::string& line : lines) std::puts(line.c_str());
    std::printf("Together: cpu %.2f s\n", SumUp(lines, "cpu "));
    const double seconds = SumUp(lines, " s in ");
    if (seconds > 0) {
      std::printf("memory %.0f MB\nEach: %.2f %% of a core; waking up as often takes %.2f %%\n",
                  SumUp(lines, "memory "), SumUp(lines, "cpu ") / seconds * 100, idling.get());
    }
  }
  int64_t bytes = 0;
  for (const auto& peer : peers) bytes += peer->GetBytesIn();
  std::printf("%.1f kB/s to each device\n", static_cast<double>(bytes) /
                                                static_cast<double>(watch.GetMilliseconds()) /
                                                static_cast<double>(peers.size()));
  peers.clear();
  const auto count_ended = [&] { return Count(services.GetLog(), "has ended with code 0"); };
  const Stopwatch patience;
  while (count_ended() < matches && patience.GetMilliseconds() < 30'000) {
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  std::printf("%zu of %zu servers have ended well\n", count_ended(), matches);
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Play(static_cast<size_t>(std::max(count > 1 ? std::atoi(arguments[1]) : 1, 1)),
         count > 2 ? arguments[2] : "");
    return 0;
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
