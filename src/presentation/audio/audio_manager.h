#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"
#include "presentation/audio/audio_event_manager.h"

namespace Vantor {

/// Loads the menus' bank of sounds at the start, and the main bank from the content server when the
/// player first reaches the menus. A small third bank is loaded with the main one, or at the start
/// for a new player's first battle.
class AudioManager {
 public:
  /// Calls back when the menus' bank has loaded or failed; a failure is fatal.
  void LoadAppStartupAudio(std::function<void()> on_loaded);
  /// Calls back when the main bank has loaded or failed; at once if it is loaded. Otherwise starts
  /// the load, also after a failure.
  void WaitForMainAudio(std::function<void()> on_loaded);
  /// Also true after a failure, until `WaitForMainAudio` starts the load again.
  bool IsMainAudioLoaded() const { return is_main_audio_loaded_; }

 private:
  /// Keeps a bank of sounds loaded, so that its events can be played.
  class Bank {
   public:
    Bank() = default;
    Bank(const Bank&) = delete;
    Bank& operator=(const Bank&) = delete;
    ~Bank() { Destroy(copy_); }

    /// Does nothing if the bank is loaded or loading. Calls back with whether the load succeeded.
    void Load(std::string_view name, std::string_view path, WebAssetLocation location,
              std::function<void(bool)> on_loaded);
    bool IsLoaded() const { return copy_ != nullptr; }
    /// Whether the last load has failed because no complete response arrived.
    bool IsLost() const { return is_lost_; }

   private:
    AssetHandle asset_;
    Ref<SceneObject> copy_;
    bool is_lost_ = false;
  };

  void OnMenuAudioLoaded(bool is_loaded);
  void LoadFueAudio();
  void LoadMainAudio();
  /// Loads the main bank when this event next occurs in the menus.
  void LoadMainAudioOn(EventId event);

  Bank menu_;
  Bank fue_;
  Bank main_;
  bool is_main_audio_loaded_ = false;
  std::vector<std::function<void()>> on_main_audio_loaded_;
  AudioEventManager event_manager_;
  EventObservers events_;
};

}  // namespace Vantor
