#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// Rules for unlocking characters and for raising their ranks, levels and slots.

/// Adds a character with its avatar, free of charge.
void AddCharacter(PlayerModel& player, std::string_view character);
/// Throws what `AddCharacter` would.
void ValidateNewCharacter(std::string_view character);
/// Adds the character in exchange for shards and soft currency.
void UnlockCharacter(PlayerModel& player, std::string_view character);
/// Whether the player lacks the character and can pay for it.
bool IsCharacterUnlockable(const PlayerModel& player, std::string_view character);
void RankUpCharacter(PlayerModel& player, std::string_view character);

int32_t GetXpItemAmountOwned(const PlayerModel& player);
bool HasEnoughXpItems(const PlayerModel& player, int32_t items);
void ApplyXpItemsToCharacter(PlayerModel& player, std::string_view character, int32_t items);
/// Raises the character by one level at most; surplus experience counts for the next call. A new
/// level makes the character rested, and may open slots.
void AddXpToCharacter(PlayerModel& player, std::string_view character, int32_t xp);

// A character's slots are raised, tier by tier, with soft currency and an item.

std::string_view GetCharacterSlotType(std::string_view character, int slot);
/// The price of the next tier, after the discounts that the player's characters give.
int32_t GetCharacterSlotUpgradeCost(const PlayerModel& player, const CharacterData& character,
                                    int slot);
/// Whether the item improves the character's slots of this type.
bool IsValidCharacterUpgradeItem(std::string_view character, std::string_view slot_type,
                                 std::string_view item);
/// The owned item that an upgrade should take; empty if none fits.
std::string_view GetOwnedCharacterUpgradeItem(const PlayerModel& player, std::string_view character,
                                              int slot);
int32_t GetNumOwnedCharacterUpgradeItems(const PlayerModel& player, std::string_view character,
                                         int slot);
/// Returns the soft currency spent. The item must fit, and is taken if the player has it.
int32_t UpgradeCharacterSlot(PlayerModel& player, std::string_view character, int slot,
                             std::string_view item);
/// Opens the slots for which the character's level is high enough.
void TryUnlockCharacterSlots(CharacterData& character);

}  // namespace Vantor::TarvoShared
