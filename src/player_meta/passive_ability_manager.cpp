#include "player_meta/passive_ability_manager.h"

#include "core/collections/tuples.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/passive_abilities.h"

namespace Vantor {

PassiveAbilityManager::PassiveAbilityManager() {
  if (!PlayerMetaUtils::HasPlayer()) return;
  events_.OnClient(EventId::CharacterAbilitySlotUpgraded, [this](const Boxed<std::string>& uid) {
    UpdateCurrentPlayerAbilities(PlayerMetaUtils::GetCharacterDataIfUnlocked(uid.Value).get());
  });
  for (const auto& character : PlayerMetaUtils::GetCharacters()) {
    UpdateCurrentPlayerAbilities(character.get());
  }
}

void PassiveAbilityManager::UpdateCurrentPlayerAbilities(
    const TarvoShared::CharacterData* character) {
  if (!character) return;
  std::vector<std::string_view> abilities;
  TarvoShared::PassiveAbilityUtils::UpdateCurrentAbilities(*character, abilities);
  current_player_abilities_.Set(character->Uid.value_or(""), std::move(abilities));
}

int PassiveAbilityManager::GetModifiedUpgradeCost(int cost) const {
  namespace Abilities = TarvoShared::PassiveAbilityUtils;
  std::vector<std::string_view> all;
  for (const auto& [character, abilities] : current_player_abilities_) {
    all.insert(all.end(), abilities.begin(), abilities.end());
  }
  return Abilities::GetModifiedUpgradeCost(Abilities::GetModifiers(all), cost);
}

}  // namespace Vantor
