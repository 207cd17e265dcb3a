#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class CampaignBattleManager;
class ScriptedPlayer;
struct TagTeamInfo;

/// While this object exists, it plays the battles of a game that has started. Before each step, it
/// gives the hero the orders that a player's fingers would: it aims perfectly, ducks while the
/// weapon cools, uses abilities, swaps when the hero is hurt, and turns wheels.
class MissionPilot {
 public:
  /// Seconds; longer than any mission takes.
  static constexpr double LONGEST_MISSION = 600;
  static constexpr const char* CONTINUE_BUTTON = "ui_battle_end_pve/BtnContinueTemplate";
  static constexpr const char* ARENA_CONTINUE_BUTTON = "ui_battle_end_pvp/BtnContinueTemplate";

  explicit MissionPilot(ScriptedPlayer& player);

  /// Starts a mission like the button on its page, by default with two heroes of a new account.
  static void Start(std::string_view mission_uid,
                    const std::vector<std::string>& heroes = {"charRook", "charEmber"});
  /// Wins a mission without playing it.
  static void Win(std::string_view mission_uid, int stars = 3);
  static void WinFirstStory(int stars = 3);
  /// Waits until the first enemy or troop has spawned.
  void WaitUntilFighting();
  void WaitUntilDecided();
  /// Closes the results, if there are any, and waits until the player is at home.
  void WaitUntilHome(std::string_view continue_button = CONTINUE_BUTTON);

  /// From now on the hero waits in his cover.
  void Rest();

  /// The manager of the running mission, or of the last one.
  static CampaignBattleManager& GetBattle();

  /// If false, the pilot only closes the briefing, and the hero does nothing.
  bool IsFlying = true;
  /// If false, the hero neither rests in cover nor swaps nor uses his ability, like a beginner.
  bool IsCareful = true;

 private:
  void Act();
  static bool TrySwap(Entity& hero, TagTeamInfo& team);
  static bool KeepsTurningWheel(Entity& hero);
  /// The best point to shoot at among those that the hero can hit from his position.
  static std::optional<Vector3> FindTarget(const Entity& hero);
  void Shoot(Entity& hero) const;
  void Sidestep(Entity& hero);

  ScriptedPlayer& player_;
  SimTimer steps_;
  int briefing_steps_ = 0;
  int steps_without_target_ = 0;
  bool goes_left_ = false;
};

}  // namespace Vantor
