#include <gtest/gtest.h>

#include <optional>

#include "player_meta/player_meta_utils.h"
#include "player_model/model/inventory.h"
#include "player_model/model/player_model.h"
#include "screens/alliance/alliance_popup_edit_create_sub_screen.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

TEST(AlliancePopup, AFormThatIsGoneIsNotClosedByAWayToTheShop) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  player.WaitForStart();
  player.WaitToSee("ui_main_menu");
  // He lacks the coins, and the amethyst for them.
  for (const char* currency : {"item_cur_soft", "item_cur_hard"}) {
    PlayerMetaUtils::GetPlayer()->Inventory->RemoveItem(
        currency, PlayerMetaUtils::GetInventoryQuantity(currency));
  }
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
  player.Click("BtnPrimaryIconTemplate");
  player.Click("BtnPrimaryTemplate");
  player.WaitToSee("ui_shop_popup");
  EXPECT_EQ(closed, 0);
}

}  // namespace
}  // namespace Vantor
