// A player who clicks, drags and presses Escape without any plan. Nothing that he does may lead to
// an error, an account that the backend refuses, or a place from which he cannot come home.

#include <gtest/gtest.h>

#include <cstdlib>
#include <random>

#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "screens/home/home_menus_manager.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/play/sight.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

/// VANTOR_RANDOM_FRAMES asks for a longer play, and VANTOR_RANDOM_SEED for another one.
int GetNumber(const char* variable, int fallback) {
  const char* value = std::getenv(variable);
  return value ? std::atoi(value) : fallback;
}

class RandomPlayer {
 public:
  RandomPlayer(ScriptedPlayer& player, uint32_t seed) : player_(player), random_(seed) {}

  /// One thing, and the frames that it takes.
  void Act() {
    const int dice = Draw(100);
    if (dice < 70) {
      ClickAnyButton();
    } else if (dice < 85) {
      player_.ClickAt(DrawPlace());
    } else if (dice < 92) {
      player_.DragBetween(DrawPlace(), DrawPlace());
    } else {
      player_.Press(KeyCode::ESCAPE);
    }
    const int rest = Draw(12);
    for (int i = 0; i < rest; i++) player_.Step();
    // A click takes two frames, and all else no less.
    frames_ += rest + 2;
  }
  int GetFrames() const { return frames_; }

  /// As somebody does who has lost his way: back, out of the battle, and yes to all questions.
  void GoHome() {
    MissionPilot pilot(player_);
    for (int i = 0; i < 400 && !IsHome(); i++) {
      for (const char* way : {"ui_dialog_nav_top/HomeButton", "ui_template_popup/CloseButton",
                              "ui_battle_end_pve/BtnContinueTemplate",
                              "ui_battle_end_pvp/BtnContinueTemplate", "CONTINUE", "Continue"}) {
        if (TryClick(way)) break;
      }
      if (i % 10 == 9) player_.Press(KeyCode::ESCAPE);
      player_.Pass(1);
    }
    if (!IsHome()) player_.Fail("The home is out of reach");
  }

 private:
  int Draw(size_t count) { return static_cast<int>(random_() % count); }
  Vector2 DrawPlace() { return {static_cast<float>(Draw(1334)), static_cast<float>(Draw(750))}; }

  static bool IsHome() {
    const Sight sight;
    std::string why_not;
    const auto button = sight.Find("ui_main_menu/campaign");
    return button && Sight::FindTouchPoint(*button, why_not);
  }

  bool TryClick(std::string_view path) {
    std::string why_not;
    const Sight sight;
    const auto thing = sight.Find(path);
    const auto place = thing ? Sight::FindTouchPoint(*thing, why_not) : std::nullopt;
    if (place) player_.ClickAt(*place);
    return place.has_value();
  }

  void ClickAnyButton() {
    std::vector<Ref<VantorButton>> buttons;
    Scene::FindAll(buttons);
    // Most of them are hidden.
    for (int tries = 0; tries < 20 && !buttons.empty(); tries++) {
      if (TryClick(buttons[Draw(buttons.size())]->GetObject()->GetName())) return;
    }
  }

  ScriptedPlayer& player_;
  std::mt19937 random_;
  int frames_ = 0;
};

TEST(RandomPlayer, FindsNoWayThatHurtsTheGameOrEndsAnywhere) {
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
  while (random.GetFrames() < frames) {
    random.Act();
    if (!Application::IsQuitRequested()) continue;
    player.Quit();
    player.Launch();
    player.WaitForStart();
  }
  random.GoHome();
  player.WaitForBackend();
  EXPECT_FALSE(player.HasLogged("8000"));
  for (const char* screen : {"ui_campaign", "ui_shop_popup", "ui_mission_select"}) {
    EXPECT_TRUE(player.HasLogged(Format("UIScreenOpened:{0}", screen))) << "he got nowhere";
  }
}

}  // namespace
}  // namespace Vantor
