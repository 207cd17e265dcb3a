// A player who clicks, drags and presses Escape without any plan. Nothing that he does may lead to
// an error, an account that the backend refuses, or a place from which he cannot come home.

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>
#include <vector>

#include "testing/play/random_player.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// VANTOR_RANDOM_FRAMES sets the length of the play, VANTOR_RANDOM_SEED the clicks.
int GetNumber(const char* variable, int fallback) {
  const char* value = std::getenv(variable);
  return value ? std::atoi(value) : fallback;
}

TEST(RandomPlayer, CausesNoErrorsAndCanAlwaysReturnHome) {
  const int frames = GetNumber("VANTOR_RANDOM_FRAMES", 3000);
  const int seed = GetNumber("VANTOR_RANDOM_SEED", 1);
  ScriptedPlayer player({.TakesPictures = false, .IsGreeted = true});
  player.GetServices().Grow({.Level = 12,
                             .IsRich = true,
                             .HasAllCharacters = true,
                             .CharacterLevel = 12,
                             .HasAllMissions = true,
                             .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  RandomPlayer random(player, seed);
  std::vector<std::string> unseen = {"ui_campaign", "ui_shop_popup", "ui_mission_select"};
  // The time at which the services answer influences the clicks, so the same seed does not always
  // reach the same screens.
  while (random.GetFrames() < frames || (!unseen.empty() && random.GetFrames() < 20 * frames)) {
    random.Act();
    // The player may quit next, which clears the log.
    std::erase_if(unseen, [&](const std::string& screen) {
      return player.HasLogged(Format("UIScreenOpened:{0}", screen));
    });
  }
  random.GoHome();
  player.WaitForBackend();
  EXPECT_FALSE(player.HasLogged("Status: 8000"));
  EXPECT_TRUE(unseen.empty()) << "he got nowhere";
}

}  // namespace
}  // namespace Vantor
