/*
 * Converts the name of a note to its frequency, counted in half steps from A4 at 440 Hz.
 */
#include "art/pitch.h"

#include "platform/math/trigonometry.h"

namespace Vantor {

std::optional<float> ReadPitch(std::string_view note) {
  constexpr std::string_view kNotes = "C D EF G A B";  // A blank is a half step.
  if (note == "-") return 0;
  const bool is_sharp = note.size() == 3 && note[1] == '#';
  if (note.size() != (is_sharp ? 3 : 2)) return std::nullopt;
  const size_t step = kNotes.find(note[0]);
  const int octave = note.back() - '0';
  if (step == std::string_view::npos || note[0] == ' ' || octave < 0 || octave > 9) {
    return std::nullopt;
  }
  // A is at 9 in `kNotes`. "C#5" gives 0 + 1 - 9 + 12 = 4 half steps, or about 554 Hz.
  const int above_a4 = static_cast<int>(step) + (is_sharp ? 1 : 0) - 9 + (octave - 4) * 12;
  return 440 * Pellix::Exp2(static_cast<float>(above_a4) / 12);
}

}  // namespace Vantor
