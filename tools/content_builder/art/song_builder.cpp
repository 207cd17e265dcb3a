#include "art/song_builder.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>

#include "art/art_cache.h"
#include "art/noise.h"
#include "art/pitch.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/math/trigonometry.h"
#include "platform/text/text.h"

namespace Vantor {

namespace {

constexpr float kRate = 22050;  // Samples a second.

/// How an instrument sounds; all times in seconds.
struct Timbre {
  float Pitch = 0;  // In Hz, of the note "x"; only for percussion.
  float Tone = 1;   // How strong the wave of the note's own frequency is.
  /// How strong the waves of twice, three times … the note's frequency are.
  std::array<float, 8> Overtones = {};
  float Noise = 0;
  /// `Attack`: the time until full volume. `Half`: the time in which the volume halves; overtones
  /// decay faster. `Ring`: the time in which the sound fades out after the note's end.
  float Attack = 0;
  float Half = 0;
  float Ring = 0;
  /// By how many Hz the second string or reed is out of tune.
  float Beat = 0;
  float Bend = 0;  // How much higher a drum's pitch begins; 1 doubles it.
  float Seat = 0;  // Stereo position, from -1 at the left to 1 at the right.
};

constexpr float kBlown = 1000;
constexpr Timbre GetTimbre(Instrument instrument) {
  switch (instrument) {
    case Instrument::Concertina:
      return {.Overtones = {0.55F, 0.5F, 0.22F, 0.2F, 0.1F, 0.08F, 0.05F, 0.03F},
              .Attack = 0.03F,
              .Half = kBlown,
              .Ring = 0.07F,
              .Beat = 2.5F,
              .Seat = -0.2F};
    case Instrument::Whistle:
      return {.Overtones = {0.2F, 0.07F, 0.02F},
              .Noise = 0.015F,
              .Attack = 0.05F,
              .Half = kBlown,
              .Ring = 0.09F,
              .Beat = 5,
              .Seat = 0.45F};
    case Instrument::Lute:
      return {.Overtones = {0.6F, 0.45F, 0.3F, 0.22F, 0.15F, 0.1F, 0.07F, 0.05F},
              .Attack = 0.003F,
              .Half = 0.22F,
              .Ring = 0.5F,
              .Beat = 0.8F,
              .Seat = 0.5F};
    case Instrument::Bass:
      return {.Overtones = {0.7F, 0.35F, 0.2F, 0.1F, 0.05F},
              .Attack = 0.006F,
              .Half = 0.3F,
              .Ring = 0.12F};
    case Instrument::Chimes:
      return {.Overtones = {0, 0.3F, 0, 0, 0.12F},
              .Attack = 0.002F,
              .Half = 0.25F,
              .Ring = 1,
              .Beat = 0.5F,
              .Seat = -0.6F};
    case Instrument::Drum:
      return {.Pitch = 62,
              .Overtones = {0.3F, 0.1F},
              .Noise = 0.08F,
              .Attack = 0.002F,
              .Half = 0.06F,
              .Ring = 0.3F,
              .Bend = 1.5F};
    case Instrument::Tambourine:
      return {.Pitch = 5200,
              .Tone = 0.05F,
              .Noise = 0.7F,
              .Attack = 0.004F,
              .Half = 0.022F,
              .Ring = 0.15F};
    case Instrument::Block:
      return {.Pitch = 880,
              .Overtones = {0.2F, 0.4F},
              .Noise = 0.1F,
              .Attack = 0.001F,
              .Half = 0.014F,
              .Ring = 0.1F,
              .Seat = 0.6F};
  }
  return {};
}

/// One period of a wave, which can be read at any speed.
using Wave = std::array<float, 2048>;

/// A position in a wave. The period is the range of the type, so that it wraps around by itself.
using Phase = uint32_t;
constexpr float kTurn = 4294967296.0F;

float Read(const Wave& wave, Phase phase) { return wave[phase / (1U << 21U)]; }

const Wave& GetSine() {
  static const Wave sine = [] {
    Wave wave;
    for (size_t i = 0; i < wave.size(); i++) {
      wave[i] = Pellix::Sin(2 * Pellix::PI * static_cast<float>(i) / wave.size());
    }
    return wave;
  }();
  return sine;
}

/// Leaves out overtones above 45% of the sample rate, which could cause aliasing.
Wave AddOvertones(const Timbre& timbre, float pitch) {
  Wave sum = {};
  for (size_t k = 0; k < timbre.Overtones.size(); k++) {
    const size_t multiple = k + 2;
    if (pitch * static_cast<float>(multiple) > kRate * 0.45F) break;
    for (size_t i = 0; i < sum.size(); i++) {
      sum[i] += timbre.Overtones[k] * GetSine()[i * multiple % sum.size()];
    }
  }
  return sum;
}

/// The left and the right channel.
using Ears = std::array<std::vector<float>, 2>;

/// Adds one note from `start` on. A note that reaches the song's end continues at the beginning.
void PlayNote(const Timbre& timbre, float pitch, float length, float volume, size_t start,
              Ears& song) {
  const float left = std::sqrt(1 - timbre.Seat);
  const float right = std::sqrt(1 + timbre.Seat);
  const Wave overtones = AddOvertones(timbre, pitch);
  const auto count = static_cast<size_t>((length + timbre.Ring) * kRate);
  const float fall = Pellix::Exp2(-1 / (timbre.Half * kRate));
  uint32_t chance = 1;
  float last_noise = 0;
  // The phases of the two strings or reeds. With equal phases, notes would begin too loud.
  Phase first = 0;
  Phase second = 0x5000'0000;
  float tone = volume;
  float brightness = 1;
  const Wave& sine = GetSine();
  size_t place = start % song[0].size();
  for (size_t i = 0; i < count; i++) {
    const float age = static_cast<float>(i) / kRate;
    const float speed = pitch * (1 + timbre.Bend * brightness);
    first += static_cast<Phase>(speed / kRate * kTurn);
    second += static_cast<Phase>((speed + timbre.Beat) / kRate * kTurn);
    chance = chance * 1664525 + 1013904223;
    const float noise = static_cast<float>(chance >> 8) / 8388608.0F - 1;
    const float wave = timbre.Tone * (Read(sine, first) + 0.5F * Read(sine, second)) +
                       brightness * (Read(overtones, first) + 0.5F * Read(overtones, second)) +
                       timbre.Noise * (noise - last_noise);  // Only its high frequencies.
    const float edges =
        std::min({age / timbre.Attack, (length + timbre.Ring - age) / timbre.Ring, 1.0F});
    song[0][place] += wave * tone * edges * left;
    song[1][place] += wave * tone * edges * right;
    if (++place == song[0].size()) place = 0;
    last_noise = noise;
    tone *= fall;
    brightness *= fall * fall;
  }
}

/// A delay line: returns what was written some samples ago.
class Delay {
 public:
  explicit Delay(size_t samples) : samples_(samples) {}
  /// Read the delayed sample, then overwrite it with the next one to delay.
  float& Next() {
    place_ = place_ + 1 < samples_.size() ? place_ + 1 : 0;
    return samples_[place_];
  }

 private:
  std::vector<float> samples_;
  size_t place_ = 0;
};

/// Adds the echoes of a small hall. Since the song loops, the echoes of its end must sound at the
/// beginning: the song is processed twice, and only the second pass is used. `walls`: the delay of
/// each wall's echo, in samples.
void AddRoom(std::vector<float>& song, const std::array<size_t, 4>& walls) {
  constexpr std::array<size_t, 2> kCorners = {113, 277};
  std::vector<float> echoes(song.size());
  for (const size_t wall : walls) {
    Delay way(wall);
    float dull = 0;
    for (const float heard : {0.0F, 1.0F}) {
      for (size_t i = 0; i < song.size(); i++) {
        float& echo = way.Next();
        echoes[i] += echo * heard;
        dull += (echo - dull) * 0.5F;
        echo = song[i] + dull * 0.72F;
      }
    }
  }
  // All-pass filters spread the echoes out, as corners do, so that no single one is heard.
  for (const size_t corner : kCorners) {
    Delay way(corner);
    for (const bool is_heard : {false, true}) {
      for (float& sample : echoes) {
        float& echo = way.Next();
        const float out = echo - 0.5F * sample;
        echo = sample + 0.5F * out;
        if (is_heard) sample = out;
      }
    }
  }
  for (size_t i = 0; i < song.size(); i++) song[i] += 0.07F * echoes[i];
}

/// Half the difference between the left and the right channel, low-pass filtered for
/// `AudioClip::Sides`.
float GetSide(const Ears& ears, size_t place) {
  constexpr size_t kReach = 2 * Pellix::AudioClip::SIDE_STEP;
  static const std::array<float, 2 * kReach> weights = [] {
    std::array<float, 2 * kReach> bell;
    for (size_t i = 0; i < bell.size(); i++) {
      bell[i] = (1 - Pellix::Cos(Pellix::PI * static_cast<float>(i) / kReach)) / (4 * kReach);
    }
    return bell;
  }();
  const size_t length = ears[0].size();
  float side = 0;
  for (size_t i = 0; i < weights.size(); i++) {
    const size_t near = (place + length + i - kReach) % length;
    side += weights[i] * (ears[0][near] - ears[1][near]);
  }
  return side;
}

}  // namespace

void SongBuilder::AddSong(const ArtRow& row) {
  const auto bars = row.Get<uint32_t>("Bars");
  const auto seconds = row.Get<float>("BarLength");
  if (bars < 1 || bars > 99 || !(seconds >= 0.1F && seconds <= 10)) {
    row.Report("a song needs 1 to 99 bars of 0.1 to 10 seconds");
    return;
  }
  const auto bar_length = static_cast<size_t>(seconds * kRate);
  songs_[row.GetUid()] = {bars, bar_length, {}};
}

void SongBuilder::AddLine(const ArtRow& row) {
  const auto song = songs_.find(row.GetUid());
  if (song == songs_.end()) {
    row.Report("there is no song " + row.GetUid());
    return;
  }
  std::string notes;
  for (const std::string& column : row.GetColumns()) {
    if (column == "Instrument" || column == "Volume") continue;
    if (const std::string text = row.GetText(column); text != "%") notes = text;
    for (std::string_view rest = column; !rest.empty();) {
      size_t bar = 0;
      const std::string_view number = Pellix::Text::TakeUpTo(rest, ' ');
      std::from_chars(number.data(), number.data() + number.size(), bar);
      if (bar < 1 || bar > song->second.Bars) {
        row.Report("the song has no bar \"" + std::string(number) + "\"");
      } else {
        ReadBar(row, notes, (bar - 1) * song->second.BarLength, song->second);
      }
    }
  }
}

void SongBuilder::ReadBar(const ArtRow& row, std::string_view notes, size_t start, Song& song) {
  if (notes.empty()) return;
  const auto player = row.Get<Instrument>("Instrument");
  const float own_pitch = GetTimbre(player).Pitch;
  const auto volume = row.Get<float>("Volume", 1);
  const size_t count = std::ranges::count(notes, ' ') + 1;
  const float step = static_cast<float>(song.BarLength) / kRate / static_cast<float>(count);
  for (size_t i = 0; !notes.empty(); i++) {
    std::string_view chord = Pellix::Text::TakeUpTo(notes, ' ');
    if (chord == ".") continue;
    size_t steps = 1;
    while (notes.size() > steps * 2 - 2 && notes[steps * 2 - 2] == '.') steps++;
    // The first beat is the strongest.
    const float accent = i == 0 ? 1 : i * 2 == count ? 0.9F : 0.8F;
    for (int32_t string = 0; string == 0 || !chord.empty(); string++) {
      const std::string_view note = Pellix::Text::TakeUpTo(chord, '+');
      const std::optional<float> pitch = note == "x" ? own_pitch : ReadPitch(note);
      if (!pitch) row.Report("\"" + std::string(note) + "\" is no note");
      if (pitch.value_or(0) == 0) continue;
      // A hand strikes the strings of a chord one after the other, and no two notes alike.
      const float chance = GetChance(string, static_cast<int32_t>(start + i));
      const float delay = static_cast<float>(string) * 0.012F + chance * 0.008F;
      song.Notes.push_back(
          {player, *pitch, static_cast<float>(steps) * step,
           volume * accent * (0.9F + chance * 0.2F),
           start + static_cast<size_t>((static_cast<float>(i) * step + delay) * kRate)});
    }
  }
}

void SongBuilder::Play(const Song& song, Pellix::AudioClip& clip) {
  constexpr float kLoudness = 0.12F;  // Root mean square, where 1 is full scale.
  constexpr float kPeak = 0.95F;
  const size_t length = song.Bars * song.BarLength;
  Ears ears = {std::vector<float>(length), std::vector<float>(length)};
  for (const Note& note : song.Notes) {
    PlayNote(GetTimbre(note.Player), note.Pitch, note.Length, note.Volume, note.Start, ears);
  }
  // Each ear hears the walls at different times, which makes the hall sound wide.
  AddRoom(ears[0], {1117, 1187, 1279, 1361});
  AddRoom(ears[1], {1140, 1216, 1298, 1392});
  float power = 0;
  float peak = 0.001F;
  for (const std::vector<float>& ear : ears) {
    for (const float sample : ear) {
      power += sample * sample / static_cast<float>(length * ears.size());
      peak = std::max(peak, std::abs(sample));
    }
  }
  const float volume =
      32767 * std::min(kLoudness / std::max(std::sqrt(power), 0.001F), kPeak / peak);
  for (size_t i = 0; i < length; i++) {
    clip.Samples.push_back(static_cast<int16_t>((ears[0][i] + ears[1][i]) / 2 * volume));
  }
  for (size_t i = 0; i < length; i += Pellix::AudioClip::SIDE_STEP) {
    clip.Sides.push_back(static_cast<int16_t>(GetSide(ears, i) * volume));
  }
}

std::map<std::string, Pellix::AudioClip> SongBuilder::Build() const {
  std::map<std::string, Pellix::AudioClip> clips;
  for (const auto& [name, song] : songs_) {
    std::string recipe = "song";
    const auto add = [&](auto value) {
      recipe.append(reinterpret_cast<const char*>(&value), sizeof value);
    };
    add(song.Bars);
    add(song.BarLength);
    for (const Note& note : song.Notes) {
      add(note.Player);
      add(note.Pitch);
      add(note.Length);
      add(note.Volume);
      add(note.Start);
    }
    const Pellix::Bytes played = ArtCache::Get(recipe, [&song = song] {
      Pellix::AudioClip clip("");
      clip.SamplesPerSecond = static_cast<int32_t>(kRate);
      Play(song, clip);
      return Pellix::ToRecordBytes(clip);
    });
    Pellix::ByteView rest = played;
    Pellix::TakeRecord(rest, clips.try_emplace(name, name).first->second);
  }
  return clips;
}

}  // namespace Vantor
