/*
 * Drives the clock, the wave counter and the two team scores from events. The constructor picks
 * the clock's elements by game mode and hides both clocks and the wave counter; from then on the
 * handlers write texts and animator triggers. The flags for the clock and the waves are kept while
 * the HUD is hidden, so that OnShown can replay them. When time runs short, the clock also queues
 * a red banner through the notifications.
 */
#include "screens/hud/hud_scoreboard.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "content/configs/constants.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "game/payloads/mission_payloads.h"
#include "platform/math/numbers.h"
#include "screens/hud/hud_notifications.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"

namespace Vantor {

// has_scores_ must be declared before timer_, minutes_ and seconds_, since members are initialized
// in the order of declaration and these three depend on it.
HudScoreboard::HudScoreboard(HudElements& elements, VantorGameMode game_mode,
                             HudNotifications& notifications)
    : elements_(elements),
      notifications_(notifications),
      has_scores_(game_mode == VantorGameMode::ArenaPvP),
      timer_(has_scores_ ? elements.GetTimerElement() : elements.GetTimerPveElement()),
      minutes_(has_scores_ ? elements.GetTimerUnitSection1Label()
                           : elements.GetTimerPveUnitSection2Label()),
      seconds_(has_scores_ ? elements.GetTimerUnitSection2Label()
                           : elements.GetTimerPveUnitSection1Label()) {
  elements_.GetScoreElement().SetVisible(has_scores_);
  elements_.GetPointsLeftLabel().SetText("0");
  elements_.GetPointsRightLabel().SetText("0");
  elements_.GetTimerElement().SetVisible(false);
  elements_.GetTimerPveElement().SetVisible(false);
  elements_.GetWavesElement().SetVisible(false);
  elements_.GetTimerDescriptionLabel().SetText(Service::GetLang().Get(StringId::TIME_REMAINING));

  events_.OnClient(EventId::HudCountdownTimerToggled,
                   [this](const Boxed<bool>& show) { ToggleCountdownTimer(show.Value); });
  // Scripts may send whole or real seconds. Real ones are rounded to the nearest, so 9.7 becomes
  // 10; other payloads change nothing.
  events_.OnClient(EventId::HudCountdownTimerUpdated, [this](Object* seconds) {
    if (const auto* whole = dynamic_cast<Boxed<int32_t>*>(seconds)) {
      UpdateCountdownTime(whole->Value);
    } else if (const auto* real = dynamic_cast<Boxed<float>*>(seconds)) {
      UpdateCountdownTime(Numbers::ToInt32(std::nearbyint(real->Value)));
    }
  });
  // A payload that isn't a pair of integers, null included, hides the counter.
  events_.OnClient(EventId::HudWaveCounterUpdated, [this](Object* payload) {
    const auto* waves = dynamic_cast<Pair<int32_t, int32_t>*>(payload);
    ToggleWaveCounter(waves != nullptr);
    if (!waves) return;
    elements_.GetWaveLabel().SetText(
        Service::GetLang().Get(StringId::WAVE_COUNT, waves->Item1, waves->Item2));
  });
  events_.OnClient(EventId::PvpScoreUpdated, [this](const PvpScoreEventInfo& score) {
    if (!elements_.GetScoreElement().IsVisible()) return;
    UpdateTeamScore(Constants::TEAM_A, score.TeamAScore);
    UpdateTeamScore(Constants::TEAM_B, score.TeamBScore);
  });
}

void HudScoreboard::OnShown() {
  ToggleCountdownTimer(is_timer_shown_);
  ToggleWaveCounter(is_wave_counter_shown_);
  HudUtils::SwitchTrigger(elements_.GetTopMiddleElement(), has_scores_, "showName", "hideName");
}

void HudScoreboard::ToggleCountdownTimer(bool show) {
  is_timer_shown_ = show;
  // Until a first time has arrived the element stays hidden, even when show is true.
  timer_.SetVisible(has_timer_started_);
  HudUtils::SwitchTrigger(timer_, show);
}

void HudScoreboard::UpdateCountdownTime(int32_t seconds_left) {
  // Negative times read as zero. With 75 seconds left the labels get 75 / 60 = 1 and 75 % 60 = 15.
  const int32_t shown = std::max(seconds_left, 0);
  minutes_.SetText(Service::GetLang().Get(StringId::TIMER_FORMAT, shown / 60));
  seconds_.SetText(Service::GetLang().Get(StringId::TIMER_FORMAT, shown % 60));
  has_timer_started_ = true;
  if (seconds_left > 0) timer_.SetVisible(true);

  const bool warns = seconds_left <= WARNING_TIME;
  // True only on the update that enters the warning range: 11 then 10 warns, 9 doesn't warn again.
  // A time above WARNING_TIME clears the flag, so an extended countdown can warn once more.
  if (!std::exchange(is_timer_warning_, warns) && warns) {
    HudNotificationModel warning;
    warning.IsRed = true;
    warning.StringId = StringId::NARRATIVE_GENERAL_12;
    // Behind queued notifications, the warning would be wrong by the time it is shown.
    if (notifications_.IsFree()) notifications_.QueueNotification(warning);
    HudUtils::SwitchTrigger(timer_, true);
  }
  // Even seconds switch the flash on and odd ones off, so it blinks as 10, 9, 8 come in.
  timer_.SetAnimatorBool("Flash_On", warns && seconds_left % 2 == 0);
}

void HudScoreboard::ToggleWaveCounter(bool show) {
  is_wave_counter_shown_ = show;
  elements_.GetWavesElement().SetVisible(show);
  HudUtils::SwitchTrigger(elements_.GetTopMiddleElement(), show, "showWave", "hideWave");
}

/// The player's own score is on the left.
void HudScoreboard::UpdateTeamScore(char team, int32_t points) const {
  const Entity* hero = HudUtils::GetHero().Get();
  if (!hero) return;
  const bool is_own = CharacterUtils::IsOnTeam(*hero, team);
  ILabel& label = is_own ? elements_.GetPointsLeftLabel() : elements_.GetPointsRightLabel();
  const std::string text = Numbers::ToText(points);
  // The label itself holds the previous score. A repeated score or a zero doesn't pulse.
  if (points != 0 && text != label.GetText()) {
    elements_.GetTopMiddleElement().SetAnimatorTrigger(is_own ? "scorePulseLeft"
                                                              : "scorePulseRight");
  }
  label.SetText(text);
}

}  // namespace Vantor
