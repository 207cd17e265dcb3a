/*
 * Translates a role, as content writes it, into a display name, an icon, a tag uid and the roles
 * it is strong against. One table decides which roles are valid, by exact and case-sensitive text.
 * Names of icons and tags are not stored but derived from the role's own text.
 */
#include "ui/widgets/character_role_utils.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "platform/text/text.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::CharacterRoleUtils {

namespace {

struct RoleRow {
  std::string_view Role;
  std::string_view NameId;
};

constexpr RoleRow kRoles[] = {
    {"commando", StringId::ROLE_COMMANDO}, {"gunslinger", StringId::ROLE_GUNSLINGER},
    {"sentinel", StringId::ROLE_SENTINEL}, {"operative", StringId::ROLE_OPERATIVE},
    {"enforcer", StringId::ROLE_ENFORCER},
};

const RoleRow* FindRole(std::string_view role) {
  const auto* row = std::ranges::find(kRoles, role, &RoleRow::Role);
  return row == std::end(kRoles) ? nullptr : row;
}

// The prefix "IconRole" and the role "sentinel" give "IconRoleSentinel". `substr(1)` throws for an
// empty role, so both callers rule that out first.
std::string NameAfterRole(std::string_view prefix, std::string_view role) {
  return Format("{0}{1}{2}", prefix, Text::ToUpper(role.substr(0, 1)), role.substr(1));
}

}  // namespace

void Setup(std::string_view role, ILabel* label, ISpriteImage* icon,
           std::string_view matching_role) {
  if (label) label->SetText(GetDisplayName(role));
  if (!icon) return;
  UIUtils::SetSprite(GetSpriteName(role), *icon);
  if (matching_role.empty()) return;
  icon->SetColor(role == matching_role ? UIUtils::ENOUGH_POWER_COLOR
                                       : UIUtils::NOT_ENOUGH_POWER_COLOR);
}

bool IsValidRole(std::string_view role) { return FindRole(role) != nullptr; }

std::string GetDisplayName(std::string_view role) {
  const RoleRow* row = FindRole(role);
  return row ? Service::GetLang().Get(row->NameId) : "";
}

std::string GetSpriteName(std::string_view role) {
  return IsValidRole(role) ? NameAfterRole("IconRole", role) : "";
}

// Unlike `GetSpriteName`, this also builds a name for a role that is not in the table.
std::string GetTagUid(std::string_view role) {
  return role.empty() ? "" : NameAfterRole("tag", role);
}

// Rows are tried in table order, so a value that contains two roles gives the one that comes first
// in the table. The result points to the table's text and may outlive `value`.
std::string_view ExtractRole(std::string_view value) {
  for (const RoleRow& row : kRoles) {
    if (value.find(row.Role) != std::string_view::npos) return row.Role;
  }
  return {};
}

std::vector<std::string_view> GetOrderedRoleAdvantage(std::string_view role) {
  const auto buffs =
      Service::GetContentDatabase().GetStringArray(GetTagUid(role), TagsColumnId::BuffEffects);
  std::vector<std::string_view> roles(buffs.begin(), buffs.end());
  // The sort must come before the transform, which overwrites each buff id with the role found in
  // it. An id that names no role leaves an empty entry.
  std::ranges::sort(roles);
  std::ranges::transform(roles, roles.begin(), ExtractRole);
  return roles;
}

}  // namespace Vantor::CharacterRoleUtils
