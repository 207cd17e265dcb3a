/*
 * Writes fighters as short text for comparing peers. DescribeHeroes adds the player number and
 * perhaps a place to what DescribeState returns, then sorts and joins the entries.
 */
#include "battle/state_text.h"

#include <algorithm>
#include <vector>

#include "combat/buffs/buff_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "core/utils/string_utils.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/stance_sim_component.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "platform/text/format.h"
#include "teams/character_utils.h"

namespace Vantor {

// The character, health and buff components are used unchecked, so the entity must have them. A
// stance component is needed only if the character is valid.
std::string DescribeState(const Entity& character) {
  const auto& info = *character.Get<CharacterComponent>();
  std::string text = Format("{0} active {1}, health {2}, buffs", info.CharacterUid, info.IsActive(),
                            character.Get<HealthSimComponent>()->GetCurrentHealth());
  // Buffs keep the order of their list, so two peers with the same buffs in a different order get
  // different texts.
  for (const auto& buff : character.Get<BuffSimComponent>()->GetBuffs()) {
    text += Format(" {0} x {1}", buff->GetStackSize(), buff->GetInfo().Uid);
  }
  // The stance doesn't matter for dead and benched characters.
  if (CharacterUtils::IsCharacterValid(character)) {
    text += Format(", {0}", character.Get<StanceSimComponent>()->GetReadyState());
  }
  return text;
}

std::string DescribeHeroes() {
  std::vector<std::string> heroes;
  for (const EntityHandle& handle : GameService::GetSim().BattleContext->GetPlayerCharacters()) {
    const Entity& hero = *handle.Get();
    const Vector3 place = hero.Get<LocationSimComponent>()->GetPosition();
    const bool has_place = CharacterUtils::IsCharacterValid(hero);
    // Places are rounded to one decimal, so 3.14 and 3.12 both give 3.1 and smaller differences
    // don't show. The height is left out.
    heroes.push_back(Format("player {0}: {1}{2}", hero.Get<CharacterComponent>()->PlayerNumber,
                            DescribeState(hero),
                            has_place ? Format(" at {0:F1}, {1:F1}", place.X, place.Z) : ""));
  }
  // Makes the result independent of the order in the battle context. The order is that of text, so
  // player 10 comes before player 2.
  std::ranges::sort(heroes);
  return StringUtils::ListToString(heroes, "; ");
}

}  // namespace Vantor
