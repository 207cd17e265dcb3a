#pragma once

#include <memory>

#include "core/web/iweb_manager.h"
#include "platform/scenes/behaviour.h"

namespace Pellix {
inline namespace Platform {
class AudioSource;
}
class WebManager;
}  // namespace Pellix

namespace Vantor {

/// The first picture, shown before any service exists: logos fade in with a sound and out again,
/// then the main scene is loaded. If the picture can't be loaded, the main scene follows at once.
class Splash final : public Pellix::Behaviour {
 public:
  static constexpr const char* MAIN_SCENE_NAME = "MainScene";
  /// The picture's parent in the scene.
  static constexpr const char* CANVAS_NAME = "UICamera/Canvas";
  static constexpr const char* UI_ASSET_NAME = "ui_splash";
  static constexpr const char* UI_ASSET_PATH = "ui_splash.assetbundle";
  static constexpr const char* AUDIO_ASSET_NAME = "spl_splashScreen_lumeblade";
  static constexpr const char* AUDIO_ASSET_PATH = "audio_splash.assetbundle";

  Splash();
  ~Splash() override;

  /// Loads the main scene behind a black picture. Also used to restart the game.
  static void LoadMainScene();

 private:
  void OnStart() override;
  void OnDestroyed() override { Unload(); }

  /// Calls `on_loaded` with null if the shipped bundle can't be loaded.
  void FetchAsset(const char* path, void (Splash::*on_loaded)(const Pellix::Ref<Pellix::Bundle>&));
  void OnScreenLoaded(const Pellix::Ref<Pellix::Bundle>& bundle);
  void OnAudioLoaded(const Pellix::Ref<Pellix::Bundle>& bundle);
  void RegisterAssetLoaded();

  Pellix::Routine Show();
  void StartFade(float alpha, float seconds);
  void Unload();

  std::unique_ptr<Pellix::WebManager> web_manager_;
  int assets_to_load_ = 2;
  Pellix::Ref<Pellix::Bundle> splash_bundle_;
  Pellix::Ref<Pellix::Bundle> audio_bundle_;
  Pellix::Ref<Pellix::SceneObject> picture_;
  Pellix::Ref<Pellix::AudioSource> audio_source_;
};

}  // namespace Vantor
