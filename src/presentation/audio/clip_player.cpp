/*
 * Plays single clips through one audio source per category, loading a clip when it is first
 * requested. A request goes from `PlayAudio` through the map of clips to `PlayAudioClip`, directly
 * if the load has settled and otherwise from its callback. Fades and random loops advance once per
 * frame in `OnTrueFrameTime`. Outside of effects, a channel's `LastPlayed` names the clip that is
 * unloaded when another one replaces it.
 */
#include "presentation/audio/clip_player.h"

#include <numeric>
#include <utility>

#include "content/content_database.h"
#include "core/host/service.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/time/true_time_engine.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "platform/audio/audio_listener.h"

namespace Pellix::Audio {

static bool Repeats(AudioCategory category) {
  return category == AudioCategory::Music || category == AudioCategory::Ambience;
}

AudioManager::AudioManager(Column asset_name, Column category)
    : asset_name_column_(asset_name),
      category_column_(category),
      object_(SceneObject::Create("Audio")) {
  object_->Add<AudioListener>();
  for (Channel& channel : channels_) channel.Source = object_->Add<AudioSource>();
  Service::GetTrueTime().RegisterFrameTimeObserver(this);
}

AudioManager::~AudioManager() {
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  Destroy(object_);
}

float AudioManager::PlayAudio(std::string_view uid) {
  if (uid.empty()) return 0;
  if (const auto known = clips_.find(uid); known != clips_.end()) {
    // A request for a clip that is still loading starts no second load, and the clip plays once
    // when it arrives.
    return known->second.IsSettled ? PlayAudioClip(known->first, known->second)
                                   : WILL_PLAY_AFTER_LOAD;
  }
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view asset_name = content.GetString(uid, asset_name_column_, "");
  if (asset_name.empty()) {
    Debug::LogWarningFormat("Cannot play audio for unknown uid: {0}", uid);
    return 0;
  }
  auto category =
      StringUtils::ParseEnum<AudioCategory>(content.GetString(uid, category_column_, ""));
  // `Count` is also the size of `channels_`, so as a category it would index past the end.
  if (category == AudioCategory::Count) category = AudioCategory::Effect;
  // The callback can keep this iterator because later insertions into a map leave it valid.
  const auto entry = clips_.emplace(uid, Clip{category, {}}).first;
  entry->second.Asset = Service::GetAssets().Load(asset_name, [this, entry](const auto&) {
    entry->second.IsSettled = true;
    PlayAudioClip(entry->first, entry->second);
  });
  return WILL_PLAY_AFTER_LOAD;
}

// Effects overlap, while the other categories hold one clip at a time. During a fade the uid is
// only noted in `Next`, where a later request replaces an earlier one, yet the clip's length is
// returned as if it had begun.
float AudioManager::PlayAudioClip(const std::string& uid, const Clip& clip) {
  const Ref<AudioClip> sound = As<AudioClip>(clip.Asset.Get());
  if (!sound) return 0;
  Channel& channel = GetChannel(clip.Category);
  if (clip.Category == AudioCategory::Effect) {
    channel.LastPlayed = uid;
    channel.Source->PlayOneShot(sound);
  } else if (channel.FadeLeft > 0) {
    channel.Next = uid;
  } else {
    if (IsPlaying(clip.Category, uid)) return 0;
    // When the same clip starts again after it has ended, its entry must stay, since `uid` and
    // `clip` refer into it.
    if (channel.LastPlayed != uid) UnloadLastPlayed(channel);
    channel.LastPlayed = uid;
    channel.Source->SetClip(sound);
    channel.Source->SetLoop(Repeats(clip.Category));
    channel.Source->Play();
  }
  return sound->GetLength();
}

void AudioManager::UnloadLastPlayed(Channel& channel) {
  channel.Source->Stop();
  clips_.erase(std::exchange(channel.LastPlayed, {}));
}

void AudioManager::Stop(AudioCategory category) {
  Channel& channel = GetChannel(category);
  if (!Repeats(category)) {
    UnloadLastPlayed(channel);
  } else if (channel.FadeLeft <= 0) {
    // A second call during the fade doesn't restart it.
    channel.FadeLeft = 1;
  }
}

void AudioManager::OnTrueFrameTime(float dt) {
  for (Channel& channel : channels_) {
    if (channel.FadeLeft > 0) Fade(channel, dt);
  }
  loopers_.remove_if([&](Looper& looper) { return !Step(looper, dt); });
}

// Scales the channel's own volume by the seconds left: at volume 0.8 with 0.25 s to go, the source
// gets 0.2. The last step restores the full volume for the next clip.
void AudioManager::Fade(Channel& channel, float dt) {
  channel.FadeLeft -= dt;
  const bool is_over = channel.FadeLeft <= 0;
  channel.Source->SetVolume(channel.Volume * (is_over ? 1 : channel.FadeLeft));
  if (!is_over) return;
  UnloadLastPlayed(channel);
  // `FadeLeft` is no longer positive here, so the clip isn't queued again. If it is the one that
  // just faded out, it is loaded anew.
  PlayAudio(std::exchange(channel.Next, {}));
}

void AudioManager::PlayAudioLoop(std::vector<std::string> uids, std::vector<int> weights,
                                 float duration) {
  Looper looper = {std::move(uids), std::move(weights), duration};
  if (Step(looper, 0)) loopers_.push_back(std::move(looper));
}

// Waits while the clip loads or sounds, then picks the next one if time is left. The time is
// checked only between clips, so the last one plays out: with 4 s clips and a duration of 10,
// clips begin at about 0, 4 and 8 s and the loop ends at about 12. Loading counts towards the
// duration, but not towards `ClipTime`.
bool AudioManager::Step(Looper& looper, float dt) {
  looper.TimeLeft -= dt;
  if (const auto clip = clips_.find(looper.Playing); clip != clips_.end()) {
    if (!clip->second.IsSettled) return true;
    const Ref<AudioClip> sound = As<AudioClip>(clip->second.Asset.Get());
    if (!sound) return false;
    looper.ClipTime += dt;
    if (looper.ClipTime < sound->GetLength()) return true;
  }
  if (looper.TimeLeft <= 0) return false;
  looper.Playing = GetRandomClip(looper.Uids, looper.Weights);
  looper.ClipTime = 0;
  // `WILL_PLAY_AFTER_LOAD` is -1 and so counts as a start.
  return PlayAudio(looper.Playing) != 0;
}

std::string_view AudioManager::GetRandomClip(std::span<const std::string> uids,
                                             std::span<const int> weights) {
  // A uid without a weight, or a weight without a uid, is left out.
  weights = weights.first(std::min(uids.size(), weights.size()));
  const int total = std::accumulate(weights.begin(), weights.end(), 0);
  if (total <= 0) return "";
  // With weights 1 and 3 the total is 4: a roll of 0 gives the first uid, and 1 to 3 give the
  // second. A weight of 0 is always passed over.
  int roll = Service::GetView().GetViewRand().RangeInt(0, total);
  size_t index = 0;
  while (weights[index] <= roll) roll -= weights[index++];
  return uids[index];
}

void AudioManager::SetVolume(float volume) {
  for (size_t i = 0; i < channels_.size(); i++) SetVolume(static_cast<AudioCategory>(i), volume);
}

void AudioManager::SetVolume(AudioCategory category, float volume) {
  // Written as a negation so that NaN is rejected too.
  if (!(volume >= 0 && volume <= 1)) return;
  GetChannel(category).Volume = volume;
  GetChannel(category).Source->SetVolume(volume);
}

}  // namespace Pellix::Audio
