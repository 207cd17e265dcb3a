#pragma once

#include <cstdint>

#include "core/host/timers.h"
#include "core/vantor.h"
#include "entities/component_base.h"
#include "entities/system.h"

namespace Vantor {

struct MissionCompleteEventInfo;

/// The progress of a battle, replicated from the authoritative simulation to its peers.
struct MissionProgress {
  bool IsOnePlayerJoined = false;
  bool AreAllPlayersLoaded = false;
  bool HasEnded = false;
  bool SuppressOutroVictory = false;
  bool SuppressOutroDefeat = false;
  /// A team's letter, or one of the special values in `Constants`.
  char WinningTeam = 0;
  /// The loser has given up, or has left.
  bool HasLoserQuit = false;
  /// The backend has replied to the report of the end, or will not reply.
  bool IsReadyWithResults = false;
  // Clocks in milliseconds; -1 until they start. Only the arena starts them.
  int32_t BattleTime = -1;  // Since the battle began.
  int32_t JoinedTime = -1;  // Since the first player joined.
};

/// Sends events when all players have loaded, the battle ends, and its results are ready.
class MissionComponent final : public CustomComponent<MissionComponent>, public MissionProgress {
 public:
  // Real seconds.
  static constexpr float RESULTS_TIMEOUT_DURATION = 20;
  static constexpr float END_WAIT_TIME = 1.5F;

  /// The component of the current simulation's battle, or null.
  static MissionComponent* GetCurrent();

  void Update(uint32_t dt);

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;
  void OnEnded();
  void OnResultsReady();

  bool did_send_loaded_event_ = false;
  bool did_send_end_event_ = false;
  bool did_send_timer_event_ = false;
  TrueTimer mission_end_timer_;
  TrueTimer results_timeout_timer_;
};

/// Steps the one entity that has a `MissionComponent`, and changes its progress.
class MissionSimSystem final : public SimSystem {
 public:
  MissionSimSystem() : SimSystem(SystemId::Mission) {}

  /// The current simulation must be in a battle.
  static MissionSimSystem& GetCurrent();

  void SetOnePlayerAsJoined() { Set(&MissionProgress::IsOnePlayerJoined); }
  void SetAllPlayersAsLoaded() { Set(&MissionProgress::AreAllPlayersLoaded); }
  // For each of these functions, only the first call has an effect.
  void StartMission();
  void EndMission(const MissionCompleteEventInfo& info);
  void CompleteMissionEndCommand() { Set(&MissionProgress::IsReadyWithResults); }

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
  void Set(bool MissionProgress::*flag);
};

}  // namespace Vantor
