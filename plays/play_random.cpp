// A player who clicks, drags and presses Escape at random. This must never cause an error, make the
// game's account differ from the backend's, or lead to a place from which there is no way home.

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>
#include <vector>

#include "testing/play/random_player.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// Reads an environment variable: VANTOR_RANDOM_FRAMES sets the minimum length of the play, and
/// VANTOR_RANDOM_SEED selects the clicks.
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
  // Goes on for longer if some of these screens are still unseen. Even with the same seed, the
  // clicks can differ, because they also depend on how fast the services answer.
  while (random.GetFrames() < frames || (!unseen.empty() && random.GetFrames() < 20 * frames)) {
    random.Act();
    // Reads the log after each action, because the next one may restart the game and clear the log.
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
