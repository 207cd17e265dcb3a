#include "platform/audio/component_settings.h"

#include "platform/audio/audio_event.h"
#include "platform/audio/audio_listener.h"
#include "platform/audio/audio_source.h"
#include "platform/blueprints/component_types.h"

namespace Pellix::inline Platform {

void RegisterAudioComponents() {
  ComponentType::Register<AudioListener>("AudioListener", {});
  ComponentType::Register<AudioSource>("AudioSource", {SettingOf<&AudioSource::SetClip>("Clip"),
                                                       SettingOf<&AudioSource::SetVolume>("Volume"),
                                                       SettingOf<&AudioSource::SetLoop>("Loops")});
  ComponentType::Register<AudioEvent>(
      "AudioEvent",
      {SettingOf<&AudioEvent::Event>("Event"), SettingOf<&AudioEvent::SetClips>("Clips"),
       SettingOf<&AudioEvent::Volume>("Volume"), SettingOf<&AudioEvent::Loops>("Loops"),
       SettingOf<&AudioEvent::IsSingle>("Single"), SettingOf<&AudioEvent::Stops>("Stops"),
       SettingOf<&AudioEvent::Beginnings>("Beginnings")});
}

}  // namespace Pellix::inline Platform
