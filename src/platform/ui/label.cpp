/*
 * Lays out a text and turns it into rectangles that show parts of the glyph atlas. Setters only
 * mark what is outdated; `ShapeText` and `Arrange` do the work when a mesh, a size or a
 * character's place is asked for. Measuring and drawing share `layout_` and leave it arranged for
 * different widths and sizes, so code that reads positions must call `Arrange` first.
 * `TextGenerator` looks up glyphs in the same atlas, but builds no mesh.
 */
#include "platform/ui/label.h"

#include <algorithm>
#include <cmath>

#include "platform/math/numbers.h"
#include "platform/rendering/drawing.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/text/glyph_atlas.h"

namespace Pellix::inline Platform {

namespace {

/// Larger letters are scaled up from this size, since all glyphs share one texture.
constexpr int kLargestPixelSize = 256;
/// The width limit for texts that don't wrap.
constexpr float kAnyWidth = 1e9F;
/// In bytes. No screen needs more, and an untrusted text could otherwise take gigabytes.
constexpr size_t kLongestText = 20'000;

// A size of 14 at 2.5 pixels per unit gives 35. A size of 300 at 1 gives 256, and `Fill` enlarges
// the glyphs by 300 / 256. The result is at least 1, so `Fill` can divide by it.
int GetPixelSize(float font_size, float pixels_per_unit) {
  return std::clamp(Numbers::ToInt32(std::round(font_size * pixels_per_unit)), 1,
                    kLargestPixelSize);
}

const Font& OrBuiltIn(const Ref<Font>& font) { return font ? *font : *Font::Find("Arial.ttf"); }

}  // namespace

void Label::SetText(std::string_view text) {
  // Cut before the comparison, so that setting the same overlong text again counts as no change.
  text = text.substr(0, kLongestText);
  if (text_ == text) return;
  text_ = text;
  MarkTextChanged();
}
void Label::SetFont(const Ref<Font>& font) { Change(font_, font); }
void Label::SetFontSize(int size) { Change(font_size_, size); }
void Label::SetBestFit(bool is_best_fit) { Change(is_best_fit_, is_best_fit); }
void Label::SetResizeMinSize(int size) { Change(least_size_, size); }
void Label::SetResizeMaxSize(int size) { Change(largest_size_, size); }
void Label::SetAlignment(TextAnchor alignment) { Change(alignment_, alignment); }
void Label::SetMarkup(bool has_markup) { Change(has_markup_, has_markup); }
void Label::SetWraps(bool wraps) { Change(wraps_, wraps); }

void Label::MarkTextChanged() {
  is_shaped_ = false;
  // NaN equals no width, so the next `Measure` can't return the old size.
  measured_for_ = NAN;
  MarkMeshChanged();
}

void Label::SetSelection(const std::optional<TextSelection>& selection) {
  selection_ = selection;
  // Without a caret to follow, the text shows its beginning again.
  if (!selection) slide_ = 0;
  MarkMeshChanged();
}

TextGenerationSettings Label::GetGenerationSettings(Vector2 size) const {
  const Ref<Canvas> canvas = GetObject()->GetUpward<Canvas>();
  return {font_,         font_size_, is_best_fit_, least_size_,
          largest_size_, alignment_, size,         canvas ? canvas->GetPixelsPerUnit() : 1};
}

void Label::ShapeText() {
  // Shaping depends on the text, font and markup, but not on the width, so a label that only
  // changes its rectangle skips it.
  if (!std::exchange(is_shaped_, true)) layout_.SetText(text_, OrBuiltIn(font_), has_markup_);
}

void Label::Arrange(const Rect& rect) {
  ShapeText();
  const int size = is_best_fit_
                       ? layout_.FindBestSize(least_size_, largest_size_, {rect.Width, rect.Height})
                       : font_size_;
  layout_.Arrange(static_cast<float>(std::max(size, 1)), wraps_ ? rect.Width : kAnyWidth);
  layout_.Place(rect, alignment_);
  if (wraps_ || layout_.GetWidth() <= rect.Width) return;
  // Scrolls only as far as needed to show the caret, and never beyond the end of the text.
  const float start = layout_.GetCaret(0).X;
  const float caret = selection_ ? layout_.GetCaret(selection_->Caret).X - start : 0;
  // The caret may stand beyond the measured width, and must be reachable there, too.
  const float end = std::max(layout_.GetWidth(), caret);
  // Keeps the old slide if the caret is in view. With a width of 200, a text of 500 and no slide,
  // a caret at 350 gives max(min(0, 350, 300), 150) = 150, which puts it at the right edge. If it
  // then goes back to 100, max(min(150, 100, 300), -100) = 100 puts it at the left edge.
  slide_ = std::max(std::min({slide_, caret, end - rect.Width}), caret - rect.Width);
  // Cancels the alignment's offset, so that the text begins at `rect.X - slide_`.
  const float shift = rect.X - start - slide_;
  layout_.Place({rect.X + shift, rect.Y, rect.Width, rect.Height}, alignment_);
}

// Letters are shown whole or not at all, so a text that doesn't wrap needs no clipping. Wrapped
// texts may extend beyond the rectangle.
bool Label::IsInView(const Rect& rect, float from, float to) const {
  constexpr float kRounding = 1.5F;  // Lines begin at whole units.
  return wraps_ || (from >= rect.X - kRounding && to <= rect.GetRight() + kRounding);
}

Vector2 Label::Measure(float width) {
  // Stores the new width and compares the old one in one step. Only the last width is remembered,
  // so callers that alternate between two widths cause a new layout each time.
  if (std::exchange(measured_for_, width) == width) return measured_;
  ShapeText();
  // Uses the font size even if best fit is on, so the preferred size doesn't depend on the current
  // rectangle.
  layout_.Arrange(static_cast<float>(std::max(font_size_, 1)), width);
  measured_ = {layout_.GetWidth(), layout_.GetHeight()};
  return measured_;
}

float Label::GetPreferredHeight(float width) { return Measure(wraps_ ? width : kAnyWidth).Y; }
float Label::GetPreferredWidth() { return Measure(kAnyWidth).X; }

bool Label::Fits() {
  const Rect& rect = GetRect();
  Arrange(rect);
  return layout_.Fits({rect.Width, rect.Height});
}

size_t Label::FindCharacter(Vector2 point) {
  // A measurement may have arranged the layout for another width since the last drawing.
  Arrange(GetRect());
  return layout_.FindCharacter(point);
}

Ref<Texture> Label::GetTexture() const { return GlyphAtlas::Get().GetTexture(); }
// When the atlas overflows, its generation changes, and meshes that refer to its former contents
// must be built again.
uint32_t Label::GetSourceVersion() const { return GlyphAtlas::Get().GetGeneration(); }

void Label::Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) {
  Arrange(rect);
  // Comes first, so that the letters are drawn over the marks.
  if (selection_) FillSelection(mesh, rect);
  const int pixel_size = GetPixelSize(layout_.GetFontSize(), pixels_per_unit);
  // Units for each pixel of the atlas. A size of 14 at 2 pixels per unit is drawn with 28 pixels,
  // so a glyph 20 pixels wide covers 10 units.
  const float unit = layout_.GetFontSize() / static_cast<float>(pixel_size);
  const Color32 own_tint(GetColor());
  auto next_tint = layout_.GetTints().begin();
  Color32 tint = own_tint;
  for (const TextLayout::Glyph& glyph : layout_.GetGlyphs()) {
    // Glyphs and tints advance together, which relies on both being in the order of the text. If
    // several tints begin at or before a glyph, the last one counts.
    for (; next_tint != layout_.GetTints().end() && next_tint->First <= glyph.Shape.Character;
         ++next_tint) {
      // An unset tint returns to the label's colour. With an opacity of 128 in both the tint and
      // the label, the result is 128 * 128 / 255 = 64.
      tint = next_tint->IsSet ? next_tint->Value : own_tint;
      // The label's own opacity applies to tinted parts, too.
      if (next_tint->IsSet) tint.A = static_cast<uint8_t>(tint.A * own_tint.A / 255);
    }
    const float size = layout_.GetFontSize();
    const float end = glyph.Position.X + glyph.Shape.Advance * size;
    if (glyph.IsBlank || !IsInView(rect, glyph.Position.X, end)) continue;
    const AtlasGlyph& drawn = GlyphAtlas::Get().Find(glyph.Face, glyph.Shape.Glyph, pixel_size);
    if (drawn.Place.Width == 0) continue;
    const float x = glyph.Position.X + glyph.Shape.OffsetX * size + drawn.Place.X * unit;
    const float y = glyph.Position.Y + glyph.Shape.OffsetY * size + drawn.Place.Y * unit;
    mesh.Add({x, y, drawn.Place.Width * unit, drawn.Place.Height * unit}, drawn.Part, tint);
  }
}

void Label::FillSelection(MeshBuilder& mesh, const Rect& rect) const {
  // A filled spot of the atlas, so that marks and caret fit into the same mesh and texture as the
  // letters.
  const Rect opaque = GlyphAtlas::Get().GetOpaquePart();
  const float size = layout_.GetFontSize();
  const float bottom = -0.25F * size;
  const float height = 1.2F * size;
  // The caret lies before the anchor if the player marked backwards. If they are equal, the loop
  // does nothing and only the caret is drawn.
  const auto [first, end] = std::minmax(selection_->Anchor, selection_->Caret);
  for (size_t i = first; i < end; i++) {
    const Vector2 from = layout_.GetCaret(i);
    const Vector2 to = layout_.GetCaret(i + 1);
    // The next position is on another line, so a rectangle between the two would not cover a
    // character.
    if (to.Y != from.Y || !IsInView(rect, from.X, to.X)) continue;
    mesh.Add({from.X, from.Y + bottom, to.X - from.X, height}, opaque, Color32(selection_->Tint));
  }
  const Vector2 caret = layout_.GetCaret(selection_->Caret);
  // A sixteenth of the size wide, but at least one unit: 2 units at a size of 32, 1 at 14.
  mesh.Add({caret.X, caret.Y + bottom, std::max(size / 16, 1.0F), height}, opaque,
           Color32(GetColor()));
}

void TextGenerator::Populate(std::string_view text, const TextGenerationSettings& settings) {
  if (!Drawing::GetBackEnd()) return;
  layout_.SetText(text, OrBuiltIn(settings.Typeface), /*has_markup=*/true);
  const int size = settings.BestFit ? layout_.FindBestSize(settings.ResizeMinSize,
                                                           settings.ResizeMaxSize, settings.Space)
                                    : settings.FontSize;
  const int pixel_size = GetPixelSize(static_cast<float>(size), settings.PixelsPerUnit);
  // The lookup itself puts a glyph into the atlas, so its result isn't needed. Positions don't
  // matter either, so the text is never arranged.
  for (const TextLayout::Glyph& glyph : layout_.GetGlyphs()) {
    if (!glyph.IsBlank) GlyphAtlas::Get().Find(glyph.Face, glyph.Shape.Glyph, pixel_size);
  }
}

}  // namespace Pellix::inline Platform
