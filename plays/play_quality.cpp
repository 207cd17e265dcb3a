// The offer of simpler graphics at the start, after a battle that was too slow.

#include <gtest/gtest.h>

#include "camera_input/rendering/rendering_manager.h"
#include "camera_input/rendering/rendering_utils.h"
#include "content/configs/pref_constants.h"
#include "game/game_service.h"
#include "platform/system/preferences.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

void RelaunchAfterASlowBattle(ScriptedPlayer& player) {
  Preferences::SetInt(PrefConstants::PREF_RESET_QUALITY_SETTINGS, 1);
  player.Quit();
  player.Launch();
}

TEST(Quality, IsOnlyLoweredIfThePlayerAgrees) {
  ScriptedPlayer player;
  player.WaitForStart();
  GameService::GetView().RenderingManager->SetRenderQualityTierSetting(3);

  RelaunchAfterASlowBattle(player);
  player.WaitToSee("It stutters");
  player.Look("offer", 0.5);
  player.Click("Yes");
  player.WaitForStart();
  EXPECT_EQ(RenderingManager::GetRenderQualityTierSetting(), 2);
  EXPECT_FALSE(Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS));

  RelaunchAfterASlowBattle(player);
  player.WaitForStart();
  EXPECT_TRUE(Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS)) << "it is put off";

  RenderingUtils::ClearQualityAdjustmentTime();
  RelaunchAfterASlowBattle(player);
  player.Click("No");
  player.WaitForStart();

  RenderingUtils::ClearQualityAdjustmentTime();
  RelaunchAfterASlowBattle(player);
  player.WaitForStart();
  EXPECT_EQ(RenderingManager::GetRenderQualityTierSetting(), 2);
}

}  // namespace
}  // namespace Vantor
