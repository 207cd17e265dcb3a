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

}  // namespace Pellix::inline Platform::KeyCode
