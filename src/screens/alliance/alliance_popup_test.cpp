#include <gtest/gtest.h>

#include <optional>

#include "screens/alliance/alliance_popup_edit_create_sub_screen.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

TEST(AlliancePopup, AFormThatIsGoneIsNotClosedByAWayToTheShop) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  player.WaitForStart();
  player.WaitToSee("ui_main_menu");
  const auto instance = InstantiateDegenerateTemplateItem(AlliancesPopupElements::DESCRIPTION);
  auto& elements = static_cast<AlliancesPopupElements&>(*instance);
  int closed = 0;
  std::optional<AlliancePopupEditCreateSubScreen> form;
  form.emplace(elements, AlliancePopupEditCreateSubScreen::Actions{.ChooseIcon = [] {},
                                                                   .Close = [&] { closed++; }});
  form->LoadView();
  elements.GetNameInputField().SetText("Gulls");
  elements.GetCreateTemplate().GetInstance().GetPrimaryButton().OnClick();
  form.reset();
  // A new player lacks the coins, and the amethyst for them.
  player.Click("BtnPrimaryIconTemplate");
  player.Click("BtnPrimaryTemplate");
  player.WaitToSee("ui_shop");
  EXPECT_EQ(closed, 0);
}

}  // namespace
}  // namespace Vantor
