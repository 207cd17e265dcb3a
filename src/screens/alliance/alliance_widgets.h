#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "ui/bindings/template_alliance_role_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

/// Shared parts of the alliances' screens. Names of pictures come from other players: an unknown
/// name shows the default.
namespace Vantor::AllianceWidgets {

/// Hides the slot if there is no avatar.
void ShowAvatar(ITemplate<TemplateProfilePicElements> slot, std::string_view avatar_uid,
                std::function<void()> on_click = {});
/// Hides the slot if `role` is 0.
void ShowRole(ITemplate<TemplateAllianceRoleElements> slot, int role);
/// The sprite of an alliance's flag.
std::string_view GetFlag(std::string_view icon);
void ShowFlag(std::string_view icon, ISpriteImage& image);

/// One of the items that a player gets from an alliance's crate.
struct CrateItem {
  std::string_view Sprite;
  int Count = 0;
};
std::vector<CrateItem> GetCrateItems(std::string_view crate_uid);

}  // namespace Vantor::AllianceWidgets
