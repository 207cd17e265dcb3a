#pragma once

/// Keys are numbered by the character that they make; the others lie beyond all characters.
namespace Pellix::inline Platform::KeyCode {

inline constexpr int BACKSPACE = 8;
/// That of the keypad as well.
inline constexpr int RETURN = 13;
inline constexpr int ESCAPE = 27;
inline constexpr int DELETE = 127;

inline constexpr int BEYOND_CHARACTERS = 1 << 30;
inline constexpr int HOME = BEYOND_CHARACTERS | 74;
inline constexpr int END = BEYOND_CHARACTERS | 77;
inline constexpr int RIGHT = BEYOND_CHARACTERS | 79;
inline constexpr int LEFT = BEYOND_CHARACTERS | 80;

/// The number of a key by what the player's layout writes with it and by the Latin letter that
/// other layouts write there, or 0. The game's keys are Latin letters, which a Greek layout doesn't
/// have.
constexpr int FromLayout(int character, char latin_letter) {
  const bool is_foreign = character > DELETE && character < BEYOND_CHARACTERS;
  return is_foreign && latin_letter != 0 ? latin_letter : character;
}

}  // namespace Pellix::inline Platform::KeyCode
