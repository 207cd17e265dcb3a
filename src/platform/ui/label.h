#pragma once

#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "platform/ui/graphic.h"
#include "platform/ui/text/font.h"
#include "platform/ui/text/text_layout.h"

namespace Pellix::inline Platform {

/// A label's settings for the layout of a text within `Space`.
struct TextGenerationSettings {
  Ref<Font> Typeface;
  int FontSize = 0;
  bool BestFit = false;
  int ResizeMinSize = 0;
  int ResizeMaxSize = 0;
  TextAnchor Alignment = TextAnchor::UpperLeft;
  Vector2 Space;
  /// Pixels of the screen for each unit.
  float PixelsPerUnit = 1;
};

/// The selection in a text that is being edited.
struct TextSelection {
  // In characters; equal if nothing is selected.
  size_t Anchor = 0;
  size_t Caret = 0;
  Color Tint;
};

/// Shows a text, wrapped at the width of its rectangle by default. Lines that don't fit are shown,
/// too. Tags such as "<color=#ff8000>…</color>" colour parts of it.
class Label final : public CopyableComponent<Label, Graphic> {
 public:
  const std::string& GetText() const { return text_; }
  void SetText(std::string_view text);
  const Ref<Font>& GetFont() const { return font_; }
  /// Null for the built-in font.
  void SetFont(const Ref<Font>& font);
  /// In units of the canvas.
  int GetFontSize() const { return font_size_; }
  void SetFontSize(int size);
  /// Uses the largest whole size from `GetResizeMinSize` to `GetResizeMaxSize` at which the text
  /// fits, instead of the font size.
  bool IsBestFit() const { return is_best_fit_; }
  void SetBestFit(bool is_best_fit);
  int GetResizeMinSize() const { return least_size_; }
  void SetResizeMinSize(int size);
  int GetResizeMaxSize() const { return largest_size_; }
  void SetResizeMaxSize(int size);
  TextAnchor GetAlignment() const { return alignment_; }
  void SetAlignment(TextAnchor alignment);
  /// True by default. Turn it off for texts by players, which must not imitate the game's own.
  bool HasMarkup() const { return has_markup_; }
  void SetMarkup(bool has_markup);
  /// True by default. Otherwise the text is cut off at both sides, and scrolls so that the caret
  /// stays in view.
  void SetWraps(bool wraps);

  TextGenerationSettings GetGenerationSettings(Vector2 size) const;
  /// Height of all lines at `GetFontSize`. They wrap at `width`, unless `SetWraps` has turned that
  /// off.
  float GetPreferredHeight(float width);
  /// Width of the widest line at `GetFontSize` if none is wrapped.
  float GetPreferredWidth();

  /// Whether all of the text lies in its rectangle, without broken words.
  bool Fits();

  /// None if the text is not being edited.
  void SetSelection(const std::optional<TextSelection>& selection);
  /// The index of the caret position nearest to `point`, which is in the object's own units.
  size_t FindCharacter(Vector2 point);

  Ref<Texture> GetTexture() const override;

 private:
  void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) override;
  uint32_t GetSourceVersion() const override;
  void FillSelection(MeshBuilder& mesh, const Rect& rect) const;
  /// Whether the part of a line between `from` and `to` is shown.
  bool IsInView(const Rect& rect, float from, float to) const;

  /// Sets `field`, and updates the text if that is a change.
  template <class T>
  void Change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    MarkTextChanged();
  }
  void MarkTextChanged();
  void ShapeText();
  Vector2 Measure(float width);
  void Arrange(const Rect& rect);

  std::string text_;
  Ref<Font> font_;
  int font_size_ = 14;
  bool is_best_fit_ = false;
  int least_size_ = 10;
  int largest_size_ = 40;
  TextAnchor alignment_ = TextAnchor::UpperLeft;
  bool has_markup_ = true;
  bool wraps_ = true;
  std::optional<TextSelection> selection_;
  float slide_ = 0;  // How far the text is scrolled to the left, in units.

  TextLayout layout_;
  bool is_shaped_ = false;
  // The text's size at the width `measured_for_` (NaN: unknown), cached for layout groups.
  float measured_for_ = NAN;
  Vector2 measured_;
};

/// Draws the glyphs of texts in advance, so that the game doesn't stall when they are shown.
class TextGenerator {
 public:
  void Populate(std::string_view text, const TextGenerationSettings& settings);

 private:
  TextLayout layout_;
};

}  // namespace Pellix::inline Platform
