// A new player's first hour, as the tutorial leads him through it.

#include <gtest/gtest.h>

#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr const char* kWithTutorial = "IsTutorialDisabled=false";

TEST(FirstHour, LeadsHome) {
  ScriptedPlayer player({.Settings = {kWithTutorial}});
  player.WaitForStart();
  player.Reach("Stories");
}

}  // namespace
}  // namespace Vantor
