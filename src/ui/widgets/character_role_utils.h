#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "ui/framework/elements.h"

/// The five roles of characters, as content writes them: "commando", "gunslinger" and so on.
namespace Vantor::CharacterRoleUtils {

/// Either element may be null. With a `matching_role` the icon is green for that role and red for
/// any other. The icons are in the atlas `STATUS_UNCOMPRESSED`.
void Setup(std::string_view role, ILabel* label, ISpriteImage* icon,
           std::string_view matching_role = {});

bool IsValidRole(std::string_view role);
// Empty for an invalid role.
std::string GetDisplayName(std::string_view role);
std::string GetSpriteName(std::string_view role);
/// The role's row of the sheet `Tags`; empty for an empty role.
std::string GetTagUid(std::string_view role);
/// The first role whose name is a part of `value`; empty if there is none.
std::string_view ExtractRole(std::string_view value);
/// The roles that `role` is strong against, sorted by the ids of its buffs against them.
std::vector<std::string_view> GetOrderedRoleAdvantage(std::string_view role);

}  // namespace Vantor::CharacterRoleUtils
