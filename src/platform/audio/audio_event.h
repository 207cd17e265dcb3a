#pragma once

#include <string>
#include <vector>

#include "platform/audio/audio_clip.h"
#include "platform/rendering/shown_asset.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Plays a clip of a sound bank when `Event` is posted to `AudioEvents`. Only reacts while enabled;
/// disabling it stops its sounds.
class AudioEvent final : public CopyableComponent<AudioEvent> {
 public:
  /// Of several `AudioEvent`s with this name, the one that was enabled first is played.
  std::string Event;
  float Volume = 1;
  bool Loops = false;
  /// For music and the like: posting it again doesn't restart it while it plays.
  bool IsSingle = false;
  /// Seconds from the clip's start. Each playback starts at the next of these, so that music which
  /// is often started varies.
  std::vector<float> Beginnings;
  /// Events whose sounds stop when this one is played.
  std::vector<std::string> Stops;

  /// Each playback uses the next clip.
  void SetClips(const std::vector<Ref<AudioClip>>& clips);
  /// The next clip in turn; null if there is none.
  ShownAsset<AudioClip> TakeClip();
  /// The next of `Beginnings` in turn; 0 if there is none.
  float TakeBeginning();

 private:
  void OnEnable() override;
  void OnDisable() override;

  std::vector<ShownAsset<AudioClip>> clips_;
  size_t turn_ = 0;
  size_t beginning_ = 0;
};

}  // namespace Pellix::inline Platform
