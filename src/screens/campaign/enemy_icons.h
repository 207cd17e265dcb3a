#pragma once

#include <string_view>

#include "core/vantor.h"
#include "ui/bindings/template_character_portrait_elements.h"
#include "ui/bindings/template_squad_portrait_elements.h"
#include "ui/framework/ui_bundle.h"

namespace Vantor {

/// The portraits of a mission's enemies; a tap on a portrait shows the name. Must be a member of
/// the screen that shows the portraits.
class EnemyIcons {
 public:
  explicit EnemyIcons(IScreen& screen) : character_template_(screen), squad_template_(screen) {}

  /// Replaces the list's items: bosses first, squads last.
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
