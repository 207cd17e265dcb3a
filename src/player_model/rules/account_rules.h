#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// The player's name, level, time zone and tutorials. A rule that throws, usually a
// `RuleException`, leaves the account as it was; so do all rules in this folder.

void UpdateDisplayName(AccountDetails& account, const OptionalText& name);
/// The player must have the avatar already.
void UpdateAvatar(AccountDetails& account, std::string_view avatar);
void UnlockAvatar(AccountDetails& account, std::string_view avatar);
/// Throws if there is no such avatar.
void ValidateAvatar(std::string_view avatar);
/// Throws what `IncrementAccountXp` would: content must know the account's level.
void ValidateAccountXp(const AccountDetails& account);
/// Grants the account the experience for one rested character in a mission. Raises it by one level
/// at most.
void IncrementAccountXp(PlayerModel& player);

/// `offset`: hours east of UTC. Ignored soon after the last change, since each change moves the
/// times at which rewards are due.
void UpdateTimeZoneOffset(PlayerModel& player, double offset);
/// Clamps most times of past events to now, and of expected ones to a day from now. Otherwise a
/// clock that once was ahead would stop the daily rewards until the time that it showed.
void ForgetTheFuture(PlayerModel& player);

// Things that the player has seen: keys of `Seeable`, or stores.

bool HasSeen(const PlayerModel& player, std::string_view key);
/// 0 while `key` counts as unseen.
int64_t LastSeen(const PlayerModel& player, std::string_view key);
void MarkSeen(PlayerModel& player, std::string_view key, bool is_seen);

bool HasCompletedTutorial(const PlayerModel& player, std::string_view tutorial);
void CompleteTutorial(PlayerModel& player, std::string_view tutorial);
/// Whether the guided first hour is over.
bool HasCompletedFue(const PlayerModel& player);

/// After the guided first hour, until the player agrees; after three refusals only once a year.
bool CanAskToRateGame(const PlayerModel& player);
/// Records the player's answer. Unless `CanAskToRateGame`, answers within a year of the last one
/// are ignored, and later ones restart the count of refusals.
void AskToRateGame(PlayerModel& player, bool said_yes);

}  // namespace Vantor::TarvoShared
