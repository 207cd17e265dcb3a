// Settings and the player's profile take effect, and are stored.

#include <gtest/gtest.h>

#include "camera_input/camera_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/choice_popups.h"
#include "screens/settings/account_details_popup_screen.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

TEST(SettingsPopup, StoresSoundGraphicsAimAndLanguage) {
  ScriptedPlayer player;
  player.WaitForStart();
  // The sample content defines no URL for the privacy policy, but other content may.
  Service::GetLang().AddString(StringId::SETTINGS_PRIVACY_POLICY_URL, "https://example.org");
  player.Click("ui_main_menu/SettingsButton");
  player.Look("settings", 1);
  player.Click("ui_settings/music/Off");
  player.Click("ui_settings/graphics/Simple");
  player.Click("ui_settings/camera/Mouse down");
  player.Drag("ui_settings/AimSliderSlider/knob", Vector2(400, 0));
  player.Look("changed");
  // Run right after the changes and again after the restarts. The camera is looked up on each
  // call, so no reference is kept across a restart. The fallback of 1 for the volume makes a value
  // that was not stored fail the check.
  const auto expect_all = [] {
    EXPECT_EQ(Preferences::GetFloat(PrefConstants::PREF_MUSIC_VOLUME, 1), 0);
    EXPECT_EQ(RenderingManager::GetRenderQualityTierSetting(), 0);
    MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
    EXPECT_TRUE(camera.GetPrefAimInvertY());
    EXPECT_EQ(camera.GetPrefAimSensitivity(), 2);
  };
  expect_all();
  player.Click("BtnAboutTemplate");
  player.Look("about", 0.5);
  EXPECT_FALSE(player.Sees("Help")) << "it has no address";
  EXPECT_FALSE(player.Sees("Terms"));
  player.Click("Privacy");
  player.WaitToSee("This page opens in your browser.");
  player.Click("ui_popup_confirm_small/ButtonCancelTemplate");

  player.Click("BtnSettingsTemplate");
  player.Click("ui_settings/LanguageBtnTemplate");
  player.Look("languages", 0.5);
  // The key must close only the list. The settings beneath stay open, as the next click needs
  // them.
  player.Press(KeyCode::ESCAPE);
  EXPECT_FALSE(player.Sees("DropDownListBox"));
  player.Click("ui_settings/RegionBtnTemplate");
  // The list has to contain the region that the button currently names, whichever that is.
  player.WaitToSee("DropDownRegionListBox/" + player.Read("ui_settings/RegionBtnTemplate"));
  player.Press(KeyCode::ESCAPE);
  player.Click("ui_settings/LanguageBtnTemplate");
  player.Click("DropDownListBox/DEUTSCH");
  player.WaitToSee("The game restarts in Deutsch. Nothing gets lost.");
  player.Click("Yes");
  // Confirming the language restarts the game, so the test has to wait for a whole start before it
  // looks for German text.
  player.WaitForStart();
  player.WaitToSee("Geschichten");
  player.Look("German", 1);
  // Stores a region that the host does not offer. It is written before the restart, because the
  // start is when the choice is read and replaced by "us".
  Preferences::SetText(PrefConstants::PREF_SERVER_REGION, "gone");
  player.Restart();
  player.WaitToSee("Geschichten");
  expect_all();
  EXPECT_EQ(Settings::GetInstance().RelaySelectedRegion, "us") << "the host lacks the chosen one";
}

TEST(AccountDetails, TheNameIsCheckedAndKept) {
  ScriptedPlayer player;
  player.WaitForStart();
  player.Click("ui_main_menu/TopLeftButton");
  player.Look("profile", 1);
  player.Click("BtnContinueTemplate");
  player.Look("editor", 0.5);
  const auto enter = [&](std::string_view name) {
    player.Click("NameInputInputField");
    // Names have at most 16 characters, so 20 presses empty the field whatever it held.
    for (int i = 0; i < 20; i++) player.Press(KeyCode::BACKSPACE);
    player.Type(name);
    player.Click("BtnSaveTemplate");
  };
  enter("X");
  player.WaitToSee("Names have 3 to 16 characters.");
  // Spaces at both ends are removed before the name is checked and stored: nine typed characters
  // become the five of "Heron".
  enter("  Heron  ");
  player.WaitToSee("ui_profile/ManageNameLabelLabel");
  EXPECT_EQ(player.Read("ui_profile/ManageNameLabelLabel"), "Heron");
  player.Click("ui_template_popup/CloseButton");
  player.WaitUntilGone("ui_profile");
  EXPECT_EQ(player.Read("ui_main_menu/PlayerNameLabel"), "Heron");
  // Seeing the name again after a restart shows that it was stored and not only displayed.
  player.Restart();
  player.WaitToSee("ui_main_menu/Heron");

  // A new name is accepted even if another dialog covers the profile when the reply arrives.
  player.Click("ui_main_menu/TopLeftButton");
  player.WaitToSee("ui_profile");
  Service::GetScreenManager().GetScreen<AccountDetailsPopupScreen>()->SetupChangeNameScreen();
  player.WaitToSee("Is this you?");
  EXPECT_EQ(player.Read("NameInputInputField"), "Heron") << "chosen before";
  // Five presses remove exactly "Heron". The rejected "X" then stays in the field, so typing "ena"
  // completes it to "Xena", which is long enough.
  for (int i = 0; i < 5; i++) player.Press(KeyCode::BACKSPACE);
  player.Type("X");
  player.Press(KeyCode::RETURN);
  player.WaitToSee("Names have 3 to 16 characters.");
  player.Type("ena");
  player.Press(KeyCode::RETURN);
  // Opened directly after the name was sent, so that it covers the profile when the reply arrives.
  // RETURN then answers this question, and the profile must close without further input.
  YesNoPopupScreen::ShowYesNoPopup("Title", "Covered?", {});
  player.WaitForBackend();
  player.Press(KeyCode::RETURN);
  player.WaitUntilGone("ui_profile");
  player.WaitToSee("ui_main_menu/Xena");
}

}  // namespace
}  // namespace Vantor
