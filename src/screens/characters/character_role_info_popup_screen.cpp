/*
 * Fills a popup of fixed texts once, on loading. They depend on neither a hero nor the player, so
 * nothing is refreshed at later openings.
 */
#include "screens/characters/character_role_info_popup_screen.h"

namespace Vantor {

void CharacterRoleInfoPopupScreen::OnGameScreenLoaded() {
  const RolesElements& elements = GetElements();
  SetPopupTitle(GetText(StringId::ROLES_INFO_TITLE));
  elements.GetTextLabel().SetText(GetText(StringId::ROLE_INFO_DESCRIPTION));
  // Each row ties the two labels of one place in the layout to the text ids of one role. To change
  // the order on the screen, swap the ids between rows; moving whole rows changes nothing.
  const struct {
    ILabel& Title;
    ILabel& Description;
    std::string_view TitleId;
    std::string_view DescriptionId;
  } roles[] = {
      {elements.GetRoleTitle1Label(), elements.GetRoleDescription1Label(), StringId::ROLE_SENTINEL,
       StringId::ROLE_SENTINEL_DESCRIPTION},
      {elements.GetRoleTitle2Label(), elements.GetRoleDescription2Label(),
       StringId::ROLE_GUNSLINGER, StringId::ROLE_GUNSLINGER_DESCRIPTION},
      {elements.GetRoleTitle3Label(), elements.GetRoleDescription3Label(), StringId::ROLE_COMMANDER,
       StringId::ROLE_COMMANDER_DESCRIPTION},
      {elements.GetRoleTitle4Label(), elements.GetRoleDescription4Label(), StringId::ROLE_SOLDIER,
       StringId::ROLE_SOLDIER_DESCRIPTION},
      {elements.GetRoleTitle5Label(), elements.GetRoleDescription5Label(), StringId::ROLE_ENFORCER,
       StringId::ROLE_ENFORCER_DESCRIPTION},
  };
  for (const auto& role : roles) {
    role.Title.SetText(GetText(role.TitleId));
    role.Description.SetText(GetText(role.DescriptionId));
  }
}

}  // namespace Vantor
