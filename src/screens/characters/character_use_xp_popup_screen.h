#pragma once

#include <optional>
#include <string>

#include "screens/characters/character_upgrade_popup.h"
#include "screens/characters/upgrade_quantity_helper.h"

namespace Vantor {

/// Gives a hero experience items, at most as many as he needs for the next level.
class CharacterUseXpPopupScreen final : public CharacterUpgradePopup {
 public:
  /// For a hero that the player owns.
  void Setup(std::string character_uid);

 private:
  void OnGameScreenLoaded() override;
  void OnHidden() override { quantity_->ResetButtonPressAndHold(); }
  void DisableVfx() override { GetElements().GetVfxConfirmTemplate().SetVisible(false); }
  void EnableVfx() override { ShowGains(); }
  void ShowGains() const override;

  void OnQuantityChanged() const;
  void OnConfirmButtonClicked();
  bool CompletesLevel() const;

  std::string character_uid_;
  int available_ = 0;
  int current_xp_ = 0;
  int next_level_xp_ = 0;
  std::optional<UpgradeQuantityHelper> quantity_;
};

}  // namespace Vantor
