/*
 * Checks the scripted player against a menu of two buttons built by hand, so that the results
 * don't depend on the game's own screens. The fixture starts a player, runs one frame with an
 * empty main scene and then adds the menu. A click appends the button's text to one string, which
 * thus shows which buttons were hit and in what order. The last two tests start players of their
 * own and catch the test failures they report.
 */
#include "testing/play/scripted_player.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "core/logging/debug.h"
#include "platform/input/key_code.h"
#include "platform/scenes/scene.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/rect_transform.h"
#include "testing/error_of.h"

namespace Vantor {
namespace {

/// A player who sees two buttons instead of the game.
struct PlayerAtButtons : testing::Test {
  PlayerAtButtons() {
    // `Player` exists already, but its first frame comes with `Step`, so the empty scene is
    // registered in time.
    Scene::Register("MainScene", [] {});
    Player.Step();
    Root = SceneObject::Create("menu");
    Root->Add<Canvas>();
    Root->Add<GraphicRaycaster>();
    Root->Add<EventSystem>();
    Root->Add<PointerInputModule>();
    for (const std::string text : {"Yes", "No"}) {
      Last = Add("button", Root, {text == "Yes" ? -200.0F : 200.0F, 0});
      Last->Add<Image>();
      Clicks.push_back(Last->Add<Button>()->OnClick.Subscribe([this, text] { Clicked += text; }));
      const Ref<Label> label = Add("text", Last, {})->Add<Label>();
      label->SetText(text);
      label->SetRaycastTarget(false);
    }
  }

  static Ref<SceneObject> Add(const char* name, const Ref<SceneObject>& parent, Vector2 place) {
    const Ref<SceneObject> object = parent->AddChild(name);
    object->Add<RectTransform>()->SetAnchoredPosition(place);
    return object;
  }

  std::string FailureOf(const std::function<void()>& play) {
    const std::string message = ErrorOf(play);
    // If the marker is missing, `find` returns `npos` and the whole message is kept.
    return message.substr(0, message.find("\nOn the screen"));
  }

  // Declared first, so it is destroyed last, after the references and subscriptions below.
  ScriptedPlayer Player{{.TakesPictures = false}};
  Ref<SceneObject> Root;
  Ref<SceneObject> Last;
  std::string Clicked;
  std::vector<Subscription> Clicks;
};

TEST_F(PlayerAtButtons, FindsObjectsByNameOrTextOrNumber) {
  Player.Click("No");
  Player.Click("menu/button");
  // The label takes no touches, so the button's image is hit; that counts, since both belong to
  // the same control.
  Player.Click("button#2/text");
  EXPECT_EQ(Clicked, "NoYesNo");
  EXPECT_EQ(Player.Read("menu"), "Yes\nNo");
  EXPECT_EQ(Player.Count("button"), 2);
  EXPECT_FALSE(Player.Sees("button#1/No"));
}

// Each obstacle outranks the one before: the veil is reported although the button is still
// disabled, and the button's place off the screen although the veil remains.
TEST_F(PlayerAtButtons, CannotClickDisabledOrCoveredOrInvisibleButtons) {
  const auto why_not = [&] { return FailureOf([&] { Player.Click("No"); }); };
  const std::string waited = "Waited 30 s in vain for \"No\": ";
  Last->Get<Button>()->SetInteractable(false);
  EXPECT_EQ(why_not(), waited + "it is disabled");
  Add("veil", Root, {200, 0})->Add<Image>();
  EXPECT_EQ(why_not(), waited + "touches there go to menu/veil");
  Last->Get<RectTransform>()->SetAnchoredPosition({2000, 0});
  EXPECT_EQ(why_not(), waited + "it does not show");
  Root->Add<CanvasGroup>()->SetAlpha(0);
  EXPECT_FALSE(Player.Sees("Yes"));
  EXPECT_EQ(Clicked, "");
}

TEST_F(PlayerAtButtons, StopsAtTheFirstUnexpectedWarning) {
  Player.Expect("known");
  Debug::LogWarning("A known trouble");
  Player.Step();
  Debug::LogWarning("A new trouble");
  EXPECT_NE(FailureOf([&] { Player.Step(); }).find("A new trouble"), std::string::npos);
}

TEST(ScriptedPlayer, FailsIfAnExpectedWarningNeverComes) {
  // The temporary player is destroyed within the macro, which therefore catches the failure.
  EXPECT_NONFATAL_FAILURE(ScriptedPlayer({.TakesPictures = false}).Expect("trouble"),
                          "never said: trouble");
}

TEST(ScriptedPlayer, FailsIfTheServicesDoNotKnowACommand) {
  const auto send = [] {
    const ScriptedPlayer player({.TakesPictures = false});
    player.GetServices().Send("player.character.chosePatron", TarvoShared::PlayerIdArgs());
  };
  EXPECT_NONFATAL_FAILURE(ErrorOf(send),
                          "ERROR Unknown command (player.character.chosePatron from");
}

}  // namespace
}  // namespace Vantor
