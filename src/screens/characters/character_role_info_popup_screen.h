#pragma once

#include "screens/base/popup_screen.h"
#include "ui/bindings/roles_elements.h"

namespace Vantor {

/// Explains the five roles, and who is strong against whom.
class CharacterRoleInfoPopupScreen final : public PopupScreen<RolesElements> {
  void OnGameScreenLoaded() override;
};

}  // namespace Vantor
