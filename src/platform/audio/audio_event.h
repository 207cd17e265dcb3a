#pragma once

#include <string>
#include <vector>

#include "platform/audio/audio_clip.h"
#include "platform/rendering/shown_asset.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// A bank's reaction to a posted event. The event exists while this is enabled, and what it
/// plays ends with it.
class AudioEvent final : public CopyableComponent<AudioEvent> {
 public:
  /// The same name again finds the event that came first.
  std::string Event;
  float Volume = 1;
  bool Loops = false;
  /// Music and the like: played again while it plays, it just goes on.
  bool IsSingle = false;
  /// Seconds from the clip's start. Each time it begins at the next of them, so that music which is
  /// often begun does not always sound the same.
  std::vector<float> Beginnings;
  /// Events that end when this one is played.
  std::vector<std::string> Stops;

  /// The clips take turns.
  void SetClips(const std::vector<Ref<AudioClip>>& clips);
  /// Null if there is none.
  ShownAsset<AudioClip> TakeClip();
  float TakeBeginning();

 private:
  void OnEnable() override;
  void OnDisable() override;

  std::vector<ShownAsset<AudioClip>> clips_;
  size_t turn_ = 0;
  size_t beginning_ = 0;
};

}  // namespace Pellix::inline Platform
