#pragma once

#include <functional>
#include <memory>

#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "game/payloads/mission_payloads.h"
#include "platform/math/vector.h"
#include "ui/framework/screen_manager.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

struct BattleIntroOptions {
  /// Shows the arena's countdown, not the mission's briefing.
  bool IsMultiplayer = false;
  bool SuppressAnimations = false;
  bool SuppressIntroScreen = false;
  /// The screen opens later, see `ShowIntroScreen`.
  bool DelayIntroScreen = false;
};

/// The intro of a battle: the hero walks in, the camera glides to its place behind him, and a
/// screen explains the task. When the screen closes, the HUD appears. Destroying this object ends
/// the intro.
class BattleIntroCinematicSequence final : private IViewFrameTimeObserver {
 public:
  /// `on_presentable`, which may be empty, is called when the scene can be shown to the player.
  BattleIntroCinematicSequence(const MissionModels& missions, std::function<void()> on_presentable,
                               const BattleIntroOptions& options);
  BattleIntroCinematicSequence(const BattleIntroCinematicSequence&) = delete;
  BattleIntroCinematicSequence& operator=(const BattleIntroCinematicSequence&) = delete;
  ~BattleIntroCinematicSequence();

  /// Starts the intro. To be called once, in the client's simulation.
  void Trigger();
  /// Opens the arena's countdown so that it ends when the match's clock reaches `PVP_TIME_INTRO`.
  /// `battle_time`: the clock's present time, in milliseconds.
  void ShowIntroScreen(int32_t battle_time);
  /// The first primary mission; null if there is none.
  const std::shared_ptr<MissionModel>& GetPrimaryMission() const { return mission_; }

 private:
  struct CameraPose {
    Vector3 Eye;
    Vector3 PointOfInterest;
  };

  void CreateIntroScreen();
  void BeginAnimations(Entity& hero);
  static CameraPose GetOffsetPose(const CameraPose& pose);
  void MoveHeroBack(Entity& hero) const;
  void OnViewFrameTime(float dt) override;
  /// `blend`: 0 at the start of the camera's glide, 1 at its end.
  void PlaceCamera(float blend) const;
  void TellPresentable();
  void OnAnimationsOver();
  void OnIntroScreenComplete();
  void SetCameraControl(bool take_control);

  const BattleIntroOptions options_;
  std::shared_ptr<MissionModel> mission_;
  std::function<void()> on_presentable_;
  OwnedScreen<IScreen> intro_screen_;
  bool has_camera_ = false;
  CameraPose from_;
  CameraPose to_;
  // The camera's glide, in seconds of view time: until its start, since its start, and in total.
  float delay_timeout_ = 0;
  float move_time_ = 0;
  float move_time_total_ = 0;
};

}  // namespace Vantor
