// The link between the device's game services and the player's account.

#include <gtest/gtest.h>

#include "content/configs/pref_constants.h"
#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "platform/scenes/scene.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "screens/settings/account_sync_controller.h"
#include "screens/settings/game_services_controller.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr const char* kKeep = "ui_popup_confirm_social/This device’s game";
constexpr const char* kLoad = "ui_popup_confirm_social/The other device’s game";

struct AccountLink : testing::Test {
  AccountLink() {
    Services.Grow({.Tutorials = {{"Script_tutorial_fue_arena2"}}});
    setenv("VANTOR_GAME_SERVICES_PASSWORD", "a heron in the reeds", true);
  }
  ~AccountLink() override { unsetenv("VANTOR_GAME_SERVICES_PASSWORD"); }

  PlayOptions Options(bool takes_pictures = false) {
    return {.TakesPictures = takes_pictures, .Services = &Services};
  }
  static std::string GetPlayerId() {
    return Preferences::GetText(PrefConstants::GetPlayerIdPref());
  }
  static std::string GetLinkedId() {
    if (!GameService::HasInstance() || !GameService::Get().AccountSyncCtrl) return "";
    return GameService::Get().AccountSyncCtrl->GetAccountProviderPlayerId();
  }
  /// Starts the game on a first device, and waits until its account is linked.
  std::string Play(std::string* name = nullptr) {
    ScriptedPlayer player(Options());
    player.WaitFor("the link",
                   [] { return !GetLinkedId().empty() && GetLinkedId() == GetPlayerId(); });
    if (name) *name = PlayerMetaUtils::GetName();
    return GetPlayerId();
  }

  TemporaryFolder Folder;
  TestServices Services{Folder.GetPath(), {.ShippedFolder = GetSampleContent()}};
};

TEST_F(AccountLink, LoadsTheAccountOnAnotherDevice) {
  std::string first_name;
  const std::string first = Play(&first_name);
  ScriptedPlayer player(Options(/*takes_pictures=*/true));
  player.WaitToSee("We know you!");
  const std::string second = GetPlayerId();
  EXPECT_NE(second, first);
  player.Look("question", 1);
  // Each dialog about the two accounts names both.
  const std::string own = PlayerMetaUtils::GetName();
  const auto expect_both_names = [&](const char* label) {
    const std::string text = player.Read(label);
    EXPECT_NE(text.find(first_name), std::string::npos) << text;
    EXPECT_NE(text.find(own), std::string::npos) << text;
  };
  expect_both_names("AccountTextLabel");
  player.Click(kKeep);
  player.WaitToSee("Keep this device’s game?");
  player.Look("sure to keep", 1);
  expect_both_names("RestartTextLabel");
  player.Click("Cancel");
  player.Click(kLoad);
  player.WaitToSee("Go on with the other device’s game?");
  player.Look("sure to change", 1);
  expect_both_names("AccountTextLabel");
  EXPECT_EQ(GetPlayerId(), second);
  player.Click("Confirm");
  player.WaitFor("the other game", [&] { return GetPlayerId() == first; });
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  EXPECT_EQ(GetPlayerId(), first);
  player.Restart();
  player.Reach("ui_main_menu/campaign");
}

TEST_F(AccountLink, PointsToTheAccountThatThePlayerKeeps) {
  const std::string first = Play();
  ScriptedPlayer player(Options());
  player.Click(kKeep);
  player.WaitToSee("Keep this device’s game?");
  player.Click("ui_popup_confirm_social/Confirm");
  player.WaitFor("the link", [] { return GetLinkedId() == GetPlayerId(); });
  EXPECT_NE(GetPlayerId(), first);
  player.Restart();
  player.Reach("ui_main_menu/campaign");
  EXPECT_FALSE(player.Sees("We know you!"));
}

TEST_F(AccountLink, AsksAgainAtTheNextStartAfterEscapeIsPressed) {
  Play();
  ScriptedPlayer player(Options());
  for (int start = 0; start < 2; start++) {
    player.WaitToSee("We know you!");
    player.Pass(1);
    player.Press(KeyCode::ESCAPE);
    player.WaitUntilGone("ui_popup_confirm_social");
    player.Pass(1);
    EXPECT_FALSE(player.Sees("ui_popup_confirm_social"));
    player.Restart();
  }
}

TEST_F(AccountLink, ADoubleClickDoesNotReplaceTheAccount) {
  Play();
  ScriptedPlayer player(Options());
  for (const char* answer : {kLoad, kKeep}) {
    const Vector2 place = player.Reach(answer);
    const std::string own = GetPlayerId();
    for (int click = 0; click < 7; click++) player.ClickAt(place);
    player.WaitToSee("ui_popup_confirm_social/Cancel");
    EXPECT_EQ(GetPlayerId(), own);
    player.Click("ui_popup_confirm_social/Cancel");
  }
}

TEST_F(AccountLink, CanBeRetriedAfterARefusalAndRemovedLater) {
  Services.FailWithStatus("player.social.network.getPlayerId", 7001);
  ScriptedPlayer player(Options(/*takes_pictures=*/true));
  player.Expect("The account of the game services stays as it is");
  player.WaitForStart();
  player.WaitForBackend();
  EXPECT_EQ(GetLinkedId(), "");
  player.Click("ui_main_menu/SettingsButton");
  player.Look("settings", 1);
  player.Click("Sign out");
  player.WaitToSee("You are signed out.");
  player.Click("Sign in");
  player.WaitFor("the link", [] { return GetLinkedId() == GetPlayerId(); });
  GameService::Get().AccountSyncCtrl->UnregisterGameServicesAccount();
  player.WaitFor("the link to go", [] { return GetLinkedId().empty(); });
  player.Click("Sign out");
  player.Restart();
  player.Reach("ui_main_menu/campaign");
  EXPECT_FALSE(GameService::Get().GameServicesController->GetManager().IsUserAuthenticated())
      << "who has signed out is not asked again";
}

TEST_F(AccountLink, TheStartDoesNotWaitForGameServicesThatDoNotAnswer) {
  ScriptedPlayer player(Options());
  // Takes the name of the object that would receive the platform's callbacks, so that they are
  // lost.
  Scene::KeepAcrossScenes(SceneObject::Create(GameServicesController::GAME_SERVICES_OBJECT_NAME));
  player.WaitForStart();
  player.Click("ui_main_menu/SettingsButton");
  player.Click("Sign out");
  player.WaitToSee("You are signed out.");
  player.Click("Sign in");
  player.Click("Sign in");
  player.Pass(60);
  player.Click("ui_template_popup/CloseButton");
  player.Click("ui_main_menu/campaign");
  player.WaitToSee("ui_campaign");
  EXPECT_EQ(GetLinkedId(), "");
}

TEST_F(AccountLink, TheStartDoesNotWaitWithoutGameServices) {
  unsetenv("VANTOR_GAME_SERVICES_PASSWORD");
  ScriptedPlayer player({.TakesPictures = false, .Services = &Services});
  player.WaitForStart();
  player.Pass(0.2);
  EXPECT_TRUE(player.HasLogged("Game Services Failed Login: 0"));
  player.Click("ui_main_menu/SettingsButton");
  player.WaitToSee("ui_settings/music");
  EXPECT_FALSE(player.Sees("Sign in"));
}

}  // namespace
}  // namespace Vantor
