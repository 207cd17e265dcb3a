#include "art/sound_builder.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "art/pitch.h"
#include "platform/math/trigonometry.h"
#include "platform/text/text.h"

namespace Vantor {

namespace {

/// How one note sounds. `Length` is in seconds.
struct Tone {
  WaveKind Wave;
  float Length;
  float Volume;
  float Bend;  // The last pitch, as a multiple of the first.
};

/// From -1 to 1.
float NextNoise(uint32_t& noise) {
  noise = noise * 1664525 + 1013904223;
  return static_cast<float>(noise >> 8) / 8388608.0F - 1;
}

float GetWave(WaveKind wave, float phase, uint32_t& noise) {
  const float turn = phase - std::floor(phase);
  switch (wave) {
    case WaveKind::Sine:
      return Pellix::Sin(turn * 2 * Pellix::PI);
    case WaveKind::Square:
      return turn < 0.5F ? 0.5F : -0.5F;
    case WaveKind::Saw:
      return turn * 2 - 1;
    case WaveKind::Noise:
      return NextNoise(noise);
  }
  return 0;
}

/// Adds the tone to the clip from `start` on. False if the sum is too loud for 16-bit samples.
[[nodiscard]] bool Play(const Tone& tone, float pitch, size_t start, uint32_t& noise,
                        Pellix::AudioClip& clip) {
  const auto rate = static_cast<float>(clip.SamplesPerSecond);
  const auto count = static_cast<size_t>(tone.Length * rate);
  clip.Samples.resize(std::max(clip.Samples.size(), start + count));
  float phase = 0;
  float held = 0;  // Kept between samples, since noise of a low pitch changes seldom.
  float peak = 0;
  for (size_t i = 0; i < count && pitch > 0; i++) {
    const float age = static_cast<float>(i) / static_cast<float>(count);
    const float last_phase = phase;
    phase += pitch * (1 + (tone.Bend - 1) * age) / rate;
    const bool is_new = std::floor(phase) != std::floor(last_phase) || i == 0;
    if (tone.Wave != WaveKind::Noise || is_new) held = GetWave(tone.Wave, phase, noise);
    // The note fades in over 5 ms, so that it does not click, and then dies away.
    const float loudness = std::min(static_cast<float>(i) / (rate * 0.005F), 1.0F) * (1 - age) *
                           (1 - age) * tone.Volume;
    const float sum = static_cast<float>(clip.Samples[start + i]) + held * loudness * 32767;
    peak = std::max(peak, std::abs(sum));
    clip.Samples[start + i] = static_cast<int16_t>(std::clamp(sum, -32767.0F, 32767.0F));
  }
  return peak <= 32767;
}

}  // namespace

void SoundBuilder::Add(const ArtRow& row) {
  Pellix::AudioClip& clip = clips_.try_emplace(row.GetUid(), row.GetUid()).first->second;
  const Tone tone = {.Wave = row.Get<WaveKind>("Wave"),
                     .Length = std::clamp(row.Get<float>("Length", 0.2F), 0.0F, 10.0F),
                     .Volume = row.Get<float>("Volume", 0.5F),
                     .Bend = row.Get<float>("Bend", 1)};
  // Notes may follow each other faster than they die away.
  const float step = std::clamp(row.Get<float>("Step", tone.Length), 0.01F, 10.0F);
  const std::string notes = row.GetText("Notes");
  std::string_view rest = notes;
  const auto rate = static_cast<float>(clip.SamplesPerSecond);
  float start = 0;
  bool is_too_loud = false;
  for (; !rest.empty(); start += step * rate) {
    const std::string_view note = rest.substr(0, rest.find(' '));
    rest = Pellix::Text::Trim(rest.substr(note.size()));
    const std::optional<float> pitch = ReadPitch(note);
    if (!pitch) row.Report("\"" + std::string(note) + "\" is no note");
    const bool fits = Play(tone, pitch.value_or(0), static_cast<size_t>(start), noise_, clip);
    is_too_loud = is_too_loud || !fits;
  }
  if (is_too_loud) row.Report("the sound is too loud");
  // Includes the rest after the last note, so that a looping sound keeps its rhythm.
  clip.Samples.resize(std::max(clip.Samples.size(), static_cast<size_t>(start)));
}

}  // namespace Vantor
