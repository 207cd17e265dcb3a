#include "platform/audio/voices.h"

#include <algorithm>
#include <cmath>

#include "platform/audio/audio_device.h"
#include "platform/audio/audio_listener.h"

namespace Pellix::inline Platform {

static std::vector<Voice> voices;
static std::unique_ptr<AudioDevice> device;
static bool is_silent = false;

uint32_t Voices::Start(Voice voice) {
  static uint32_t last_id = 0;
  if (!voice.Clip.Get() || voice.Clip.Get()->GetLength() <= 0) return 0;
  voice.Id = ++last_id;
  voices.push_back(std::move(voice));
  return last_id;
}

Voice* Voices::Find(uint32_t id) {
  const auto found = std::ranges::find(voices, id, &Voice::Id);
  return found == voices.end() ? nullptr : &*found;
}

void Voices::Stop(uint32_t id) {
  std::erase_if(voices, [&](const Voice& voice) { return voice.Id == id; });
}

std::span<const Voice> Voices::GetAll() { return voices; }

void Voices::StartDevice(bool can_be_heard) {
  if (can_be_heard) device = AudioDevice::Open();
}

void Voices::StepFrame(float dt) {
  std::erase_if(voices, [&](Voice& voice) {
    const AudioClip* clip = voice.Clip.Get().Get();
    if (!clip) return true;
    // The frame's time passed before a new voice began. Counting it would skip the clip's
    // beginning.
    if (std::exchange(voice.HasBegun, true) && !voice.IsPaused) voice.Time += dt * voice.Pitch;
    if (voice.Time < clip->GetLength()) return false;
    voice.Time = std::fmod(voice.Time, clip->GetLength());
    return !voice.Loops;
  });
  MakeHeard();
}

void Voices::SetSilent(bool silent) {
  is_silent = silent;
  MakeHeard();  // Now, since a hidden window may get no further frames.
}

void Voices::MakeHeard() {
  if (device) device->Play(is_silent ? std::span<const Voice>() : voices, AudioListener::GetEars());
}

void Voices::StopDevice() {
  voices.clear();
  is_silent = false;
  device.reset();
}

}  // namespace Pellix::inline Platform
