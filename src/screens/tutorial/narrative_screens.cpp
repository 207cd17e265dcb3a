/*
 * Prints a speech into a box letter by letter. The parameters and the loaded elements can come in
 * either order, so both paths call `TrySetUpElements`, which acts only when it has both. It places
 * the box and starts a timer, whose ticks move `shown_` forward through `body_text_` until the
 * end.
 */
#include "screens/tutorial/narrative_screens.h"

#include <algorithm>

#include "game/game_utils.h"
#include "platform/rendering/screen.h"
#include "platform/text/text.h"

namespace Vantor {

/// Letters per second, raised if the speech would take too long; 0 shows the text at once.
static float ChooseRate(const NarrativeTextScreen::Pace& pace, const std::string& text) {
  const auto or_default = [](float value, const char* constant) {
    // Zero isn't negative, so it is kept and turns printing off below.
    return value < 0 ? GameUtils::GetGameConstantAsFloat(constant) : value;
  };
  const float rate = or_default(pace.GlyphsPerSecond, "NARRATIVE_GLYPHS_PER_SECOND");
  const float longest = or_default(pace.MaxSpeechSeconds, "NARRATIVE_MAX_SPEECH_SECONDS");
  if (rate <= 0 || longest <= 0) return 0;
  // With a rate of 30 and a limit of 5 seconds, 300 letters need 300 / 5 = 60 per second, so 60
  // wins; 100 letters need only 20, so 30 stays.
  return std::max(rate, static_cast<float>(Text::Utf16Length(text)) / longest);
}

void NarrativeTextScreen::SetNarrativeParams(std::string_view character_uid,
                                             std::string_view body_id, Vector2 position,
                                             Vector2 size, const Pace& pace) {
  // A tick between the old text and the new could use a `shown_` beyond the new text's end, where
  // `substr` throws.
  timer_.Stop();
  title_text_ = character_uid.empty() ? "" : GetText(Format("name_{0}", character_uid));
  body_text_ = body_id.empty() ? "" : GetText(body_id);
  position_ = position;
  size_ = size;
  glyphs_per_second_ = ChooseRate(pace, body_text_);
  has_params_ = true;
  TrySetUpElements();
}

void NarrativeTextScreen::TrySetUpElements() {
  if (!has_params_ || !IsInstantiated()) return;
  const auto height = static_cast<float>(Screen::GetHeight());
  IElement& box = GetElements().GetNarrativeElement();
  // Height scales both axes, so the box keeps its shape at any aspect ratio: a width of 0.5 is 540
  // pixels on a screen 1080 high.
  box.SetScreenPosition({position_.X * height, position_.Y * height, 0});
  box.SetPixelWidth(size_.X * height);
  box.SetPixelHeight(size_.Y * height);
  SetShowHideAnimator(&box);
  GetElements().GetTitleLabel().SetText(title_text_);
  GetElements().GetTitleLabel().SetVisible(!title_text_.empty());

  timer_.Stop();
  const bool is_printed = glyphs_per_second_ > 0 && !body_text_.empty();
  shown_ = is_printed ? 0 : body_text_.size();
  GetElements().GetBodyLabel().SetText(std::string_view(body_text_).substr(0, shown_));
  if (is_printed) timer_.StartRepeating(1 / glyphs_per_second_, [this] { ShowNextGlyph(); });
}

void NarrativeTextScreen::ShowNextGlyph() {
  std::string_view rest = std::string_view(body_text_).substr(shown_);
  // Half a tag would be shown as text.
  while (rest.starts_with("<color=") || rest.starts_with("</color>")) {
    // In "<color=red>Hi", '>' is at 10, so 11 bytes go. Without a '>', `find` returns the largest
    // number, and the minimum makes this remove all the rest, which ends the loop.
    rest.remove_prefix(std::min(rest.find('>'), rest.size() - 1) + 1);
  }
  // Nothing is left if the text ends with a tag.
  if (!rest.empty()) Text::TakeCharacter(rest);
  shown_ = body_text_.size() - rest.size();
  GetElements().GetBodyLabel().SetText(std::string_view(body_text_).substr(0, shown_));
  if (shown_ >= body_text_.size()) timer_.Stop();
}

}  // namespace Vantor
