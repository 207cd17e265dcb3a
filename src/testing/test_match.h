#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/flow/battle_sim.h"
#include "game/event_observers.h"
#include "network/replication/network_manager.h"
#include "network/replication/network_systems.h"
#include "testing/test_framework.h"
#include "testing/test_room.h"

namespace Vantor {

class MapDatabase;

struct TestMatchSetup {
  // Rows of the sheet `Characters`. The first hero of each tag team is active at the start.

  /// The heroes of the player on the simulated device.
  std::vector<std::string> Heroes = {"charRook"};
  /// The opposing heroes, whom no client controls. Without `HasRules`, they start on the same side
  /// of the map as the player's heroes.
  std::vector<std::string> Enemies = {"charEmber"};
  /// Troops on both sides, controlled by their own AI.
  std::vector<std::string> Troops = {};
  TestLine Line = {};
  std::string Map = "vexpvp1";
  /// Whether the map's script runs the match by the arena's rules, with troops, clock and score,
  /// and each team starts on its own side of the map.
  bool HasRules = false;
};

/// The simulations of a server and a device in one process, connected by `TestMatchSetup::Line`.
class TestMatch {
 public:
  static constexpr uint32_t STEP = 50;
  static constexpr float SECONDS = 0.05F;
  /// The level of the heroes and of `TestMatchSetup::Troops`.
  static constexpr int LEVEL = 10;

  explicit TestMatch(const TestMatchSetup& setup = {});
  ~TestMatch();

  /// Steps both simulations, and runs a frame of the device after each step.
  void Step(int steps = 1);
  // `Step` calls both functions, and advances the room's clock between the two calls.
  void StepServer();
  void StepDevice();
  /// Like `Step`, but at real frame rates: the device has 60 frames a second and the server ten, in
  /// each of which it receives packets, makes two steps and sends.
  void StepInFrames();
  /// Lets AIs control the heroes in play, and makes all present characters immortal.
  void StartBrawl();

  /// The hero that the player controls on his device; null before he has one.
  Entity* GetHero() const;
  /// The other simulation's entity with the same network id.
  Entity& GetServerCopy(const Entity& on_client) const;
  Entity& GetClientCopy(const Entity& on_server) const;
  /// The server's entity of the enemy hero in play.
  Entity& GetEnemy() const;
  /// Differences between the heroes of the two simulations; empty if they agree.
  std::string Compare() const;

  /// Calls `call` with the server's simulation as the current one.
  template <class Call>
  decltype(auto) OnServer(Call&& call) const {
    const SimScope scope(true);
    return call();
  }
  TestRoom& GetRoom() { return room_; }
  NetworkManager& GetManager() const;
  /// The hero in play of the player 0 or 1, in the current simulation; null before he has spawned.
  static Entity* FindHero(int player_number);
  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }
  const std::vector<std::string>& GetWarnings() const { return framework_.GetWarnings(); }

 private:
  class Manager;
  struct Side {
    std::optional<BattleSim> Battle;
    std::optional<NetworkSimSystem> Network;
  };

  /// A frame of the device, perhaps with a step of its simulation.
  void StepClient(bool has_step, float seconds);
  void LoadSide(bool is_server, const MapDatabase& map);
  /// Ends the match when the map's script reports the end, as the battle manager would.
  void EndWithScript();
  /// `conn`: the connection of the player who controls the team, or null.
  Entity& SpawnTeam(const std::vector<std::string>& uids, char team,
                    const NetworkManager::Connection& conn);
  Entity& SpawnHero(std::string_view uid, char team, const NetworkManager::Connection& conn);
  void SpawnTroop(std::string_view uid, char team);

  TestFramework framework_;
  TestRoom room_;
  std::array<Side, 2> sides_;  // The client's and the server's.
  NetworkTrueSystem frames_;
  std::unique_ptr<Manager> manager_;
  std::vector<std::string> heroes_;
  const bool has_rules_;
  /// Counts the frames of `StepInFrames`.
  uint32_t frame_;
  /// The player entity that owns the enemies' team.
  EntityHandle enemies_;
  EventObservers script_events_;
};

}  // namespace Vantor
