/*
 * Opens a font file for two libraries: HarfBuzz picks and places the glyphs, and FreeType draws
 * them. `Open` checks the file and hands both handles to a `FontFace`, which owns them. `Shape`
 * then yields glyph numbers and distances in units of the font size, and `Draw` turns such a
 * number into pixels for one size. The shaping buffer and the returned picture are shared by all
 * faces, so calls must not overlap on several threads, and a picture lasts only until the next
 * `Draw`.
 */
#include "platform/ui/text/font_face.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb.h>

#include <algorithm>

#include "platform/system/console.h"

namespace Pellix::inline Platform {

/// In pixels. Glyphs with a longer side aren't drawn: a damaged font could have gigantic ones.
constexpr unsigned int kLargestGlyphSide = 500;

// Opened at the first call and kept until the program ends.
static FT_Library GetLibrary() {
  static FT_Library library = [] {
    FT_Library opened = nullptr;
    FT_Init_FreeType(&opened);
    return opened;
  }();
  return library;
}

std::unique_ptr<FontFace> FontFace::Open(const std::string& path) {
  // HarfBuzz and FreeType share the mapped file, of which only the needed pages are read.
  hb_blob_t* file = hb_blob_create_from_file_or_fail(path.c_str());
  // Stays 0 if the file is missing or empty, so one check below covers both, before FreeType sees
  // the bytes.
  unsigned int size = 0;
  const char* bytes = file ? hb_blob_get_data(file, &size) : nullptr;
  FT_Face drawer = nullptr;
  if (size == 0 ||
      FT_New_Memory_Face(GetLibrary(), reinterpret_cast<const FT_Byte*>(bytes),
                         static_cast<FT_Long>(size), 0, &drawer) != 0 ||
      !FT_IS_SCALABLE(drawer)) {
    // Set if the font was opened but isn't scalable. Such fonts have no usable `units_per_EM`, by
    // which the constructor divides.
    if (drawer) FT_Done_Face(drawer);
    hb_blob_destroy(file);
    Console::Write(ConsoleType::Warning, "Not a sound font: " + path);
    return nullptr;
  }
  // Both libraries take the font at index 0, also from a collection, so that their glyph numbers
  // agree.
  hb_face_t* face = hb_face_create(file, 0);
  hb_font_t* shaper = hb_font_create(face);
  // The shaper holds a reference to the face, and the face one to the file. Releasing ours leaves
  // the shaper as the only owner.
  hb_face_destroy(face);
  hb_blob_destroy(file);
  return std::unique_ptr<FontFace>(new FontFace(shaper, drawer));
}

// The metrics become shares of the font size: an ascender of 1854 at 2048 units per em gives about
// 0.905. The lower limit keeps lines from having no or a negative height.
FontFace::FontFace(hb_font_t* shaper, FT_FaceRec_* drawer)
    : shaper_(shaper),
      drawer_(drawer),
      ascent_(static_cast<float>(drawer->ascender) / drawer->units_per_EM),
      line_height_(std::max(static_cast<float>(drawer->height) / drawer->units_per_EM, 0.1F)) {}

FontFace::~FontFace() {
  // `shaper_` owns the file, which `drawer_` uses.
  FT_Done_Face(drawer_);
  hb_font_destroy(shaper_);
}

bool FontFace::Has(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return hb_font_get_nominal_glyph(shaper_, character, &glyph) != 0;
}

void FontFace::Shape(std::u32string_view text, size_t first, size_t last,
                     const std::string& language, std::vector<ShapedGlyph>& glyphs) const {
  static hb_buffer_t* buffer = hb_buffer_create();
  hb_buffer_reset(buffer);
  // HarfBuzz gets the whole text, so that it knows the characters around the range, and counts
  // clusters from the start of the text: for 3 to 7, it shapes 4 characters with clusters from 3
  // to 6.
  hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()),
                      static_cast<int>(text.size()), static_cast<unsigned int>(first),
                      static_cast<int>(last - first));
  // Needed for the script; the direction and language are replaced below.
  hb_buffer_guess_segment_properties(buffer);
  // Lines are put together from left to right, as all languages of the game are written.
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  hb_buffer_set_language(
      buffer, hb_language_from_string(language.data(), static_cast<int>(language.size())));
  hb_shape(shaper_, buffer, nullptr, 0);

  unsigned int count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
  // Without a scale of its own, a HarfBuzz font measures in the font's units: 500 of 1000 become
  // 0.5.
  const float unit = 1 / static_cast<float>(drawer_->units_per_EM);
  for (unsigned int i = 0; i < count; i++) {
    // After shaping, `codepoint` holds a glyph number, as `Draw` takes it. Glyphs are appended,
    // and those already in the list stay.
    glyphs.push_back({infos[i].codepoint, infos[i].cluster,
                      static_cast<float>(places[i].x_advance) * unit,
                      static_cast<float>(places[i].x_offset) * unit,
                      static_cast<float>(places[i].y_offset) * unit});
  }
}

const GlyphPicture& FontFace::Draw(uint32_t glyph, int pixel_size) const {
  static GlyphPicture picture;
  // Resets the measures but reuses the memory of the last picture. When drawing fails, the caller
  // gets this empty picture.
  picture = {.Opacities = std::move(picture.Opacities)};
  picture.Opacities.clear();
  FT_Set_Pixel_Sizes(drawer_, 0, static_cast<FT_UInt>(pixel_size));
  // Light hinting aligns only heights to pixels, so that widths stay as they were shaped.
  if (FT_Load_Glyph(drawer_, glyph, FT_LOAD_RENDER | FT_LOAD_TARGET_LIGHT) != 0) return picture;
  const FT_Bitmap& bitmap = drawer_->glyph->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return picture;
  if (bitmap.width > kLargestGlyphSide || bitmap.rows > kLargestGlyphSide) return picture;
  picture.Width = static_cast<int>(bitmap.width);
  picture.Height = static_cast<int>(bitmap.rows);
  picture.Left = drawer_->glyph->bitmap_left;
  // Relative to the baseline: a glyph 10 pixels high whose top is at 8 has its bottom at -2.
  picture.Bottom = drawer_->glyph->bitmap_top - picture.Height;
  // FreeType's first row is the top one, so going backwards stores the bottom row first. Rows may
  // be padded, hence the step by `pitch` instead of the width.
  for (int row = picture.Height - 1; row >= 0; row--) {
    const unsigned char* pixels = bitmap.buffer + ptrdiff_t{row} * bitmap.pitch;
    picture.Opacities.insert(picture.Opacities.end(), pixels, pixels + picture.Width);
  }
  return picture;
}

}  // namespace Pellix::inline Platform
