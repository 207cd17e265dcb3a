#pragma once

#include "screens/base/popup_screen.h"
#include "ui/bindings/roles_elements.h"

namespace Vantor {

/// Explains the five roles, and against which others each is strong.
class CharacterRoleInfoPopupScreen final : public PopupScreen<RolesElements> {
  void OnGameScreenLoaded() override;
};

}  // namespace Vantor
