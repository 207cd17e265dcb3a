#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

class FontFace;

/// A typeface by name. Characters that it lacks come from the fonts that the game ships for all
/// languages.
class Font final : public Asset {
 public:
  /// "Arial.ttf" is the built-in one, which also stands in, with a line on the console, for those
  /// that lie neither in the shipped resources nor can be read.
  static Ref<Font> Find(std::string_view name);

  /// The language of the player, such as "ja-JP": Chinese, Japanese and Korean write some
  /// characters differently. Holds for texts that are set from now on.
  static void SetLanguage(std::string_view language);
  static const std::string& GetLanguage();

  /// Null if there is no font at all.
  const FontFace* GetMainFace() const;
  /// The first one that has the character; the main one, with a line on the console, if none has.
  const FontFace* FindFace(char32_t character) const;

 private:
  friend class UserInterface;

  explicit Font(std::string_view name);
  static void Stop();

  std::unique_ptr<FontFace> own_face_;  // Null for the built-in font.
};

}  // namespace Pellix::inline Platform
