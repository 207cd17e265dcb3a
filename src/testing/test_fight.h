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
  /// Troops that fight beside the team, all at once.
  std::vector<std::string> Troops = {};
  /// Suffix of the names of the fighters' behaviour trees, such as "_hard".
  std::string Skill = "";
};

struct FightSetup {
  FightSide A;
  FightSide B;
  uint32_t Seed = 1;
  std::string Map = "vexpvp1";
  /// Applies to all fighters; the level is high enough for every slot.
  TestFighter Training = {.Level = 10};
  /// Changes the content before anybody reads it.
  std::function<void(ContentDatabase&)> Prepare = {};
};

/// Two sides of AI characters, on a map of the sample game with its objects, but without its own
/// script and without a view. The fight's simulation stays the current one.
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
  /// The program's work between the steps, such as freeing destroyed objects.
  void FinishFrame();
  /// Steps until a side has no hero left, or `GetSeconds` reaches `seconds`. Returns `GetWinner`.
  char Play(int seconds);
  /// 'a' or 'b'; '=' if the last heroes of both have fallen together, and 0 while both stand.
  char GetWinner() const;
  float GetSeconds() const { return static_cast<float>(step_count_ * STEP) / 1000; }

  /// Adds a troop without a player to the side 'a' or 'b'.
  Entity& AddTroop(std::string_view uid, char team, const Vector3& position,
                   std::string_view skill = "");
  /// Side 'a' first, and heroes before troops; then those of `AddTroop`. Removed fighters are null.
  const std::vector<EntityHandle>& GetFighters() const { return fighters_; }
  /// The position, health and behaviour tree of each living fighter.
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
