// Tests of screens, such as the title, alerts and popups.

#include <gtest/gtest.h>

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "game/game_service.h"
#include "game/game_view.h"
#include "platform/input/key_code.h"
#include "platform/rendering/screen.h"
#include "platform/system/clock.h"
#include "platform/system/memory.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/character_stats.h"
#include "screens/base/alert_screen.h"
#include "screens/base/choice_popups.h"
#include "screens/base/info_popups.h"
#include "screens/base/loading_screens.h"
#include "screens/hub/main_menu_screen.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "ui/framework/controls/geometry_manipulation_control.h"
#include "ui/framework/element_factory.h"
#include "ui/widgets/ui_utils.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {
namespace {

/// Completes the last of the first tutorials. Until then, the game asks nobody for a rating.
void FinishTheFirstSteps(ScriptedPlayer& player) {
  // Call this before waiting for the home screen, so that the account has the tutorial behind it
  // when the game starts.
  player.GetServices().Grow({.Tutorials = {{"Script_tutorial_fue_arena2"}}});
}

void WaitForTheHome(ScriptedPlayer& player) {
  // The start can be over while the title still covers the home screen, so a click right after
  // `WaitForStart` might not reach its buttons. The extra 1.5 seconds let the home screen settle.
  // Tests also call this again after a reload.
  player.WaitForStart();
  player.WaitFor("the title to go",
                 [] { return !Service::GetScreenManager().GetScreen<TitleScreen>(); });
  player.Pass(1.5);
}

TEST(Screens, TheTitleShowsTheProgressOfTheStart) {
  ScriptedPlayer player;
  // `std::stoi` reads the leading digits and ignores what follows, but it throws if the label does
  // not start with a number.
  const auto read_percent = [&] { return std::stoi(player.Read("ui_title/LoadingLabel")); };
  const int first = read_percent();
  // Progress is measured from the first reading, whatever that is: from 10, the label must reach
  // at least 31.
  player.WaitFor("the bar to move", [&] { return read_percent() > first + 20; });
  player.Look("title");
  WaitForTheHome(player);
  EXPECT_FALSE(player.Sees("ui_title"));
}

TEST(Screens, TheGameStartsOnceTheBackendAnswers) {
  ScriptedPlayer player;
  // The backend has to be gone before the start, so that the very first requests fail.
  player.GetServices().Kill();
  player.Allow("Batch request error");
  player.WaitToSee("Nobody answers");
  // The alert cannot be dismissed with the back button, since there is no game behind it yet.
  player.Press(KeyCode::ESCAPE);
  player.Look("alert", 1);
  EXPECT_TRUE(player.Sees("Nobody answers"));

  // Nothing is clicked from here on. The game has to retry by itself, remove the alert and accept
  // input again.
  player.GetServices().Restart();
  WaitForTheHome(player);
  EXPECT_FALSE(player.Sees("Nobody answers"));
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
}

TEST(Screens, TheBackButtonAsksBeforeTheGameEnds) {
  ScriptedPlayer player;
  WaitForTheHome(player);
  // Both keys must decline. RETURN is included because a dialog that took it as "yes" would end
  // the game.
  for (const int key : {KeyCode::ESCAPE, KeyCode::RETURN}) {
    player.Press(KeyCode::ESCAPE);
    player.Reach("btn_no");
    player.Look("quit");
    player.Press(key);
    // Negating the "or" demands both: the dialog is closed and no quit was requested.
    EXPECT_FALSE(player.Sees("ui_generic_alert") || Application::IsQuitRequested());
  }

  player.Press(KeyCode::ESCAPE);
  // The window changes while the dialog is open, so its button has to be reachable in the new
  // layout without reopening it.
  Screen::RequestResolution(900, 700);
  player.Reach("btn_yes");
  player.Look("quit_in_a_narrow_window");
  player.Click("btn_yes");
  EXPECT_TRUE(Application::IsQuitRequested());
}

TEST(Screens, TheGameAdaptsToAnyShapeOfItsWindow) {
  ScriptedPlayer player;
  WaitForTheHome(player);
  // At the lowest quality, large windows have a reduced resolution.
  GameService::GetView().RenderingManager->SetRenderQualityTierSetting(0);
  const auto home = Service::GetScreenManager().GetScreen<MainMenuScreen>();
  const IElement& button = home->GetElements().GetSettingsButton();
  Ref<SceneObject> effect;
  // The effect loads later, and the callback stores its object in `effect`. The positions below
  // can be compared only once that is set.
  GameService::Get().UIVfxManager->AddVfxElement(
      *home, "vfx_ui_character_select_fatigue_01", home->GetElements().GetSettingsButton(),
      {.OnLoaded = [&](UIVfxElement& loaded) { effect = loaded.GetVfxSceneObject(); }});
  player.WaitFor("the effect", [&] { return effect != nullptr; });
  const CameraManager& cameras = *GameService::Get().CameraManager;
  struct Case {
    int Width;
    int Height;
    int PictureWidth;
    int PictureHeight;
  };
  // The picture is reduced until its shorter side is 640. For 2600 x 800 the factor is 640 / 800 =
  // 0.8, which gives 2080 x 640; upright, 800 x 1280 becomes 640 x 1024. A side of 360 is already
  // below the limit, so the first case stays as it is.
  for (const Case& c :
       {Case{640, 360, 640, 360}, Case{2600, 800, 2080, 640}, Case{800, 1280, 640, 1024}}) {
    Screen::Resize(c.Width, c.Height);
    // Opening and closing the settings proves that clicks still land on the buttons in this shape.
    player.Click("ui_main_menu/SettingsButton");
    player.Look(Format("{0} wide", c.Width), 1);
    player.Click("ui_template_popup/CloseButton");
    EXPECT_EQ(Screen::GetWidth(), c.PictureWidth);
    EXPECT_EQ(Screen::GetHeight(), c.PictureHeight);
    // Effect and button are drawn by different cameras, so their world positions cannot be
    // compared directly. Each is projected by its own camera, and the results may differ by one
    // pixel.
    const Vector3 place = cameras.VfxUICamera.GetCam()->WorldToScreenPoint(effect->GetPosition());
    const Vector3 wanted =
        cameras.MainUICamera.GetCam()->WorldToScreenPoint(button.GetWorldPosition());
    EXPECT_NEAR(place.X, wanted.X, 1);
    EXPECT_NEAR(place.Y, wanted.Y, 1);
  }
}

TEST(Screens, TheBackButtonPausesABattleAndAsksBeforeLeavingIt) {
  ScriptedPlayer player({.TakesPictures = false});
  FinishTheFirstSteps(player);
  WaitForTheHome(player);
  MissionPilot pilot(player);
  MissionPilot::Start("mission_bell_1");
  pilot.WaitUntilFighting();
  pilot.IsFlying = false;
  // The order matters: "no" returns to the battle, so that it can be paused a second time, while
  // "yes" leaves it. Time must run again after either answer, or the way home would stand still.
  for (const char* answer : {"btn_no", "btn_yes"}) {
    player.Press(KeyCode::ESCAPE);
    player.Reach(answer);
    EXPECT_EQ(Clock::GetTimeScale(), 0);
    player.Click(answer);
    EXPECT_GT(Clock::GetTimeScale(), 0);
  }
  pilot.WaitUntilHome();
  // Leaving a battle uses the same buttons as quitting the game, but must not end the application.
  EXPECT_FALSE(Application::IsQuitRequested());
}

TEST(Screens, PopupsShowInformationAndAskForARating) {
  ScriptedPlayer player;
  FinishTheFirstSteps(player);
  WaitForTheHome(player);
  const AtlasHold icons =
      GameService::Get().AtlasManager->LoadAtlas(AtlasName::SHARED_UNCOMPRESSED);
  // Without this wait, the pictures could be taken before the icons are there.
  player.WaitFor("the icons", [&] { return icons.IsLoaded(); });
  // One popup serves both rounds, so the second also shows that `Setup` replaces the earlier text.
  const OwnedScreen<InfoPopupScreen> info = CreateScreen<InfoPopupScreen>();
  for (const char* icon : {InfoPopupScreen::XP_ICON_NAME, InfoPopupScreen::DATATAPE_ICON_NAME}) {
    info->Setup("Title", Format("All about {0}", icon), icon);
    info->Open(ScreenMode::Popup);
    EXPECT_EQ(player.Read("ui_dialog_info/DescriptionLabel"), Format("All about {0}", icon));
    player.Reach("ui_template_popup/CloseButton");
    player.Look(icon);
    player.Click("ui_template_popup/CloseButton");
  }

  // Closing the popup does not count as an answer.
  int refusals = 0;
  // "Yes" has to come last, because afterwards the game may not ask again and the store address
  // stays in the log. `refusals` runs 0, 1, 1 over the three rounds.
  for (const char* answer : {"ui_template_popup/CloseButton", "ui_rate_this_game/BtnNoTemplate",
                             "ui_rate_this_game/BtnYesTemplate"}) {
    const bool is_yes = std::string_view(answer).ends_with("YesTemplate");
    const bool is_no = std::string_view(answer).ends_with("NoTemplate");
    const Ref<RateGamePopupScreen> rating = CreateScreen<RateGamePopupScreen>(true);
    rating->Open(ScreenMode::Popup);
    player.Click(answer);
    player.WaitForBackend();
    // `rating` is const and is not reset here, so it turns false only because the answered popup
    // has been destroyed.
    EXPECT_FALSE(rating);
    refusals += is_no ? 1 : 0;
    EXPECT_EQ(PlayerMetaUtils::GetPlayer()->TimesAskedToRateGameSinceLastYear, refusals);
    EXPECT_EQ(PlayerMetaUtils::CanAskToRateGame(), !is_yes);
    EXPECT_EQ(player.HasLogged("market://details"), is_yes);
  }
}

TEST(Screens, TheCollectionIsSortedByStrengthThenByMissingKeepsakes) {
  namespace Stats = TarvoShared::CharacterStatsUtils;
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  TarvoShared::PlayerModel& model = *PlayerMetaUtils::GetPlayer();
  // Changes the model in memory, which is enough because the comparison reads from there. The hero
  // must already be unlocked, since the result is dereferenced unchecked.
  PlayerMetaUtils::GetCharacterDataIfUnlocked("charRook")->Level += 20;
  model.Inventory->AddItem(Stats::GetCharacterShardType("charVesper"), 5);
  std::vector<std::string> heroes = {"charTansy", "charOsric", "charVesper", "charEmber",
                                     "charRook"};
  // The comparison returns a negative number if the first hero comes first. Sorting needs a strict
  // order, so equal heroes must yield false; `<= 0` would break that.
  std::ranges::sort(heroes, [](const std::string& first, const std::string& second) {
    return UIUtils::CollectionGridCompareCharacters(first, second) < 0;
  });
  EXPECT_EQ(heroes, (std::vector<std::string>{"charRook", "charEmber", "charVesper", "charOsric",
                                              "charTansy"}));
}

TEST(Screens, AReloadClosesOpenAndLoadingPopups) {
  ScriptedPlayer player({.TakesPictures = false});
  WaitForTheHome(player);
  // Opens the lobby, because a reload destroys the lobby's hero slots only after the account.
  player.Click("ui_main_menu/arena");
  player.WaitToSee("ui_pvp_lobby");
  const auto never = [](bool) { ADD_FAILURE() << "the old game was answered"; };
  YesNoPopupScreen::ShowYesNoPopup("Title", "Open?", never);
  player.WaitToSee("Open?");
  // Unlike the first popup, this one is not waited for, so the reload meets it while it is still
  // loading.
  YesNoPopupScreen::ShowYesNoAlert("Title", "Loading?", never);
  // Sent directly, this event triggers the reload without a walk through the language settings.
  SendClientEvent(EventId::LocaleConfirmButtonClicked);
  WaitForTheHome(player);
  EXPECT_FALSE(player.Sees("ui_template_popup"));
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
}

TEST(Screens, AHeroInAnImageCanBeTurned) {
  ScriptedPlayer player;
  WaitForTheHome(player);
  CameraManager& cameras = *GameService::Get().CameraManager;
  const Ref<SceneObject> object = cameras.OverlayUIManager.GetCanvasTransform()->AddChild("stage");
  object->Add<RawImage>();
  object->Get<RectTransform>()->SetSizeDelta({500, 700});
  const auto frame = Service::GetScreenManager().GetElementFactory().CreateElement(
      object, ElementType::TextureImage);
  // The cast is valid because the element was created as a `TextureImage`. `frame` is declared
  // before `control` and therefore outlives it.
  GeometryManipulationControl control(static_cast<ITextureImage&>(*frame), CameraDepth::GEOMETRY,
                                      CameraLayer::GEOMETRY, 30, cameras.Locator);
  control.SetAsset("charRook_ui", "charRook_menu", {}, {});
  control.SetEnabled(true);
  player.WaitToSee("stage");
  EXPECT_TRUE(control.HasAnimator());
  player.Look("hero", 0.5);
  const float before = control.GetModel()->GetLocalEulerAngles().Y;
  player.Drag("stage", Vector2{-40, 0});
  player.Look("turned", 2);
  // A drag of 40 to the left has to turn the model by more than 20 degrees around its vertical
  // axis.
  EXPECT_GT(control.GetModel()->GetLocalEulerAngles().Y, before + 20);
}

TEST(Screens, TwoHundredPopupsLeakNeitherMemoryNorScreens) {
  ScriptedPlayer player({.TakesPictures = false});
  WaitForTheHome(player);
  const ScreenManager& manager = Service::GetScreenManager();
  const auto open_before = manager.GetOpenedScreens();
  int yeses = 0;
  // Each round shows three questions and one alert, so 50 rounds make the two hundred. Only
  // "Below?" is answered with yes, which adds one to `yeses` per round.
  const auto play_four = [&] {
    const auto ask = [&](const char* question) {
      return YesNoPopupScreen::ShowYesNoPopup("Title", question,
                                              [&](bool is_yes) { yeses += is_yes ? 1 : 0; });
    };
    ask("Below?");
    player.WaitToSee("Below?");
    // Closed in the same step in which it was requested, to cover a popup that goes away before it
    // was shown.
    ask("Never seen?")->Close(/*destroy=*/true);
    ask("Above?");
    player.WaitToSee("Above?");
    // A popup hides the one beneath it, which has to return unanswered once the upper one is
    // closed.
    EXPECT_FALSE(player.Sees("Below?"));
    AlertScreen::ShowModal("Title", "Over all");
    player.Click("ui_dialog_small/OK");
    player.Click("ui_generic_alert/No");
    player.WaitToSee("Below?");
    player.Click("ui_generic_alert/Yes");
  };

  // Ten rounds run before the measurement, so that whatever is created once and then kept does not
  // count as a leak.
  for (int i = 0; i < 10; i++) play_four();
  const int screens = manager.GetScreenCount();
  const int64_t bytes = Memory::GetHeapBytes();
  for (int i = 0; i < 40; i++) play_four();
  EXPECT_EQ(yeses, 50);
  EXPECT_EQ(manager.GetOpenedScreens(), open_before);
  EXPECT_EQ(manager.GetScreenCount(), screens);
  // The limit is 65536 bytes for the 160 popups since the measurement, so a leak of 410 bytes per
  // popup would already exceed it.
  EXPECT_LT(Memory::GetHeapBytes() - bytes, 64 << 10);
  EXPECT_FALSE(player.Sees("ui_template_popup"));
}

}  // namespace
}  // namespace Vantor
