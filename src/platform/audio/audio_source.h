#pragma once

#include "platform/audio/voices.h"
#include "platform/scenes/behaviour.h"

namespace Pellix::inline Platform {

/// Plays a clip, and one-shot clips over it. Disabling the source or deactivating its object stops
/// the clip, but not the one-shot clips.
class AudioSource final : public CopyableComponent<AudioSource, Behaviour> {
 public:
  AudioSource() = default;
  /// The copy is silent until `Play`.
  AudioSource(const AudioSource& other);

  const Ref<AudioClip>& GetClip() const { return clip_.Get(); }
  void SetClip(const Ref<AudioClip>& clip) { clip_ = clip; }
  /// 0 to 1.
  float GetVolume() const { return volume_; }
  void SetVolume(float volume);
  bool GetLoop() const { return loops_; }
  void SetLoop(bool loops);

  /// Restarts the clip if it is playing.
  void Play();
  /// Plays `clip` once, over whatever is playing. It can't be stopped or changed afterwards.
  void PlayOneShot(const Ref<AudioClip>& clip);
  void Stop();
  bool IsPlaying() const { return Voices::Find(voice_) != nullptr; }

 private:
  void OnDisable() override { Stop(); }

  ShownAsset<AudioClip> clip_;
  float volume_ = 1;
  bool loops_ = false;
  uint32_t voice_ = 0;
};

}  // namespace Pellix::inline Platform
