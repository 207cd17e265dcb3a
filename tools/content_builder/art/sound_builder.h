#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "art/art_row.h"
#include "platform/audio/audio_clip.h"

namespace Vantor {

PELLIX_ENUM(WaveKind, Sine, Square, Saw, Noise);

/// Makes sounds out of simple waves; `content/audio/README.md` shows their table.
class SoundBuilder {
 public:
  /// Adds the row's notes to the sound that the row names.
  void Add(const ArtRow& row);
  const std::map<std::string, Pellix::AudioClip>& GetClips() const { return clips_; }

 private:
  std::map<std::string, Pellix::AudioClip> clips_;
  uint32_t noise_ = 1;  // Each bundle begins with the same noise, whatever else is built.
};

}  // namespace Vantor
