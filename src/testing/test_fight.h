#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "battle/flow/battle_sim.h"
#include "core/host/service.h"
#include "platform/math/vector.h"
#include "testing/test_framework.h"
#include "testing/test_world.h"

namespace Vantor {

struct FightSide {
  /// The tag team, as rows of the sheet `Characters`. Without heroes the side has no troops either.
  std::vector<std::string> Heroes;
  /// Rows of the sheet `Characters`: troops that fight beside the heroes from the start.
  std::vector<std::string> Troops = {};
  /// Suffix of the names of the fighters' behaviour trees, such as "_hard".
  std::string Skill = "";
};

struct FightSetup {
  FightSide A;
  FightSide B;
  uint32_t Seed = 1;
  std::string Map = "vexpvp1";
  /// The level, rank and upgrades of all fighters. At level 10, every slot is open.
  TestFighter Training = {.Level = 10};
  /// Called before the fight is set up, and may change the content.
  std::function<void(ContentDatabase&)> Prepare = {};
};

/// Two sides of AI characters that fight on a map of the sample game, with the map's objects but
/// without its script, and without a view. The fight's simulation stays the current one.
class TestFight {
 public:
  static constexpr uint32_t STEP = 50;

  /// Twelve fighters at once, among them one of each hero.
  static FightSetup GetBrawl();

  explicit TestFight(const FightSetup& setup);
  ~TestFight();

  void Step(int steps = 1);
  /// Like `Step`, but heals everybody before each step, so that the fight never ends.
  void StepUndying(int steps = 1);
  /// Runs a frame of the program, which for instance frees destroyed objects.
  void FinishFrame();
  /// Steps until a side has no hero left, or `GetSeconds` reaches `seconds`. Returns `GetWinner`.
  char Play(int seconds);
  /// 'a' or 'b'; '=' if both sides have lost all heroes, and 0 while both have living ones.
  char GetWinner() const;
  float GetSeconds() const { return static_cast<float>(step_count_ * STEP) / 1000; }

  /// Adds a troop to the side 'a' or 'b'. `skill`: see `FightSide::Skill`.
  Entity& AddTroop(std::string_view uid, char team, const Vector3& position,
                   std::string_view skill = "");
  /// Heroes and troops of 'a', then of 'b', then those of `AddTroop`. Removed fighters are null.
  const std::vector<EntityHandle>& GetFighters() const { return fighters_; }
  /// The position, health and behaviour tree of each living fighter who isn't benched.
  std::string Describe() const;

  const std::vector<std::string>& GetErrors() const { return framework_.GetErrors(); }
  const std::vector<std::string>& GetWarnings() const { return framework_.GetWarnings(); }

 private:
  void AddSide(const FightSide& side, char team);

  TestFramework framework_;
  SimScope scope_{false};
  const TestFighter training_;
  std::optional<BattleSim> battle_;
  std::vector<EntityHandle> fighters_;
  uint32_t step_count_ = 0;
};

}  // namespace Vantor
