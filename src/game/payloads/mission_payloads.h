#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/vantor.h"
#include "platform/scenes/object.h"

namespace Vantor {

struct MissionModel;
using MissionModels = std::vector<std::shared_ptr<MissionModel>>;

/// The payload of `ScriptLevelStarted`.
struct MissionBeginEventInfo final : Object {
  MissionModels Missions;
  bool IsIntroAnimationSuppressed = false;
  bool IsIntroScreenSuppressed = false;
};

/// The payload of `ScriptLevelCompleted`, `MissionCompleted` and `MissionEndSeen`.
struct MissionCompleteEventInfo final : Object {
  /// For a player who gives up a campaign battle: skips the end sequence and the result screen.
  void SetPveQuit(char winning_team) {
    WinTeam = winning_team;
    Missions.clear();
    SuppressEndSequence = SuppressEndScreen = HasLoserQuit = true;
  }

  /// A team's letter; '=' for a draw, '!' if all have lost, '-' if the battle was called off.
  char WinTeam = 'b';
  MissionModels Missions;
  bool SuppressEndSequence = false;
  bool SuppressEndSequenceVictory = false;
  bool SuppressEndSequenceDefeat = false;
  bool SuppressEndScreen = false;
  /// The loser has given up, or has left.
  bool HasLoserQuit = false;
};

/// The payload of `PvpScoreUpdated`.
struct PvpScoreEventInfo final : Object {
  PvpScoreEventInfo(int32_t team_a, int32_t team_b) : TeamAScore(team_a), TeamBScore(team_b) {}

  int32_t TeamAScore;
  int32_t TeamBScore;
};

}  // namespace Vantor
