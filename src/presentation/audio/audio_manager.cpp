#include "presentation/audio/audio_manager.h"

#include <utility>

#include "assets/content_loading_utils.h"
#include "camera_input/camera_manager.h"
#include "content/configs/constants.h"
#include "content/configs/pref_constants.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "match/running_battle.h"
#include "platform/audio/audio_listener.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

void AudioManager::Bank::Load(std::string_view name, std::string_view path,
                              WebAssetLocation location, std::function<void(bool)> on_loaded) {
  if (asset_) return;
  AssetManager& assets = Service::GetAssets();
  assets.AddToManifest(name, path, WebAssetType::BundledObject, location);
  asset_ =
      assets.Load(name, [this, on_loaded = std::move(on_loaded)](const Ref<EngineObject>& asset) {
        is_lost_ = asset_.IsLost();
        if (const auto blueprint = As<SceneObject>(asset)) {
          copy_ = EngineUtils::InstantiateSceneObject(blueprint);
        } else {
          asset_ = {};
        }
        on_loaded(IsLoaded());
      });
}

void AudioManager::LoadAppStartupAudio(std::function<void()> on_loaded) {
  menu_.Load("AudioManager", "audio_menu.assetbundle", WebAssetLocation::StreamingAssets,
             [this, on_loaded = std::move(on_loaded)](bool is_loaded) {
               OnMenuAudioLoaded(is_loaded);
               on_loaded();
             });
}

void AudioManager::OnMenuAudioLoaded(bool is_loaded) {
  if (is_loaded) {
    GameService::Get().CameraManager->MainWorldCamera.GetInnerCamTransform()->Add<AudioListener>();
    SendClientEvent(EventId::MusicVolumeChanged,
                    Boxed<float>(Preferences::GetFloat(PrefConstants::PREF_MUSIC_VOLUME, 1)));
    SendClientEvent(EventId::EffectsVolumeChanged,
                    Boxed<float>(Preferences::GetFloat(PrefConstants::PREF_EFFECTS_VOLUME, 1)));
  } else {
    FailFatally(FatalErrorEnum::AudioManagerInitialization,
                Service::GetLang().Get(StringId::SOUND_LOAD_ERROR_DESC));
  }
  if (!PlayerMetaUtils::HasCompletedFue()) LoadFueAudio();
  LoadMainAudioOn(EventId::WipeInFinished);
}

void AudioManager::LoadMainAudioOn(EventId event) {
  events_.OnClient(event, [this] {
    if (!RunningBattle::GetCurrent()) LoadMainAudio();
  });
}

void AudioManager::LoadFueAudio() {
  fue_.Load("AudioFUE", "audio_fue.assetbundle", WebAssetLocation::StreamingAssets,
            [](bool is_loaded) {
              if (!is_loaded) Debug::LogError("Couldn't load FUE audio asset bundle");
            });
}

void AudioManager::LoadMainAudio() {
  events_.Clear();
  LoadFueAudio();
  main_.Load("AudioMain", ContentLoadingUtils::GetAudioPath(Constants::AUDIO_MAIN_FILE),
             WebAssetLocation::WebServer, [this](bool is_loaded) {
               if (!is_loaded) {
                 Debug::LogErrorFormat("Couldn't load {0} audio asset bundle",
                                       "audio_main.assetbundle");
                 // Another attempt only helps if no complete response arrived.
                 if (main_.IsLost()) LoadMainAudioOn(EventId::UIScreenOpened);
               }
               is_main_audio_loaded_ = true;
               Debug::GuardEach(std::exchange(on_main_audio_loaded_, {}));
             });
}

void AudioManager::WaitForMainAudio(std::function<void()> on_loaded) {
  if (main_.IsLoaded()) return on_loaded();
  is_main_audio_loaded_ = false;
  on_main_audio_loaded_.push_back(std::move(on_loaded));
  LoadMainAudio();
}

}  // namespace Vantor
