/*
 * Loads an authored scene, plays it by setting a parameter on its animators, and reports its end
 * once. The constructor requests the asset and `Instantiate` makes an inactive copy, hooks up
 * animation events and prepares the cameras. `PlayScene` blocks the player's input and stores the
 * callback; an "End" event, the skip button or a timer then leads to `OnComplete`. Every way out
 * goes through `StopPlaying`, which keeps the input counter balanced.
 */
#include "battle/cinematics/cinematic.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "content/configs/constants.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/animation/animator.h"
#include "platform/rendering/camera.h"
#include "presentation/animation/animation_event_object.h"
#include "screens/base/cinematic_screens.h"

namespace Vantor {

Cinematic::Cinematic(std::string_view asset_name, std::function<void()> on_ready,
                     bool is_ui_cinematic)
    : asset_name_(asset_name) {
  AssetManager& assets = Service::GetAssets();
  // The manifest entry has to exist before `Load` asks for the asset by this name.
  if (is_ui_cinematic) {
    assets.AddToManifest(asset_name_, asset_name_ + Constants::ASSETBUNDLE_EXT,
                         WebAssetType::BundledObject, WebAssetLocation::StreamingAssets);
  }
  asset_handle_ = assets.Load(asset_name, [this, is_ui_cinematic, on_ready = std::move(on_ready)](
                                              const Ref<EngineObject>& asset) {
    // If the asset is missing or of another type, the cinematic stays unloaded but `on_ready`
    // still runs, so the caller must check what it got, for instance by the result of `PlayScene`.
    if (const auto blueprint = As<SceneObject>(asset)) Instantiate(blueprint, is_ui_cinematic);
    on_ready();
  });
}

void Cinematic::Instantiate(const Ref<SceneObject>& blueprint, bool is_ui_cinematic) {
  asset_object_ = SceneObject::Copy(blueprint);
  // Hidden until `PlayScene` or `SetVisible` activates it.
  asset_object_->SetActive(false);
  asset_object_->FindAll(animators_, true);
  for (const Ref<Animator>& animator : animators_) {
    animator->GetObject()->Add<AnimationEventObject>(
        [this](const std::string& name) { OnAnimationEvent(name); });
  }
  if (is_ui_cinematic) return;

  EngineUtils::SetLayerRecursively(asset_object_, CameraLayer::CINEMATIC,
                                   CameraLayer::WHITELISTED_CHANGEABLE_LAYERS);
  asset_object_->FindAll(cameras_, true);
  if (cameras_.empty()) return;
  // A cinematic shows the battle's surroundings, but its own actors instead of the characters.
  const CameraManager& game_cameras = *GameService::Get().CameraManager;
  // The characters' layer is removed last, so it is gone even if the main camera draws it. For
  // example, 0011 joined with 1100 gives 1111, and removing 0001 leaves 1110.
  const uint32_t mask = (game_cameras.MainWorldCamera.GetCam()->GetCullingMask() |
                         CameraLayer::ToMask(CameraLayer::TRANS_VFX, CameraLayer::CINEMATIC)) &
                        ~CameraLayer::ToMask(CameraLayer::CHARACTER);
  for (const Ref<Camera>& camera : cameras_) camera->SetCullingMask(mask);
  // Added after the loop, so the game's own camera keeps its mask.
  cameras_.push_back(game_cameras.CinematicUICamera.GetCam());
}

Ref<Animator> Cinematic::GetAnimator() const {
  return animators_.empty() ? nullptr : animators_.front();
}

void Cinematic::SetVisible(bool is_visible) {
  if (!asset_object_) {
    return Debug::LogError("Cannot set visibility of a cinematic that is not loaded");
  }
  asset_object_->SetActive(is_visible);
}

bool Cinematic::PlayScene(int scene, std::function<void()> on_complete, bool suppress_skip_button) {
  if (!asset_object_) {
    Debug::LogError("Cannot play a cinematic that is not loaded");
    return false;
  }
  // A scene that is still playing is cut short: its input block is lifted before a new one is set,
  // and its callback is replaced without being called.
  StopPlaying();
  on_complete_ = std::move(on_complete);
  // The player's input is disabled until a clip signals the end, so a scene without clips must end
  // by itself.
  constexpr float kTimeWithoutClips = 1;
  // After one second without any clip, the end event is simulated, and its own delay brings the
  // total to about 1.1 s. `none_of` is true for an empty list, so a scene without animators ends
  // too.
  end_timer_.Start(kTimeWithoutClips, [this] {
    const auto has_clip = [](const Ref<Animator>& animator) { return animator->HasClip(); };
    if (std::ranges::none_of(animators_, has_clip)) {
      OnAnimationEvent(std::string(ANIMATION_EVENT_END));
    }
  });
  // The disabling is counted, so the flag records that this object owes exactly one `DecDisable`.
  Service::GetUserInput().IncDisable();
  is_input_disabled_ = true;
  // Activated first, since activating an animator resets its parameters.
  asset_object_->SetActive(true);
  for (const Ref<Animator>& animator : animators_) {
    animator->SetInteger(ANIMATION_NAME_SCENE, scene);
  }
  if (!suppress_skip_button && GameService::Get().ScreenPoolManager) {
    // Skipping goes straight to `OnComplete`, without the end event or its delay.
    skip_screen_ = CreateScreen<SkipScreen>([this] { OnComplete(); });
    skip_screen_->Open(ScreenMode::Cinematic);
  }
  return true;
}

void Cinematic::OnAnimationEvent(const std::string& event_name) {
  constexpr float kEndDelay = 0.1F;
  if (event_name == ANIMATION_EVENT_END) end_timer_.Start(kEndDelay, [this] { OnComplete(); });
  SendClientEvent(EventId::CinematicAnimationEventTriggered, Boxed(event_name));
}

void Cinematic::OnComplete() {
  // The callback's script may release the last reference.
  const std::shared_ptr<Cinematic> self = shared_from_this();
  // Stopping and emptying `on_complete_` come before the call, so the callback can start the next
  // scene with `PlayScene` without its new state being wiped.
  StopPlaying();
  if (const auto on_complete = std::exchange(on_complete_, {})) on_complete();
}

void Cinematic::StopPlaying() {
  end_timer_.Stop();
  // The member is cleared before the screen closes, so a call back into this method finds nothing
  // left to close.
  if (const Ref<SkipScreen> screen = std::exchange(skip_screen_, nullptr)) screen->Close(true);
  if (std::exchange(is_input_disabled_, false)) Service::GetUserInput().DecDisable();
}

void Cinematic::DestroyCinematic() {
  // The input block lasts as long as a scene is playing, so it serves as the sign of that. The
  // release goes ahead regardless.
  if (is_input_disabled_) {
    Debug::LogWarning(
        "[Cinematic.DestroyCinematic] Cinematic destroy attempted before cinematic was done!");
  }
  Release();
}

void Cinematic::Release() {
  StopPlaying();
  // Dropped without being called: a destroyed cinematic does not count as completed.
  on_complete_ = {};
  animators_.clear();
  cameras_.clear();
  // The copy goes before the handle of the asset it was made from.
  Destroy(std::exchange(asset_object_, nullptr));
  asset_handle_ = {};
}

}  // namespace Vantor
