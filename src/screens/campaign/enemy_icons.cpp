/*
 * Fills a list with portraits of a mission's enemies from the content database.
 * `PopulateEnemyIcons` reads three columns of the mission's row and creates one item for each uid
 * it keeps, from the character or the squad template. Items are named after their uid, and their
 * buttons go to `TooltipScreen::ShowOnClick`, so a tap asks for the tooltip of that uid.
 */
#include "screens/campaign/enemy_icons.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/logging/debug.h"
#include "screens/base/tooltip_screen.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void EnemyIcons::PopulateEnemyIcons(IListBox& list, std::string_view mission_uid) const {
  list.ClearItems(/*destroy=*/true);
  const Row& mission = Service::GetContentDatabase().GetRow(SheetId::StoryMissions, mission_uid);
  const auto bosses = mission.GetStringArray(StoryMissionsColumnId::BossCharacterIds);
  for (const std::string_view uid : bosses) AddEnemyIcon(list, uid, /*is_boss=*/true);
  for (const auto uid : mission.GetStringArray(StoryMissionsColumnId::EnemyCharacterIds)) {
    // A boss may also be listed among the enemies. With bosses {1} and enemies {1, 2}, only 2 is
    // added here, so 1 keeps a single portrait, the one with the boss image.
    if (std::ranges::find(bosses, uid) == bosses.end()) AddEnemyIcon(list, uid, /*is_boss=*/false);
  }
  for (const auto uid : mission.GetStringArray(StoryMissionsColumnId::EnemySquadIds)) {
    AddEnemySquadIcon(list, uid);
  }
}

std::string_view EnemyIcons::GetRivalBossUid(std::string_view mission_uid) {
  const auto bosses = Service::GetContentDatabase().GetStringArray(
      mission_uid, StoryMissionsColumnId::BossCharacterIds);
  return bosses.empty() ? std::string_view() : bosses.front();
}

void EnemyIcons::AddEnemyIcon(IListBox& list, std::string_view character_uid, bool is_boss) const {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view avatar = content.GetString(character_uid, CharactersColumnId::Avatar, "");
  // Found in two steps: the character's row names an avatar, and the avatar's row names the
  // picture. A gap in either gives an empty name, which is logged, but the portrait is still
  // created.
  const std::string_view picture = content.GetString(avatar, AvatarsColumnId::AssetName, "");
  if (picture.empty()) {
    Debug::LogWarningFormat("unable to find assetName for avatar {0}, characterId {1}", avatar,
                            character_uid);
  }
  auto& icon = list.CreateItem(character_template_);
  icon.SetName(character_uid);
  UIUtils::SetSprite(picture, icon.GetCharacterPortraitImage(),
                     CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
  // Set for ordinary enemies too; `is_boss` only switches the image.
  icon.GetBossLabel().SetText(Service::GetLang().Get(StringId::MISSION_BOSS_CHARACTER));
  icon.GetBossImage().SetVisible(is_boss);
  TooltipScreen::ShowOnClick(icon.GetCharacterPortraitButton(), character_uid);
}

void EnemyIcons::AddEnemySquadIcon(IListBox& list, std::string_view squad_uid) const {
  auto& icon = list.CreateItem(squad_template_);
  icon.SetName(squad_uid);
  UIUtils::SetSprite(
      Service::GetContentDatabase().GetString(squad_uid, SquadsColumnId::AssetName, ""),
      icon.GetSquadPortraitImage(), CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
  icon.GetBossImage().SetVisible(false);
  // The key is built from the uid, so a squad `wolves` needs a text `name_wolves`. The tooltip
  // builds the same key.
  icon.GetNameLabel().SetText(Service::GetLang().Get(Format("name_{0}", squad_uid)));
  TooltipScreen::ShowOnClick(icon.GetSquadPortraitButton(), squad_uid);
}

}  // namespace Vantor
