#pragma once

/// Keys are numbered by their character, as `FromLayout` says; those without one lie beyond all
/// characters.
namespace Pellix::inline Platform::KeyCode {

inline constexpr int BACKSPACE = 8;
/// Also the keypad's Enter.
inline constexpr int RETURN = 13;
inline constexpr int ESCAPE = 27;
inline constexpr int DELETE = 127;

inline constexpr int BEYOND_CHARACTERS = 1 << 30;
inline constexpr int HOME = BEYOND_CHARACTERS | 74;
inline constexpr int END = BEYOND_CHARACTERS | 77;
inline constexpr int RIGHT = BEYOND_CHARACTERS | 79;
inline constexpr int LEFT = BEYOND_CHARACTERS | 80;

/// The code of a key. `character`: in the player's layout. `latin_letter`: at the key's position on
/// a US keyboard, or 0. Some of the game's keys are Latin letters, which a Greek layout lacks.
constexpr int FromLayout(int character, char latin_letter) {
  const bool is_foreign = character > DELETE && character < BEYOND_CHARACTERS;
  return is_foreign && latin_letter != 0 ? latin_letter : character;
}

}  // namespace Pellix::inline Platform::KeyCode
