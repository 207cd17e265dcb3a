#pragma once

#include <cstdint>
#include <optional>

#include "backend/args/player_id_args.h"
#include "platform/text/enum_table.h"

namespace Vantor {

// Arguments of testers' commands. Except for accounts, their effects end with the process.

/// How the backend fails.
PELLIX_ENUM(FaultKind, None,
            // The command is not run.
            Status, Hang, ServerError, Garbage, Empty, TooFewResults,
            // It is run and stored, and then the connection breaks.
            LoseReply,
            // The process is killed.
            DieBeforeStoring, DieAfterStoring);

/// Of "local.fail".
struct FailArgs {
  /// The command that meets the fault, or "director".
  TarvoShared::OptionalText Action = {};
  /// The name of a `FaultKind`.
  TarvoShared::OptionalText Kind = "Status";
  int32_t Status = 0;
  /// So many times; 0 takes the fault back.
  int32_t Count = 1;

  JSON_RECORD(Action, Kind, Status, Count);
};

/// Of "local.setClock". A game learns of it with its next reply. Its commands are refused while it
/// is ahead of the backend.
struct SetClockArgs {
  /// As content writes dates; missing for now.
  TarvoShared::OptionalText Date = {};
  int32_t PlusSeconds = 0;

  JSON_RECORD(Date, PlusSeconds);
};

/// Of "local.grow". Without a player it is for all accounts that are made from now on. What is 0 or
/// missing stays. A game that runs must log in again.
struct GrowArgs {
  TarvoShared::OptionalText PlayerId = {};
  int32_t Level = 0;
  /// Has lots of all currencies, shards and upgrades.
  bool IsRich = false;
  /// So many of each.
  std::optional<TarvoShared::TextMap<int32_t>> Items = {};
  /// And all squads.
  bool HasAllCharacters = false;
  int32_t CharacterLevel = 0;
  bool HasAllMissions = false;
  /// Completed.
  std::optional<TarvoShared::TextList> Tutorials = {};
  int32_t Rating = 0;
  /// Won now, on top of the others.
  int32_t ArenaWins = 0;

  JSON_RECORD(PlayerId, Level, IsRich, Items, HasAllCharacters, CharacterLevel, HasAllMissions,
              Tutorials, Rating, ArenaWins);
};

}  // namespace Vantor
