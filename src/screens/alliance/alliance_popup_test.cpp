/*
 * Tests the form for founding an alliance apart from its popup. The form works on elements created
 * from their description, while the dialogs that it triggers appear in the scripted player's game,
 * where the tests look for them and click them.
 */
#include <gtest/gtest.h>

#include <optional>

#include "player_meta/player_meta_utils.h"
#include "screens/alliance/alliance_popup_edit_create_sub_screen.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// The form of a player who may found an alliance, but cannot pay for it.
struct AllianceForm : testing::Test {
  AllianceForm() {
    Player.GetServices().Grow({.Level = 5});
    Player.WaitForStart();
    Player.WaitToSee("ui_main_menu");
    Form.emplace(Elements, AlliancePopupEditCreateSubScreen::Actions{.ChooseIcon = [] {},
                                                                     .Close = [&] { Closed++; }});
    Form->LoadView();
    Form->Show(/*should_create=*/true);
  }
  void Submit(const char* name) {
    Elements.GetNameInputField().SetText(name);
    Elements.GetCreateTemplate().GetInstance().GetPrimaryButton().OnClick();
  }

  ScriptedPlayer Player{{.Settings = {"IsTutorialDisabled=true"}}};
  // Declared before Form, so the elements outlive the form that uses them.
  const std::unique_ptr<GeneratedElements> Instance =
      InstantiateDegenerateTemplateItem(AlliancesPopupElements::DESCRIPTION);
  AlliancesPopupElements& Elements = static_cast<AlliancesPopupElements&>(*Instance);
  // Optional, so that it can be built after the game has started and destroyed in the middle of a
  // test.
  std::optional<AlliancePopupEditCreateSubScreen> Form;
  int Closed = 0;
};

TEST_F(AllianceForm, OffersToBuyMissingCoinsWithAmethystOnlyIfTheNameIsFree) {
  Submit("Lamplighters");
  // A missing button can't be waited for, so the test lets the backend answer and some time pass
  // before it looks.
  Player.WaitForBackend();
  Player.Pass(1);
  EXPECT_FALSE(Player.Sees("BtnPrimaryIconTemplate")) << "another alliance has the name";
  Submit("Gulls");
  Player.Reach("BtnPrimaryIconTemplate");
}

TEST_F(AllianceForm, IgnoresAVisitToTheShopOnceDestroyed) {
  Submit("Gulls");
  // Destroyed right after submitting, while the purchase dialogs are still to come. They have to
  // work without the form, and its Close action must not run.
  Form.reset();
  // The player also lacks the amethyst for the coins.
  Player.Click("BtnPrimaryIconTemplate");
  Player.Click("BtnPrimaryTemplate");
  Player.WaitToSee("ui_shop");
  EXPECT_EQ(Closed, 0);
}

}  // namespace
}  // namespace Vantor
