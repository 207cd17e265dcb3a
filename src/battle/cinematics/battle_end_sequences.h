#pragma once

#include <functional>

#include "battle/cinematics/pause_info.h"
#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "match/game_mode.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

class BattleEndVfxScreen;

/// The sequence between the end of the fight and the results. It controls the camera, runs in real
/// time, and ends with `EventId::BattleEndSequenceCompleted`. If it is destroyed earlier, it
/// releases the camera and restores the normal speed, but doesn't send the event.
class BattleEndSequence : private ITrueFrameTimeObserver {
 public:
  BattleEndSequence(const BattleEndSequence&) = delete;
  BattleEndSequence& operator=(const BattleEndSequence&) = delete;
  virtual ~BattleEndSequence() { Stop(); }

 protected:
  BattleEndSequence() = default;

  void Start();
  void Complete();
  bool IsRunning() const { return is_running_; }

 private:
  void Stop();

  bool is_running_ = false;
};

/// Shows nothing: waits for the results, and then calls `on_show_end_screen`.
class BattleEndEmptySequence final : public BattleEndSequence {
 public:
  explicit BattleEndEmptySequence(std::function<void()> on_show_end_screen);

 private:
  void OnTrueFrameTime(float dt) override;

  std::function<void()> on_show_end_screen_;
};

/// Slow motion, then the outcome over a frozen battle, then a wipe to the results.
class BattleEndCinematicSequence final : public BattleEndSequence {
 public:
  enum class BattleEndCinematicState {
    None,
    Ready,
    SlowTime,
    ShowVictoryOrDefeat,
    ShowEndScreen,
    EndScreenLoaded,
    WipeInForEndScreen,
    Complete
  };

  explicit BattleEndCinematicSequence(VantorGameMode game_mode);
  ~BattleEndCinematicSequence() override;

  /// `on_show_end_screen` creates the screen with the results, if any; `on_end_battle` is called at
  /// `BattleManager::IsEndScreenReady`. With `is_pre_cinematic`, `on_show_end_screen` starts a
  /// cinematic instead, `on_end_battle` isn't called, and `DestroyIfPreCinematic` ends the
  /// sequence.
  void Trigger(std::function<void()> on_show_end_screen, std::function<void()> on_end_battle,
               bool is_pre_cinematic = false);
  void DestroyIfPreCinematic();

  BattleEndCinematicState GetState() const { return state_; }

 private:
  using State = BattleEndCinematicState;

  void OnTrueFrameTime(float dt) override;
  void SlowTime();
  void ShowVictoryOrDefeat();
  void ShowEndScreenOrCinematic();
  void WipeInForEndScreen();
  void OnWipeComplete();
  void CloseBanner();
  /// Scales the time of the client's simulation, the view and animations, not of a host's server.
  static void ScaleSystemTime(float scale);

  const VantorGameMode game_mode_;
  State state_ = State::None;
  std::function<void()> on_show_end_screen_;
  std::function<void()> on_end_battle_;
  bool is_pre_cinematic_ = false;
  /// The real seconds that remain of `SlowTime` or `ShowVictoryOrDefeat`.
  float end_timer_ = 0;
  PauseInfo pause_info_;
  OwnedScreen<BattleEndVfxScreen> vfx_screen_;
};

}  // namespace Vantor
