#include "platform/audio/audio_source.h"

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

AudioSource::AudioSource(const AudioSource& other)
    : CopyableComponent(other), clip_(other.clip_), volume_(other.volume_), loops_(other.loops_) {}

void AudioSource::SetVolume(float volume) {
  volume_ = volume;
  if (Voice* voice = Voices::Find(voice_)) voice->Volume = volume;
}

void AudioSource::SetLoop(bool loops) {
  loops_ = loops;
  if (Voice* voice = Voices::Find(voice_)) voice->Loops = loops;
}

void AudioSource::Play() {
  Stop();
  if (!IsEnabled() || !GetObject()->IsActiveInHierarchy()) return;
  voice_ = Voices::Start({.Clip = clip_, .Loops = loops_, .Volume = volume_});
}

void AudioSource::PlayOneShot(const Ref<AudioClip>& clip) {
  Voices::Start({.Clip = clip, .Volume = volume_});
}

void AudioSource::Stop() { Voices::Stop(std::exchange(voice_, 0)); }

}  // namespace Pellix::inline Platform
