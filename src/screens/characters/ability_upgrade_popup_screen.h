#pragma once

#include <optional>
#include <string>

#include "screens/characters/character_upgrade_popup.h"
#include "screens/characters/upgrade_quantity_helper.h"
#include "ui/bindings/template_character_upgrade_portrait_elements.h"

namespace Vantor {

/// Raises a hero's ability tier by tier. Each tier costs an item and pennies.
class AbilityUpgradePopupScreen final : public CharacterUpgradePopup {
 public:
  /// For a hero that the player owns.
  void Setup(std::string character_uid, int slot);

 private:
  static constexpr int MAX_ABILITY_ITEM_FOR_UPGRADE = 1;

  void OnGameScreenLoaded() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }
  void OnHidden() override { quantity_->ResetButtonPressAndHold(); }
  void DisableVfx() override { GetElements().GetVfxConfirmIconTemplate().SetVisible(false); }
  void EnableVfx() override { ShowGains(); }
  void ShowGains() const override;

  void ShowTier();
  void OnQuantityChanged() const;
  void OnConfirmButtonClicked();
  void OnPaid() override;

  TemplateLoader<TemplateCharacterUpgradePortraitElements> portrait_template_{*this};
  /// Shows the hero, with the item that the next tier takes.
  TemplateCharacterUpgradePortraitElements* portrait_ = nullptr;
  std::string character_uid_;
  int slot_ = 0;
  int available_ = 0;
  std::optional<UpgradeQuantityHelper> quantity_;
};

}  // namespace Vantor
