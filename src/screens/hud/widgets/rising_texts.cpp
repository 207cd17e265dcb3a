/*
 * Flies critical hit and buff texts upward at a steady speed while their opacity and scale change.
 * Both kinds describe their flight in a Way and hand it to Start, after which Update must run in
 * each frame until it hides the label. StayAt has to come before Start, because Start already
 * draws the text at the anchor.
 */
#include "screens/hud/widgets/rising_texts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/game_utils.h"
#include "screens/hud/widgets/hud_player_buff_display.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

constexpr int kCritFontSize = 34;
constexpr int kBuffFontSize = 26;
// Canvas units to the right of the hit point, kept during the whole flight.
constexpr float kBesideReticle = 150;

/// Fades in and out again within the first half of the time.
float Flash(float progress) {
  // The sine peaks at a progress of 0.25 and is back at 0 by 0.5; the maximum cuts off its
  // negative half. A text of 2 seconds is thus unseen in its last second, though it still counts
  // as flying.
  return std::max(0.F, std::sin(2 * std::numbers::pi_v<float> * progress));
}
// Full opacity up to a progress of 0.5, then a straight fade: 0.75 gives 0.5.
float FadeAtLast(float progress) { return std::min(1.F, 2 - 2 * progress); }

}  // namespace

void RisingText::Start(std::string_view text, const Color& color, int font_size, const Way& way) {
  way_ = way;
  // The delay is counted as negative time, so a delay of 0.3 starts at -0.3. Until 0 the progress
  // stays at 0, where Flash keeps a critical text unseen.
  time_ = -way.Delay;
  label_->SetText(text);
  label_->SetColor(color);
  label_->SetFontSize(font_size);
  Update(0);
}

void RisingText::Update(float dt) {
  time_ += dt;
  if (time_ >= way_.Duration) return label_->SetVisible(false);
  const float progress = std::max(time_, 0.F) / way_.Duration;
  // The height comes from the total time and not from steps, so the frame rate doesn't affect it:
  // a velocity of 40 gives 60 units after 1.5 seconds.
  Show({way_.Side, way_.VerticalVelocity * std::max(time_, 0.F), 0}, way_.GetOpacity(progress),
       std::lerp(way_.StartScale, way_.EndScale, progress));
}

void CritTextWrapper::ShowText(std::string_view text, const Color& color,
                               const Vector3& view_hit_position) {
  StayAt(view_hit_position, nullptr);
  // The end scale is relative to this one: a start of 2 and a factor of 0.5 end at 1.
  const float scale = GameUtils::GetGameConstantAsFloat("CRIT_TEXT_START_SCALE");
  Start(text, color, kCritFontSize,
        {.Delay = GameUtils::GetGameConstantAsFloat("CRIT_TEXT_DELAY"),
         .Duration = GameUtils::GetGameConstantAsFloat("CRIT_TEXT_DURATION"),
         .VerticalVelocity = GameUtils::GetGameConstantAsFloat("CRIT_TEXT_VERTICAL_VELOCITY"),
         .StartScale = scale,
         .EndScale = scale * GameUtils::GetGameConstantAsFloat("CRIT_TEXT_SCALING_FACTOR"),
         .Side = kBesideReticle,
         .GetOpacity = Flash});
}

void BuffTextWrapper::BuffTriggered(Entity& target, const BuffInfo& info) {
  Initialize(target, info, "BUFF_APPLIED_MSG_DURATION", "BUFF_APPLIED_MSG_VERTICAL_VELOCITY");
}

void BuffTextWrapper::BuffRemovedTriggered(Entity& target, const BuffInfo& info) {
  Initialize(target, info, "BUFF_REMOVED_MSG_DURATION", "BUFF_REMOVED_MSG_VERTICAL_VELOCITY");
}

void BuffTextWrapper::Initialize(Entity& target, const BuffInfo& info,
                                 std::string_view duration_key, std::string_view velocity_key) {
  // The text stays where the target was, since it couldn't be read if it followed him.
  StayAt(CharacterUtils::GetEntityTargetPosition(target), nullptr);
  // The constants are looked up for each text, so the two callers differ only in the keys for
  // duration and speed.
  Start(HudPlayerBuffDisplay::GetBuffText(info), HudPlayerBuffDisplay::GetBuffColor(info),
        kBuffFontSize,
        {.Delay = 0,
         .Duration = GameUtils::GetGameConstantAsFloat(duration_key),
         .VerticalVelocity = GameUtils::GetGameConstantAsFloat(velocity_key),
         .StartScale = 1,
         .EndScale = GameUtils::GetGameConstantAsFloat("BUFF_MSG_SCALING_FACTOR"),
         .Side = 0,
         .GetOpacity = FadeAtLast});
}

}  // namespace Vantor
