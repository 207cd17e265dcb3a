#include "backend/args/character_args.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "player_meta/meta_support.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"

namespace Vantor::PlayerMetaUtils {

RecordList<Rules::CharacterData> GetCharacters() { return ListRecords(GetPlayer()->Characters); }
int32_t GetCharacterCount() { return GetPlayer()->Characters.GetCount(); }

std::shared_ptr<Rules::CharacterData> GetCharacterDataIfUnlocked(Uid character) {
  return FindRecord(GetPlayer()->Characters, character);
}

int32_t ComputeTotalPowerFromCollection() {
  return Rules::ComputeTotalPowerFromCollection(*GetPlayer());
}

int32_t GetCharLevelBonus() { return GetPlayer()->CharLevelBonus; }
int32_t GetBonusPower() { return GetPlayer()->PowerBonus; }

int32_t GetTotalMissionCharacterPower(Uid character) {
  const auto owned = GetCharacterDataIfUnlocked(character);
  return owned ? owned->GetPowerLevel() + GetBonusPower() : 0;
}

// Unlocking and upgrading

template <class Args = Rules::CharacterArgs>
static Args MakeCharacterArgs(Uid character) {
  Args args;
  args.CharacterUid = character;
  return args;
}

bool IsCharacterUnlockable(Uid character) {
  return Rules::IsCharacterUnlockable(*GetPlayer(), character);
}

bool UnlockCharacter(Uid character) {
  return Predict({"character.unlock", MakeCharacterArgs(character),
                  Announce(EventId::CharacterUnlockServerCommandCompleted)},
                 [&](PlayerModel& player) { Rules::UnlockCharacter(player, character); });
}

bool RankUpCharacter(Uid character) {
  return Predict({"character.rankUp", MakeCharacterArgs(character),
                  Announce(EventId::CharacterRankUpServerCommandCompleted)},
                 [&](PlayerModel& player) { Rules::RankUpCharacter(player, character); });
}

bool ApplyXPItemsToCharacter(Uid character, int32_t count) {
  auto args = MakeCharacterArgs<Rules::CharacterApplyXpItemsArgs>(character);
  args.NumXpItems = count;
  return Predict({"character.applyXpItems", std::move(args)}, [&](PlayerModel& player) {
    Rules::ApplyXpItemsToCharacter(player, character, count);
  });
}

std::string GetOwnedCharacterUpgradeItem(Uid character, int slot) {
  return std::string(Rules::GetOwnedCharacterUpgradeItem(*GetPlayer(), character, slot));
}

int32_t GetNumOwnedCharacterUpgradeItems(Uid character, int slot) {
  return Rules::GetNumOwnedCharacterUpgradeItems(*GetPlayer(), character, slot);
}

int32_t GetCharacterSlotUpgradeCost(Uid character, int slot) {
  const auto player = GetPlayer();
  return Rules::GetCharacterSlotUpgradeCost(*player, Rules::GetCharacter(*player, character), slot);
}

bool UpgradeCharacterSlot(Uid character, int slot, Uid item) {
  auto args = MakeCharacterArgs<Rules::CharacterSlotUpgradeArgs>(character);
  args.ItemUid = item;
  args.Slot = slot;
  return Predict(
      {"character.upgradeSlot", std::move(args),
       Announce(EventId::CharacterAbilitySlotUpgradeServerCommandCompleted)},
      [&](PlayerModel& player) { Rules::UpgradeCharacterSlot(player, character, slot, item); });
}

// Resting

bool IsCharacterRewardEligible(const Rules::CharacterData* character) {
  UpdateTime();
  return character && Rules::IsCharacterRewardEligible(*character);
}

bool HealCharacter(Uid character, std::string_view context) {
  auto args = MakeCharacterArgs(character);
  args.Context = context;
  return Predict(
      {"character.heal", std::move(args)},
      [&](PlayerModel& player) { Rules::HealCharacter(player, character); },
      [&] { SendClientEvent(EventId::CharacterHealed, Boxed(std::string(character))); });
}

void RefreshCharactersEnergyCost() {
  Predict({"character.refreshEnergyCost", Rules::CharacterRefreshEnergyCostArgs()},
          Rules::RefreshCharactersEnergyCost, [] { SendClientEvent(EventId::CharactersRested); });
}

// The team

Uids GetCharacterSelection() { return ToUids(GetPlayer()->CharSelection); }

bool SelectCharacters(const Uids& characters, bool entering_pvp) {
  const Rules::TextList team(characters.begin(), characters.end());
  Rules::CharactersSelectArgs args;
  args.Characters = team;
  args.EnteringPvP = entering_pvp;
  return Predict({"characters.select", std::move(args)},
                 [&](PlayerModel& player) { Rules::UpdateCharacterSelection(player, team); });
}

RecordList<Rules::SquadData> GetSquads() { return ListRecords(GetPlayer()->Squads); }

std::shared_ptr<Rules::SquadData> GetSquadDataIfUnlocked(Uid squad) {
  return FindRecord(GetPlayer()->Squads, squad);
}

std::string GetSquadSelection() { return GetPlayer()->SquadSelection.value_or(""); }

bool SelectSquad(Uid squad) {
  const Rules::OptionalText choice = squad.empty() ? std::nullopt : Rules::OptionalText(squad);
  Rules::SquadSelectArgs args;
  args.Squad = choice;
  return Predict({"squad.select", std::move(args)},
                 [&](PlayerModel& player) { Rules::UpdateSquadSelection(player, choice); });
}

}  // namespace Vantor::PlayerMetaUtils
