#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <optional>

#include "platform/audio/audio_device.h"
#include "platform/system/background.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

namespace {

constexpr size_t kMostSounding = 32;
// World units; beyond this distance sounds fade. Enemies stand 16 to 28 from the camera.
constexpr float kFullVolumeDistance = 14;
// An explosion among five enemies exceeds the range of samples, so OpenAL limits it. Its limiter
// reacts late, hence the lower volume.
constexpr std::array<ALCint, 3> kSettings = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
constexpr float kVolume = 0.8F;

/// The world is left-handed, OpenAL is not.
std::array<float, 3> Mirror(const Vector3& v) { return {v.X, v.Y, -v.Z}; }

class OpenAlDevice {
 public:
  explicit OpenAlDevice(ALCdevice* device)
      : device_(device), context_(alcCreateContext(device, kSettings.data())) {
    alcMakeContextCurrent(context_);
    alListenerf(AL_GAIN, kVolume);
    for (Source& source : sources_) alGenSources(1, &source.Name);
  }
  OpenAlDevice(const OpenAlDevice&) = delete;
  OpenAlDevice& operator=(const OpenAlDevice&) = delete;
  ~OpenAlDevice() {
    for (const Source& source : sources_) alDeleteSources(1, &source.Name);
    for (const Buffer& buffer : buffers_) alDeleteBuffers(1, &buffer.Name);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
    alcCloseDevice(device_);
  }

  /// False once the device has been unplugged, or its sound server has ended.
  bool IsConnected() const {
    ALCint is_connected = ALC_FALSE;
    alcGetIntegerv(device_, ALC_CONNECTED, 1, &is_connected);
    return is_connected == ALC_TRUE;
  }

  void Play(std::span<const Voice> voices, const Affine& ears) {
    SetEars(ears);
    const std::span<const Voice* const> chosen = ChooseLoudest(voices, ears.Origin);
    for (Source& source : sources_) {
      const bool goes_on = std::ranges::count(chosen, source.VoiceId, &Voice::Id) > 0;
      if (source.VoiceId != 0 && !goes_on) Silence(source);
    }
    for (const Voice* voice : chosen) Sound(*voice);
    ForgetClips();
  }

 private:
  struct Source {
    ALuint Name = 0;
    uint32_t VoiceId = 0;  // 0 while the source is free.
  };
  struct Buffer {
    Ref<AudioClip> Clip;
    ALuint Name;
  };

  static void SetEars(const Affine& ears) {
    const auto [x, y, z] = Mirror(ears.Origin);
    const auto forward = Mirror(Normalized(ears.AxisZ));
    const auto up = Mirror(Normalized(ears.AxisY));
    const std::array<float, 6> orientation = {forward[0], forward[1], forward[2],
                                              up[0],      up[1],      up[2]};
    alListener3f(AL_POSITION, x, y, z);
    alListenerfv(AL_ORIENTATION, orientation.data());
  }

  std::span<const Voice* const> ChooseLoudest(std::span<const Voice> voices, const Vector3& ears) {
    chosen_.clear();
    for (const Voice& voice : voices) chosen_.push_back(&voice);
    const auto get_loudness = [&](const Voice* voice) {
      const float distance = voice->Place ? Length(*voice->Place - ears) : 0;
      return voice->Volume / std::max(distance, kFullVolumeDistance);
    };
    if (chosen_.size() > kMostSounding) {
      std::ranges::nth_element(chosen_, chosen_.begin() + kMostSounding, std::greater(),
                               get_loudness);
      chosen_.resize(kMostSounding);
    }
    return chosen_;
  }

  void Sound(const Voice& voice) {
    auto source = std::ranges::find(sources_, voice.Id, &Source::VoiceId);
    const bool begins = source == sources_.end();
    if (begins) source = std::ranges::find(sources_, 0U, &Source::VoiceId);
    if (begins) Begin(*source, voice);
    const ALuint name = source->Name;
    const auto [x, y, z] = Mirror(voice.Place.value_or(Vector3()));
    alSource3f(name, AL_POSITION, x, y, z);
    alSourcei(name, AL_LOOPING, voice.Loops ? AL_TRUE : AL_FALSE);
    alSourcef(name, AL_GAIN, voice.Volume);
    // OpenAL doesn't allow a pitch of 0.
    alSourcef(name, AL_PITCH, std::max(voice.Pitch, 0.01F));
    ALint state = 0;
    alGetSourcei(name, AL_SOURCE_STATE, &state);
    if (voice.IsPaused && state == AL_PLAYING) alSourcePause(name);
    if (!voice.IsPaused && (begins || state == AL_PAUSED)) alSourcePlay(name);
  }

  void Begin(Source& source, const Voice& voice) {
    source.VoiceId = voice.Id;
    alSourcei(source.Name, AL_BUFFER, static_cast<ALint>(GetBuffer(voice.Clip.Get())));
    alSourcei(source.Name, AL_SOURCE_RELATIVE, voice.Place ? AL_FALSE : AL_TRUE);
    alSourcef(source.Name, AL_REFERENCE_DISTANCE, kFullVolumeDistance);
    alSourcef(source.Name, AL_SEC_OFFSET, voice.Time);
  }

  static void Silence(Source& source) {
    alSourceStop(source.Name);
    alSourcei(source.Name, AL_BUFFER, 0);
    source.VoiceId = 0;
  }

  ALuint GetBuffer(const Ref<AudioClip>& clip) {
    const auto known = std::ranges::find(buffers_, clip, &Buffer::Clip);
    if (known != buffers_.end()) return known->Name;
    ALuint name = 0;
    alGenBuffers(1, &name);
    const bool is_stereo = !clip->Sides.empty();
    const std::vector<int16_t> samples = is_stereo ? clip->GetStereo() : clip->Samples;
    alBufferData(name, is_stereo ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 static_cast<ALsizei>(samples.size() * sizeof(int16_t)), clip->SamplesPerSecond);
    buffers_.push_back({clip, name});
    return name;
  }

  void ForgetClips() {
    std::erase_if(buffers_, [](const Buffer& buffer) {
      if (buffer.Clip) return false;
      alDeleteBuffers(1, &buffer.Name);
      return true;
    });
  }

  ALCdevice* device_;
  ALCcontext* context_;
  std::array<Source, kMostSounding> sources_;
  std::vector<Buffer> buffers_;
  std::vector<const Voice*> chosen_;
};

void IgnoreAlsa(const char*, int, const char*, int, const char*, ...) {}

/// OpenAL and ALSA would print each device that they fail to open.
void SilenceLibraries() {
  setenv("ALSOFT_LOGLEVEL", "0", /*replace=*/0);
  void* library = dlopen("libasound.so.2", RTLD_LAZY);
  void* set_handler = library ? dlsym(library, "snd_lib_error_set_handler") : nullptr;
  if (set_handler) reinterpret_cast<int (*)(decltype(&IgnoreAlsa))>(set_handler)(&IgnoreAlsa);
}

/// The machine's default device. It may be plugged in late, or unplugged and plugged in again.
class DefaultDevice final : public AudioDevice {
 public:
  DefaultDevice() { SilenceLibraries(); }

  void Play(std::span<const Voice> voices, const Affine& ears) override {
    if (opening_ && !opening_->IsDone()) return;
    if (Clock::GetPreciseRealTime() >= next_check_) Check();
    if (opening_->IsDone() && *device_) (*device_)->Play(voices, ears);
  }

 private:
  using Device = std::unique_ptr<OpenAlDevice>;

  void Check() {
    constexpr double kSecondsBetween = 3;
    next_check_ = Clock::GetPreciseRealTime() + kSecondsBetween;
    if (*device_ && (*device_)->IsConnected()) return;
    if (opening_ && !*device_ && !std::exchange(is_reported_, true)) {
      Console::Write(ConsoleType::Warning, "There is no sound device: the game is silent");
    }
    // Opened in the background, since wireless headphones take a second.
    opening_ = Background::Run([device = device_] {
      device->reset();
      ALCdevice* opened = alcOpenDevice(nullptr);
      if (opened) *device = std::make_unique<OpenAlDevice>(opened);
    });
  }

  // Until `opening_` is done, only the background thread may use this.
  std::shared_ptr<Device> device_ = std::make_shared<Device>();
  std::optional<Operation> opening_;
  double next_check_ = 0;
  bool is_reported_ = false;
};

}  // namespace

std::unique_ptr<AudioDevice> AudioDevice::Open() { return std::make_unique<DefaultDevice>(); }

}  // namespace Pellix::inline Platform
