#pragma once

#include <string>

#include "screens/characters/character_upgrade_popup.h"
#include "ui/bindings/template_character_datatape_portrait_elements.h"

namespace Vantor {

/// Raises a hero's rank, for keepsakes of him and pennies.
class CharacterRankUpPopupScreen final : public CharacterUpgradePopup {
 public:
  /// For a hero that the player owns.
  void Setup(std::string character_uid);

 private:
  void OnGameScreenLoaded() override;
  void DisableVfx() override { GetElements().GetVfxConfirmIconTemplate().SetVisible(false); }
  void EnableVfx() override { ShowGains(); }
  void ShowGains() const override;

  void ShowPrice() const;
  void OnConfirmButtonClicked();
  void OnPaid() override;

  TemplateLoader<TemplateCharacterDatatapePortraitElements> datatape_template_{*this};
  /// Owned by the screen.
  TemplateCharacterDatatapePortraitElements* portrait_ = nullptr;
  std::string character_uid_;
};

}  // namespace Vantor
