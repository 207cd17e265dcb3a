#include "platform/audio/audio_events.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/audio/audio_event.h"
#include "platform/audio/voices.h"
#include "platform/math/random.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

namespace {

/// The volume and pitch of all music events, or of all other events.
struct Control {
  std::string_view Event;
  float Volume = 1;
  float Pitch = 1;
};

std::array<Control, 2> controls = {Control{"mus/vol"}, Control{"sfx/vol"}};

Control& GetControlOf(std::string_view event) {
  return event.starts_with("mus/") ? controls[0] : controls[1];
}

/// A voice that an event has started.
struct Playing {
  Ref<AudioEvent> Event;
  uint32_t Voice;
  Ref<SceneObject> Parent;  // Null if the voice sounds the same everywhere.
  float Tuning = 1;
};

std::vector<AudioEvent*> events;  // The enabled ones.
std::vector<Playing> playing;

void StopWhere(auto&& condition) {
  std::erase_if(playing, [&](const Playing& sound) {
    if (!condition(sound)) return false;
    Voices::Stop(sound.Voice);
    return true;
  });
}

/// Stops its object's sounds as soon as the object is deactivated: a pool may reuse the object for
/// something else within the same frame.
class SoundParent final : public CopyableComponent<SoundParent> {
 private:
  void OnDisable() override {
    StopWhere([&](const Playing& sound) { return sound.Parent == GetObject(); });
  }
};

void ApplySettings(const Playing& sound) {
  Voice* voice = Voices::Find(sound.Voice);
  if (!voice) return;
  const Control& control = GetControlOf(sound.Event->Event);
  voice->Volume = sound.Event->Volume * control.Volume;
  voice->Pitch = control.Pitch * sound.Tuning;
  if (sound.Parent) voice->Place = sound.Parent->GetPosition();
}

void SetPausedWhere(bool is_paused, auto&& condition) {
  for (const Playing& sound : playing) {
    Voice* voice = condition(sound) ? Voices::Find(sound.Voice) : nullptr;
    if (voice) voice->IsPaused = is_paused;
  }
}

void Play(AudioEvent& event, const Ref<SceneObject>& parent) {
  for (const std::string& stopped : event.Stops) AudioEvents::Post(stopped, AudioAction::Stop);
  if (event.IsSingle) {
    const auto same = std::ranges::find(playing, Ref(&event), &Playing::Event);
    Voice* voice = same == playing.end() ? nullptr : Voices::Find(same->Voice);
    if (voice) voice->IsPaused = false;
    if (voice) return;
  }
  if (parent && !parent->IsActiveInHierarchy()) return;
  const uint32_t voice = Voices::Start(
      {.Clip = event.TakeClip(), .Loops = event.Loops, .Time = event.TakeBeginning()});
  if (voice == 0) return;
  if (parent && !parent->Get<SoundParent>()) parent->Add<SoundParent>();
  // Varies the pitch, since in the world no two shots or steps sound alike.
  const bool is_tuned = parent && !event.Loops;
  playing.push_back({&event, voice, parent, is_tuned ? 0.94F + 0.12F * Random::GetFloat() : 1});
  ApplySettings(playing.back());
}

}  // namespace

void AudioEvent::OnEnable() { events.push_back(this); }
void AudioEvent::OnDisable() {
  std::erase(events, this);
  StopWhere([&](const Playing& sound) { return sound.Event.Get() == this; });
}

void AudioEvent::SetClips(const std::vector<Ref<AudioClip>>& clips) {
  clips_.clear();
  for (const Ref<AudioClip>& clip : clips) {
    if (clip) clips_.emplace_back(clip);
  }
}

ShownAsset<AudioClip> AudioEvent::TakeClip() {
  return clips_.empty() ? ShownAsset<AudioClip>() : clips_[turn_++ % clips_.size()];
}

float AudioEvent::TakeBeginning() {
  return Beginnings.empty() ? 0 : Beginnings[beginning_++ % Beginnings.size()];
}

void AudioEvents::Post(std::string_view event, AudioAction action) {
  Post(event, action, Ref<SceneObject>());
}

void AudioEvents::Post(std::string_view event, AudioAction action, float value) {
  const auto control = std::ranges::find(controls, event, &Control::Event);
  if (control == controls.end() || !std::isfinite(value)) return;
  if (action == AudioAction::SetPitch) {
    control->Pitch = std::max(value, 0.0F);
  } else if (action == AudioAction::SetVolume || action == AudioAction::SetVolumeProperty) {
    control->Volume = std::clamp(value, 0.0F, 1.0F);
  }
}

void AudioEvents::Post(std::string_view event, AudioAction action, const Ref<SceneObject>& parent) {
  const auto is_controlled = [&](const Playing& sound) {
    return GetControlOf(sound.Event->Event).Event == event;
  };
  const auto is_meant = [&](const Playing& sound) {
    return sound.Event->Event == event || is_controlled(sound);
  };
  if (action == AudioAction::Play) {
    const auto found = std::ranges::find(events, event, &AudioEvent::Event);
    if (found != events.end()) Play(**found, parent);
    SetPausedWhere(false, is_controlled);
  } else if (action == AudioAction::Pause) {
    SetPausedWhere(true, is_meant);
  } else if (action == AudioAction::Stop) {
    StopWhere([&](const Playing& sound) { return sound.Event->Event == event; });
  } else if (action == AudioAction::StopAll) {
    StopWhere(is_controlled);
  }
}

void AudioEvents::StepFrame() {
  std::erase_if(playing, [](const Playing& sound) { return !Voices::Find(sound.Voice); });
  for (const Playing& sound : playing) ApplySettings(sound);
}

void AudioEvents::Stop() {
  playing.clear();
  controls = {Control{"mus/vol"}, Control{"sfx/vol"}};
}

}  // namespace Pellix::inline Platform
