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
  /// The screen is the arena's countdown, not the mission's briefing.
  bool IsMultiplayer = false;
  bool SuppressAnimations = false;
  bool SuppressIntroScreen = false;
  /// The screen opens by itself, later.
  bool DelayIntroScreen = false;
};

/// Before a battle is played: the hero walks in, the camera glides to its place behind him, and a
/// screen says what is to be done. When that closes the HUD shows. Destroying this ends it all.
class BattleIntroCinematicSequence final : private IViewFrameTimeObserver {
 public:
  /// `on_presentable`, if there is one, comes when the picture is fit to be shown.
  BattleIntroCinematicSequence(const MissionModels& missions, std::function<void()> on_presentable,
                               const BattleIntroOptions& options);
  BattleIntroCinematicSequence(const BattleIntroCinematicSequence&) = delete;
  BattleIntroCinematicSequence& operator=(const BattleIntroCinematicSequence&) = delete;
  ~BattleIntroCinematicSequence();

  /// Once, in the client's simulation.
  void Trigger();
  /// Lets the arena's countdown open in time. `battle_time`: milliseconds.
  void ShowIntroScreen(int32_t battle_time) const;
  /// The first primary one; null if there is none.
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
  /// `blend`: from 0 for the beginning of the glide to 1 for its end.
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
  // Seconds of view time: before the glide, of the glide so far, and of all of it.
  float delay_timeout_ = 0;
  float move_time_ = 0;
  float move_time_total_ = 0;
};

}  // namespace Vantor
