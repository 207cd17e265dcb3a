/*
 * Finds the passive and destiny abilities that a character has unlocked and resolves them to
 * effects. An ability's class in the content decides whether it yields a modifier, a buff or a
 * script, so an ability has at most one of them. Modifiers collected from all characters can then
 * lower upgrade costs. The roll check stands apart: it keeps its state in counters that the caller
 * passes in.
 */
#include "player_model/rules/passive_abilities.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "platform/math/numbers.h"
#include "player_model/context/shared_context.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::PassiveAbilityUtils {

using Pellix::Numbers;

static std::string_view GetAbilityOfSlot(const CharacterData& character, int slot,
                                         Pellix::Column column) {
  // A tier below 1 means that the slot is locked, whatever ability the content names for it.
  if (character.GetSlotTier(slot) < 1) return {};
  return GetContent().GetString(View(character.Uid), column, "");
}

std::string_view GetCurrentPassiveAbilityUid(const CharacterData& character) {
  return GetAbilityOfSlot(character, CharacterData::SLOT_PASSIVE,
                          CharactersColumnId::PassiveAbilityId);
}

std::string_view GetCurrentDestinyAbilityUid(const CharacterData& character) {
  return GetAbilityOfSlot(character, CharacterData::SLOT_DESTINY,
                          CharactersColumnId::DestinyAbilityId);
}

void UpdateCurrentAbilities(const CharacterData& character,
                            std::vector<std::string_view>& abilities) {
  for (const std::string_view ability :
       {GetCurrentPassiveAbilityUid(character), GetCurrentDestinyAbilityUid(character)}) {
    if (!ability.empty()) abilities.push_back(ability);
  }
}

static std::string_view GetAbilityClass(std::string_view ability) {
  return GetContent().GetString(ability, AbilitiesColumnId::AbilityClass, "");
}

std::string_view GetModifierUid(std::string_view ability) {
  const std::string_view kind = GetAbilityClass(ability);
  // Both classes outside of combat use the same column, whereas the two combat classes lead to
  // different effects.
  const bool is_modifier = kind == "NonCombatAlways" || kind == "NonCombatTriggered";
  return is_modifier ? GetContent().GetString(ability, AbilitiesColumnId::PlayerModifierId, "")
                     : "";
}

std::string_view GetBuffUid(std::string_view ability) {
  if (GetAbilityClass(ability) != "CombatAlways") return {};
  return GetContent().GetString(ability, AbilitiesColumnId::BuffId, "");
}

std::string_view GetScriptId(std::string_view ability) {
  if (GetAbilityClass(ability) != "CombatTriggered") return {};
  return GetContent().GetString(ability, AbilitiesColumnId::AbilityScript, "");
}

std::vector<std::string_view> GetModifiers(const std::vector<std::string_view>& abilities) {
  std::vector<std::string_view> modifiers;
  for (const std::string_view ability : abilities) {
    const std::string_view modifier = GetModifierUid(ability);
    // Drops combat abilities, for which the uid is empty, so the result can be shorter than
    // `abilities`.
    if (!modifier.empty()) modifiers.push_back(modifier);
  }
  return modifiers;
}

std::vector<std::string_view> GetAllActiveModifiers(const PlayerModel& player) {
  std::vector<std::string_view> abilities;
  for (const auto& [uid, character] : player.Characters) {
    UpdateCurrentAbilities(*character, abilities);
  }
  return GetModifiers(abilities);
}

int32_t GetModifiedUpgradeCost(const std::vector<std::string_view>& modifiers, int32_t cost) {
  // Discounts are applied one after the other, each to the rounded result of the one before: 90
  // and 50 turn 1000 into 900 and then 450.
  for (const std::string_view modifier : modifiers) {
    const Pellix::Row& row = GetContent().GetRow(SheetId::PlayerModifiers, modifier);
    const int32_t percent = row.GetInt(PlayerModifiersColumnId::Value);
    // A value below 1 is ignored, since it would make the upgrade free or its cost negative.
    if (percent < 1 ||
        row.GetString(PlayerModifiersColumnId::PlayerModifierType) != "UpgradeCost") {
      continue;
    }
    // Multiplied in 64 bits, because 90 times 2,000,000,000 doesn't fit into 32.
    const double exact = static_cast<double>(int64_t{percent} * cost) / 100;
    cost = Portway::SharedUtils::Saturate(Numbers::ToInt64(Numbers::RoundHalfEven(exact)));
  }
  return cost;
}

bool CheckRollAndStreakBreak(std::string_view uid, int32_t chance, int32_t roll,
                             Portway::LinkedHashMap<std::string, int32_t>& counters) {
  const int32_t* counter = counters.Find(uid);
  // Counts the current attempt too, so a uid without a counter is at attempt 1.
  const int32_t streak = counter ? *counter : 1;
  // The number of attempts that a success takes on average: 4 at 25 percent, 3 at 30. The check
  // for chances below 1 also prevents a division by zero.
  const auto expected = static_cast<int32_t>(
      chance < 1 ? 0 : Numbers::RoundHalfEven(100.0F / static_cast<float>(chance)));
  // Each attempt beyond the expected number adds the chance once more. At 25 percent, attempt 5
  // succeeds at 50 percent and attempt 7 at 100.
  const int64_t extra = streak > expected ? int64_t{chance} * (streak - expected) : 0;
  const bool succeeds = roll < chance + extra;
  counters.Set(uid, succeeds ? 1 : Portway::SharedUtils::AddWrapped(streak, 1));
  return succeeds;
}

}  // namespace Vantor::TarvoShared::PassiveAbilityUtils
