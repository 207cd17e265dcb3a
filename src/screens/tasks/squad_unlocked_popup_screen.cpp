/*
 * Introduces one squad in a popup. The title and the confirm button are set once, on loading; the
 * rest is filled in whenever the popup becomes visible, from the uid that `Setup` stored.
 */
#include "screens/tasks/squad_unlocked_popup_screen.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void SquadUnlockedPopupScreen::OnGameScreenLoaded() {
  SetPopupTitle(GetText(StringId::UI_SQUAD_UNLOCKED_POPUP_TITLE));
  SetUpButton(GetElements().GetConfirmTemplate(), GetText(StringId::OK), [this] { ClosePopup(); });
}

void SquadUnlockedPopupScreen::OnVisibilityChanged() {
  // Hiding also leads here, and needs no new content.
  if (!IsVisible()) return;
  const DialogUnlockSquadElements& elements = GetElements();
  const Row& squad = Service::GetContentDatabase().GetRow(SheetId::Squads, squad_uid_);
  UIUtils::SetSprite(squad.GetString(SquadsColumnId::AssetName, ""),
                     elements.GetRootSquadSquadImage());
  CharacterRoleUtils::Setup(squad.GetString(SquadsColumnId::Role, ""), &elements.GetClassLabel(),
                            &elements.GetIconClassImage());
  // The uid is part of the text's key: "wolf" would give "name_wolf" and "description_wolf".
  elements.GetItemLabelLabel().SetText(GetText(Format("name_{0}", squad_uid_)));
  elements.GetDescriptionLabel().SetText(GetText(Format("description_{0}", squad_uid_)));
}

}  // namespace Vantor
