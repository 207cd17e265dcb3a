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
  /// A font of the shipped resources. "Arial.ttf" is the built-in one, which also replaces missing
  /// and damaged fonts, with a warning.
  static Ref<Font> Find(std::string_view name);

  /// The language of the player, such as "ja-JP": Chinese, Japanese and Korean write some
  /// characters differently. Doesn't update texts that are already shown.
  static void SetLanguage(std::string_view language);
  static const std::string& GetLanguage();

  /// Null if no font can be read.
  const FontFace* GetMainFace() const;
  /// The first face that has the character; if none has, the main one, which may be null.
  const FontFace* FindFace(char32_t character) const;

 private:
  friend class UserInterface;

  explicit Font(std::string_view name);
  static void Stop();

  std::unique_ptr<FontFace> own_face_;  // Null if the built-in font is used.
};

}  // namespace Pellix::inline Platform
