/*
 * Fills two explanation popups: `Setup` stores the content, which goes to the elements at once if
 * the popup is loaded, and otherwise when loading ends.
 */
#include "screens/base/info_popups.h"

#include "ui/widgets/ui_utils.h"

namespace Vantor {

void InfoPopupScreen::Setup(std::string_view title, std::string_view description,
                            std::string_view sprite_name) {
  SetPopupTitle(title);
  description_ = description;
  sprite_name_ = sprite_name;
  // The load hook doubles as a refresh, so a popup that is reused shows the new content.
  if (IsInstantiated()) OnGameScreenLoaded();
}

void InfoPopupScreen::OnGameScreenLoaded() {
  GetElements().GetDescriptionLabel().SetText(description_);
  // Empty if the popup is preloaded before `Setup`.
  if (!sprite_name_.empty()) UIUtils::SetSprite(sprite_name_, GetElements().GetItemImage());
}

void InfoTextPopupScreen::Setup(std::string_view title, std::string_view description) {
  SetPopupTitle(title);
  description_ = description;
  if (IsInstantiated()) OnGameScreenLoaded();
}

}  // namespace Vantor
