#pragma once

#include <cstdint>
#include <optional>

#include "backend/args/player_id_args.h"
#include "platform/text/enum_table.h"

namespace Vantor {

// Arguments of commands for testers. Faults, a changed clock and the settings for new accounts only
// last until the services are stopped.

/// Simulated faults of the backend.
PELLIX_ENUM(FaultKind, None,
            // With these faults, the command isn't run.
            Status, Hang, ServerError, Garbage, Empty, TooFewResults,
            // The command is run and stored, but the connection is closed within the reply.
            LoseReply,
            // The services are killed before or after the command is stored.
            DieBeforeStoring, DieAfterStoring);

/// The arguments of the testers' command "local.fail", which simulates a fault of the backend.
struct FailArgs {
  /// The name of the command that fails, or "director" for the first request of a game.
  TarvoShared::OptionalText Action = {};
  /// The name of a `FaultKind`.
  TarvoShared::OptionalText Kind = "Status";
  int32_t Status = 0;
  /// How many times the command fails; 0 cancels the fault.
  int32_t Count = 1;

  JSON_RECORD(Action, Kind, Status, Count);
};

/// The arguments of "local.setClock", which changes the backend's time. A running game learns the
/// new time from the next reply that it receives. Until then, the backend refuses the player's
/// actions if the game's clock is over a minute ahead, or over a day behind.
struct SetClockArgs {
  /// The new date, in the same format as dates in the game's content data. If it is missing, the
  /// current time is used.
  TarvoShared::OptionalText Date = {};
  int32_t PlusSeconds = 0;

  JSON_RECORD(Date, PlusSeconds);
};

/// The arguments of "local.grow", which gives an account progress. If the player id is missing, the
/// command applies to all accounts that are created afterwards. Fields that are 0 or missing change
/// nothing. A running game must log in again to see the changes.
struct GrowArgs {
  TarvoShared::OptionalText PlayerId = {};
  int32_t Level = 0;
  /// Sets the amounts of all currencies, shards and upgrades to high values.
  bool IsRich = false;
  /// The new amount of each item. It replaces the player's current amount.
  std::optional<TarvoShared::TextMap<int32_t>> Items = {};
  /// Unlocks all characters and squads.
  bool HasAllCharacters = false;
  int32_t CharacterLevel = 0;
  bool HasAllMissions = false;
  /// Tutorials to mark as completed.
  std::optional<TarvoShared::TextList> Tutorials = {};
  int32_t Rating = 0;
  /// The number of arena wins to add.
  int32_t ArenaWins = 0;

  JSON_RECORD(PlayerId, Level, IsRich, Items, HasAllCharacters, CharacterLevel, HasAllMissions,
              Tutorials, Rating, ArenaWins);
};

}  // namespace Vantor
