#pragma once

#include <string>
#include <string_view>

#include "screens/base/popup_screen.h"
#include "ui/bindings/dialog_unlock_squad_elements.h"

namespace Vantor {

/// Introduces a squad that the player has just got.
class SquadUnlockedPopupScreen final : public PopupScreen<DialogUnlockSquadElements> {
 public:
  /// Call this before each opening.
  void Setup(std::string_view squad_uid) { squad_uid_ = squad_uid; }

 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_MEDIUM; }

  std::string squad_uid_;
};

}  // namespace Vantor
