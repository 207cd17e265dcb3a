/*
 * Keeps one font for each requested name and finds a face for each character: first the font's
 * own, then the shipped ones in the order of `kFiles`. Fonts, shipped faces and the language live
 * in `fonts` until `Stop`.
 */
#include "platform/ui/text/font.h"

#include <algorithm>
#include <array>
#include <optional>
#include <unordered_set>
#include <vector>

#include "platform/system/console.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "platform/text/format.h"
#include "platform/ui/text/font_face.h"

namespace Pellix::inline Platform {

namespace {

// Not opened under this name; such a font has no face of its own and draws with the shipped ones.
constexpr std::string_view kBuiltIn = "Arial.ttf";

/// Shipped with the program. The first replaces `kBuiltIn`, whose characters have the same widths.
constexpr std::array kFiles = {"LiberationSans-Regular.ttf", "NotoSansCJK-Regular.ttc"};

struct Fonts {
  // Held by pointer, so that the fonts stay in place when the vector grows.
  std::vector<std::unique_ptr<Font>> Found;
  /// Each font is opened when a text first needs it.
  std::array<std::optional<std::unique_ptr<FontFace>>, kFiles.size()> Shipped;
  // Keeps a character that is drawn again and again from flooding the console.
  std::unordered_set<char32_t> Missing;  // Characters that have been reported.
  std::string Language = "en-US";
};
Fonts fonts;

std::string GetPath(std::string_view file) {
  return Folders::FindShipped("resources/fonts/" + std::string(file));
}

// An empty optional means that the file wasn't tried yet; a null pointer inside it means that
// opening failed. A damaged file is therefore opened and reported only once.
const FontFace* GetShipped(size_t index) {
  auto& face = fonts.Shipped[index];
  if (!face) face = FontFace::Open(GetPath(kFiles[index]));
  return face->get();
}

}  // namespace

Font::Font(std::string_view name) : Asset(name) {
  if (name == kBuiltIn) return;
  // If the file is missing or can't be opened, `own_face_` stays null, and the shipped fonts take
  // over.
  if (Files::Exists(GetPath(name))) {
    own_face_ = FontFace::Open(GetPath(name));
  } else {
    Console::Write(ConsoleType::Warning, "There is no font named " + std::string(name));
  }
}

Ref<Font> Font::Find(std::string_view name) {
  const auto has_name = [&](const auto& font) { return font->GetName() == name; };
  const auto found = std::ranges::find_if(fonts.Found, has_name);
  if (found != fonts.Found.end()) return found->get();
  // Uses `new` because `std::make_unique` can't reach the private constructor. Names without a
  // file are kept too, so the warning comes once for each name.
  fonts.Found.push_back(std::unique_ptr<Font>(new Font(name)));
  return fonts.Found.back().get();
}

void Font::SetLanguage(std::string_view language) { fonts.Language = language; }
const std::string& Font::GetLanguage() { return fonts.Language; }

const FontFace* Font::GetMainFace() const {
  if (own_face_) return own_face_.get();
  for (size_t i = 0; i < kFiles.size(); i++) {
    if (const FontFace* face = GetShipped(i)) return face;
  }
  return nullptr;
}

const FontFace* Font::FindFace(char32_t character) const {
  if (own_face_ && own_face_->Has(character)) return own_face_.get();
  for (size_t i = 0; i < kFiles.size(); i++) {
    const FontFace* face = GetShipped(i);
    if (face && face->Has(character)) return face;
  }
  const FontFace* main_face = GetMainFace();
  // Control characters, such as line breaks, aren't reported. `insert` succeeds only the first
  // time, which limits each character to one warning.
  if (main_face && character >= ' ' && fonts.Missing.insert(character).second) {
    Console::Write(ConsoleType::Warning,
                   Format("No font has the character U+{0:X4}", static_cast<uint32_t>(character)));
  }
  return main_face;
}

// Destroys the fonts and faces and resets the language to its default. Face pointers obtained
// earlier must not be used afterwards.
void Font::Stop() { fonts = {}; }

}  // namespace Pellix::inline Platform
