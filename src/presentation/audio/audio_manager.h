#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"
#include "presentation/audio/audio_event_manager.h"

namespace Vantor {

/// Brings the three banks of sounds into the scene: that of the menus at the start, a small one for
/// a new player's first battle, and the main one from the content server when he is first at home.
class AudioManager {
 public:
  /// Calls back when the menus' bank is there, or has failed, which is fatal.
  void LoadAppStartupAudio(std::function<void()> on_loaded);
  /// Calls back when the main bank is there or has failed; at once if it is there. Begins its load,
  /// also after a failure.
  void WaitForMainAudio(std::function<void()> on_loaded);
  /// Or has failed, and is not on its way again.
  bool IsMainAudioLoaded() const { return is_main_audio_loaded_; }

 private:
  /// A bank's events can be played while this lives.
  class Bank {
   public:
    Bank() = default;
    Bank(const Bank&) = delete;
    Bank& operator=(const Bank&) = delete;
    ~Bank() { Destroy(copy_); }

    /// Counts only if the bank is neither there nor on its way. Calls back with whether it is
    /// there.
    void Load(std::string_view name, std::string_view path, WebAssetLocation location,
              std::function<void(bool)> on_loaded);
    bool IsLoaded() const { return copy_ != nullptr; }

   private:
    AssetHandle asset_;
    Ref<SceneObject> copy_;
  };

  void OnMenuAudioLoaded(bool is_loaded);
  void LoadFueAudio();
  void LoadMainAudio();

  Bank menu_;
  Bank fue_;
  Bank main_;
  bool is_main_audio_loaded_ = false;
  std::vector<std::function<void()>> on_main_audio_loaded_;
  AudioEventManager event_manager_;
  EventObservers events_;
};

}  // namespace Vantor
