#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "art/art_row.h"
#include "platform/audio/audio_clip.h"

namespace Vantor {

PELLIX_ENUM(Instrument, Concertina, Whistle, Lute, Bass, Chimes, Drum, Tambourine, Block);

/// Turns scores into audio clips; `content/audio/README.md` shows how to write scores. Songs loop:
/// notes that still sound at the end continue at the beginning.
class SongBuilder {
 public:
  void AddSong(const ArtRow& row);
  /// Adds the notes of one instrument in some of a song's bars.
  void AddLine(const ArtRow& row);
  /// Builds all songs, about equally loud and with the echoes of a hall.
  std::map<std::string, Pellix::AudioClip> Build() const;

 private:
  struct Note {
    Instrument Player;
    float Pitch;
    float Length;  // In seconds.
    float Volume;
    size_t Start;
  };
  struct Song {
    size_t Bars;
    size_t BarLength;  // In samples, like `Note::Start`.
    std::vector<Note> Notes;
  };

  static void ReadBar(const ArtRow& row, std::string_view notes, size_t start, Song& song);
  static void Play(const Song& song, Pellix::AudioClip& clip);

  std::map<std::string, Song> songs_;
};

}  // namespace Vantor
