/*
 * Plays the splash and then hands over to the main scene. Two bundles, one with the picture and
 * one with the sound, are fetched side by side, and a shared counter starts the `Show` routine
 * when both have been dealt with. `Show` then fades in, holds, fades out, frees everything and
 * loads the main scene. A missing sound only makes the splash silent, while a missing picture
 * skips `Show` altogether.
 */
#include "app/splash.h"

#include "camera_input/scene_loader_component.h"
#include "content/configs/constants.h"
#include "content/configs/pref_constants.h"
#include "core/vantor.h"
#include "core/web/web_manager.h"
#include "platform/audio/audio_listener.h"
#include "platform/audio/audio_source.h"
#include "platform/scenes/application.h"
#include "platform/scenes/scene.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"
#include "platform/system/folders.h"
#include "platform/system/preferences.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace Vantor {

namespace {

// The durations of the phases, in seconds of scaled time.
constexpr float kFadeIn = 0.75F;
constexpr float kHold = 2.5F;
constexpr float kFadeOut = 0.5F;
// The black pause after the assets are freed and before the scene loader is created.
constexpr float kDarkness = 0.15F;

/// Null, with a warning on the console, if the bundle has no asset of that name and type.
template <class T>
Ref<T> Read(const Ref<Bundle>& bundle, const std::string& name) {
  if (!bundle) return nullptr;
  const Ref<T> asset = As<T>(bundle->ReadNow(name));
  if (!asset) Console::Write(ConsoleType::Warning, "The splash goes without " + name);
  return asset;
}

}  // namespace

// Defined here, where `WebManager` is a complete type; the header only declares it, and the
// `unique_ptr` must be able to delete it.
Splash::Splash() = default;
Splash::~Splash() = default;

void Splash::OnStart() {
  Application::SetRunsInBackground(true);
  web_manager_ = std::make_unique<WebManager>(this);
  FetchAsset(UI_ASSET_PATH, &Splash::OnScreenLoaded);
  FetchAsset(AUDIO_ASSET_PATH, &Splash::OnAudioLoaded);
}

void Splash::FetchAsset(const char* path, void (Splash::*on_loaded)(const Ref<Bundle>&)) {
  web_manager_->Fetch({.Url = Folders::GetShipped() + "/" + path,
                       .Type = WebAssetType::Bundle,
                       .Location = WebAssetLocation::StreamingAssets,
                       .OnFetch = [this, on_loaded](WebAsset asset, const std::string&, bool) {
                         // A failed fetch leaves another alternative in the variant, which becomes
                         // a null bundle here.
                         const auto* bundle = std::get_if<Ref<Bundle>>(&asset);
                         (this->*on_loaded)(bundle ? *bundle : nullptr);
                       }});
}

void Splash::OnScreenLoaded(const Ref<Bundle>& bundle) {
  splash_bundle_ = bundle;
  const auto blueprint = Read<SceneObject>(bundle, UI_ASSET_NAME);
  // Leaves without registering, so the counter can't reach zero: `Show` never starts, and the main
  // scene is not loaded a second time.
  if (!blueprint) return LoadMainScene();
  picture_ = SceneObject::Copy(blueprint, Scene::Find(CANVAS_NAME));
  picture_->SetLocalPosition({});
  picture_->SetLocalScale(Vector3::One());
  if (const auto frame = picture_->Get<RectTransform>()) {
    // Anchors in opposite corners with no size difference stretch the picture over its whole
    // parent.
    frame->SetAnchorMin({0, 0});
    frame->SetAnchorMax({1, 1});
    frame->SetSizeDelta({0, 0});
  }
  // Sets the images transparent at once, since the sound may still be loading and the fade-in must
  // start from nothing.
  StartFade(0, 0);
  RegisterAssetLoaded();
}

void Splash::OnAudioLoaded(const Ref<Bundle>& bundle) {
  audio_bundle_ = bundle;
  if (const auto clip = Read<AudioClip>(bundle, AUDIO_ASSET_NAME)) {
    audio_source_ = GetObject()->Add<AudioSource>();
    audio_source_->SetClip(clip);
    audio_source_->SetVolume(Preferences::GetFloat(PrefConstants::PREF_EFFECTS_VOLUME, 1));
    GetObject()->Add<AudioListener>();
  }
  // Reached with or without a clip, so a missing sound can't hold up the picture.
  RegisterAssetLoaded();
}

void Splash::RegisterAssetLoaded() {
  if (--assets_to_load_ == 0) StartRoutine(Show());
}

Routine Splash::Show() {
  // Each phase takes at least one frame. After a late frame, the next phase is shorter.
  float due = Clock::GetScaledTime();
  // `due` is counted from the start of the routine, at 3.25, 3.75 and 3.9 seconds. If the first
  // phase ends late at 3.45, the second has only 0.3 seconds left.
  const auto is_ahead = [&] { return Clock::GetScaledTime() < due; };

  StartFade(1, kFadeIn);
  if (audio_source_) audio_source_->Play();
  due += kFadeIn + kHold;
  do {
    co_await NextFrame();
  } while (is_ahead());

  StartFade(0, kFadeOut);
  due += kFadeOut;
  do {
    co_await NextFrame();
  } while (is_ahead());

  Unload();
  due += kDarkness;
  do {
    co_await NextFrame();
  } while (is_ahead());

  LoadMainScene();
}

void Splash::StartFade(float alpha, float seconds) {
  // Only direct children are faded, and those without an image are passed over. Without a picture
  // the loop does nothing.
  for (int i = 0; picture_ && i < picture_->GetChildCount(); i++) {
    const auto image = picture_->GetChild(i)->Get<Image>();
    if (!image) continue;
    if (seconds > 0) {
      image->CrossFadeAlpha(alpha, seconds, /*ignores_time_scale=*/false);
    } else {
      image->SetTintAlpha(alpha);
    }
  }
}

// Called by `Show` and again when the object is destroyed, which covers a splash that ends early.
// The picture and the source go before the bundles that their assets come from.
void Splash::Unload() {
  Pellix::Destroy(picture_);
  Pellix::Destroy(audio_source_);
  Pellix::Destroy(splash_bundle_);
  Pellix::Destroy(audio_bundle_);
}

void Splash::LoadMainScene() {
  SceneLoaderComponent::CreateSceneLoader(
      MAIN_SCENE_NAME, {0, 0, 0, 1}, Constants::SCENE_LOADER_NAME, Constants::LOAD_SCREEN_NAME);
}

}  // namespace Vantor
