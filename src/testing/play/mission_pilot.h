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

/// Plays the battles of a game that has started, for as long as it lives. It gives the hero the
/// orders that a player's fingers would, one set before each step: it aims without fail, ducks
/// while the weapon cools, uses abilities, swaps when it is hurt, and turns wheels.
///
///     MissionPilot pilot(player);
///     pilot.Start("mission_bell_1");
///     pilot.WaitUntilHome();
class MissionPilot {
 public:
  /// Seconds that no mission takes.
  static constexpr double LONGEST_MISSION = 600;
  static constexpr const char* CONTINUE_BUTTON = "ui_battle_end_pve/BtnContinueTemplate";
  static constexpr const char* ARENA_CONTINUE_BUTTON = "ui_battle_end_pvp/BtnContinueTemplate";

  explicit MissionPilot(ScriptedPlayer& player);

  /// As the button of a mission's details does, with the heroes that a new account has.
  static void Start(std::string_view mission_uid,
                    const std::vector<std::string>& heroes = {"charRook", "charEmber"});
  /// Without playing it.
  static void Win(std::string_view mission_uid, int stars = 3);
  static void WinFirstStory(int stars = 3);
  /// Until the briefing is over, and the first enemy is there.
  void WaitUntilFighting();
  void WaitUntilDecided();
  /// Clicks the results away, and waits until the mission has been left and the player can act
  /// again.
  void WaitUntilHome(std::string_view continue_button = CONTINUE_BUTTON);

  /// From now on the hero waits in his cover.
  void Rest();

  /// The manager of the running mission, or of the last one.
  static CampaignBattleManager& GetBattle();

  /// Off: the hero is left alone, and only the briefing is answered.
  bool IsFlying = true;
  /// Off: the hero stands in the open and only shoots, as a beginner does.
  bool IsCareful = true;

 private:
  void Act();
  static bool TrySwap(Entity& hero, TagTeamInfo& team);
  static bool KeepsTurningWheel(Entity& hero);
  /// The middle of the best thing that he can hit from where he stands.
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
