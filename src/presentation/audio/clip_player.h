#pragma once

#include <array>
#include <list>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "content/schema.h"
#include "core/time/time_observers.h"
#include "platform/audio/audio_source.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/enum_table.h"

namespace Pellix::Audio {

PELLIX_ENUM(AudioCategory, Effect, Dialogue, Music, Ambience, Count);

/// The framework's player of single clips, for content without banks: one source for each category,
/// and clips that are loaded when they are asked for. The game itself doesn't use it.
class AudioManager final : private ITrueFrameTimeObserver {
 public:
  static constexpr float WILL_PLAY_AFTER_LOAD = -1;

  /// `asset_name` and `category` are columns of the sheet that lists the clips.
  AudioManager(Column asset_name, Column category);
  AudioManager(const AudioManager&) = delete;
  AudioManager& operator=(const AudioManager&) = delete;
  ~AudioManager();

  /// Returns the clip's length in seconds, `WILL_PLAY_AFTER_LOAD`, or 0 if no clip begins. Music
  /// and ambience repeat.
  float PlayAudio(std::string_view uid);
  /// Plays random clips one after the other, for about `duration` seconds.
  void PlayAudioLoop(std::vector<std::string> uids, std::vector<int> weights, float duration);
  /// Empty if the weights add up to 0.
  static std::string_view GetRandomClip(std::span<const std::string> uids,
                                        std::span<const int> weights);
  /// Music and ambience fade out for a second. A clip that is requested meanwhile follows after
  /// that.
  void Stop(AudioCategory category);

  bool IsPlaying(AudioCategory category) const { return GetChannel(category).Source->IsPlaying(); }
  bool IsPlaying(AudioCategory category, std::string_view uid) const {
    return IsPlaying(category) && GetChannel(category).LastPlayed == uid;
  }
  // Values outside of 0 to 1 are ignored.
  void SetVolume(float volume);
  void SetVolume(AudioCategory category, float volume);

 private:
  struct Channel {
    Ref<AudioSource> Source;
    float Volume = 1;
    std::string LastPlayed;
    /// Seconds; 0 or less unless the channel is fading out.
    float FadeLeft = 0;
    std::string Next;
  };
  struct Clip {
    AudioCategory Category;
    AssetHandle Asset;
    bool IsSettled = false;
  };
  struct Looper {
    std::vector<std::string> Uids;
    std::vector<int> Weights;
    float TimeLeft;
    std::string Playing = {};
    float ClipTime = 0;
  };

  void OnTrueFrameTime(float dt) override;
  void Fade(Channel& channel, float dt);
  /// Returns false when the loop is over.
  bool Step(Looper& looper, float dt);
  float PlayAudioClip(const std::string& uid, const Clip& clip);
  void UnloadLastPlayed(Channel& channel);
  Channel& GetChannel(AudioCategory category) { return channels_[static_cast<size_t>(category)]; }
  const Channel& GetChannel(AudioCategory category) const {
    return channels_[static_cast<size_t>(category)];
  }

  Column asset_name_column_;
  Column category_column_;
  Ref<SceneObject> object_;
  std::array<Channel, static_cast<size_t>(AudioCategory::Count)> channels_;
  std::map<std::string, Clip, std::less<>> clips_;
  std::list<Looper> loopers_;
};

}  // namespace Pellix::Audio
