#pragma once

#include <string>
#include <string_view>

#include "screens/base/dialog_screens.h"
#include "ui/bindings/narrative_elements.h"

namespace Vantor {

/// The speech box of cinematics, on the canvas `ScreenMode::Cinematic`.
class NarrativeDialogScreen final : public GameDialogScreen {};

/// Speech that appears letter by letter.
class NarrativeTextScreen final : public GameScreen<NarrativeElements> {
 public:
  /// How fast text appears. Negative values stand for the game's constants; 0 shows the text
  /// at once.
  struct Pace {
    float GlyphsPerSecond = -1;
    float MaxSpeechSeconds = -1;
  };

  /// `position` and `size` are in multiples of the screen's height.
  void SetNarrativeParams(std::string_view character_uid, std::string_view body_id,
                          Vector2 position, Vector2 size, const Pace& pace);

 private:
  void OnGameScreenLoaded() override { TrySetUpElements(); }
  void TrySetUpElements();
  void ShowNextGlyph();

  bool has_params_ = false;
  std::string title_text_;
  std::string body_text_;
  Vector2 position_;
  Vector2 size_;
  float glyphs_per_second_ = 0;
  /// How many bytes of `body_text_` are shown.
  size_t shown_ = 0;
  TrueTimer timer_;
};

}  // namespace Vantor
