#pragma once

#include <string_view>

#include "core/vantor.h"
#include "ui/bindings/template_character_portrait_elements.h"
#include "ui/bindings/template_squad_portrait_elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// The faces of those whom a mission sends against the player; a tap on one names it. A member of
/// the screen that shows them.
class EnemyIcons {
 public:
  explicit EnemyIcons(IScreen& screen) : character_template_(screen), squad_template_(screen) {}

  /// In place of what the list holds: bosses first, squads last.
  void PopulateEnemyIcons(IListBox& list, std::string_view mission_uid) const;
  /// The first boss of the mission; empty if it has none.
  static std::string_view GetRivalBossUid(std::string_view mission_uid);

 private:
  void AddEnemyIcon(IListBox& list, std::string_view character_uid, bool is_boss) const;
  void AddEnemySquadIcon(IListBox& list, std::string_view squad_uid) const;

  TemplateLoader<TemplateCharacterPortraitElements> character_template_;
  TemplateLoader<TemplateSquadPortraitElements> squad_template_;
};

}  // namespace Vantor
