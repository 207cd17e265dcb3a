#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "camera_input/wipe_camera.h"
#include "core/host/timers.h"
#include "presentation/audio/audio_payloads.h"

namespace Pellix::inline Platform {
class Animator;
}

namespace Vantor {

class SkipScreen;

/// An authored scene with its own animators and usually cameras. It normally ends when a clip sends
/// the event "End"; until then, the player can at most skip it. Scripts can share a cinematic.
class Cinematic final : public KeepsMusic, public std::enable_shared_from_this<Cinematic> {
 public:
  static constexpr std::string_view ANIMATION_NAME_SCENE = "Scene";
  static constexpr int ANIMATION_SCENE_MAIN = 1;
  static constexpr std::string_view ANIMATION_EVENT_END = "End";

  /// `on_ready` runs after the constructor, also if the asset can't be loaded. A UI cinematic ships
  /// with the program, and is drawn by the cameras of the screens.
  Cinematic(std::string_view asset_name, std::function<void()> on_ready, bool is_ui_cinematic);
  Cinematic(const Cinematic&) = delete;
  Cinematic& operator=(const Cinematic&) = delete;
  ~Cinematic() override { Release(); }

  const std::string& GetAssetName() const { return asset_name_; }
  /// The scene's own cameras, then `CinematicUICamera`; empty for a UI cinematic.
  const CameraSet& GetCameras() const { return cameras_; }
  /// The first animator; null unless the cinematic is loaded.
  Ref<Animator> GetAnimator() const;
  bool IsVisible() const { return asset_object_ && asset_object_->IsActive(); }
  void SetVisible(bool is_visible);

  /// False if the cinematic is not loaded; `on_complete` is not called then.
  bool PlayScene(int scene, std::function<void()> on_complete, bool suppress_skip_button);
  /// Ends the cinematic, also for other scripts that share it.
  void DestroyCinematic();

 private:
  void Instantiate(const Ref<SceneObject>& blueprint, bool is_ui_cinematic);
  void OnAnimationEvent(const std::string& event_name);
  void OnComplete();
  void StopPlaying();
  void Release();

  const std::string asset_name_;
  AssetHandle asset_handle_;
  Ref<SceneObject> asset_object_;
  std::vector<Ref<Animator>> animators_;
  CameraSet cameras_;
  std::function<void()> on_complete_;
  bool is_input_disabled_ = false;
  Ref<SkipScreen> skip_screen_;
  TrueTimer end_timer_;
};

}  // namespace Vantor
