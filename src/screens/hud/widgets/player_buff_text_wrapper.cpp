/*
 * Runs a line through appearing, display, removal and removed, with ViewUpdate as the clock.
 * Gliding to the desired position goes on independently of these states. Once the line is removed,
 * CanRemove lets its row reuse it.
 */
#include "screens/hud/widgets/player_buff_text_wrapper.h"

#include <algorithm>

namespace Vantor {

void PlayerBuffTextWrapper::Initialize(std::string_view uid, const Color& color,
                                       std::string_view text, bool has_duration,
                                       const Vector3& position) {
  uid_ = uid;
  is_one_off_ = !has_duration;
  label_->SetText(text);
  label_->SetColor(color);
  label_->SetVisible(true);
  label_->SetLocalWorldPosition(position);
  desired_position_ = position;
  state_ = DisplayState::Appear;
  time_in_state_ = 0;
  // Sets the opacity to 0 at once, so the line doesn't flash in its full color before the first
  // frame.
  ViewUpdate(0);
}

void PlayerBuffTextWrapper::Remove() {
  // This relies on the order of the states. A second call must not restart the fade.
  if (state_ >= DisplayState::Removing) return;
  state_ = DisplayState::Removing;
  time_in_state_ = 0;
  // A line removed at an opacity of 0.4 while appearing fades from there, and is at 0.2 after half
  // a second.
  remove_start_opacity_ = label_->GetColor().A;
}

void PlayerBuffTextWrapper::RemoveAtOnce() {
  state_ = DisplayState::Removed;
  label_->SetVisible(false);
}

void PlayerBuffTextWrapper::ViewUpdate(float dt) {
  const Vector3 position = label_->GetLocalWorldPosition();
  const Vector3 way = desired_position_ - position;
  const float step = MOVEMENT_SPEED * dt;
  // A frame of 0.05 seconds moves the line by 3 units. A line already in place takes the first
  // branch, so a zero vector is never normalized.
  label_->SetLocalWorldPosition(Length(way) <= step ? desired_position_
                                                    : position + Normalized(way) * step);

  time_in_state_ += dt;
  if (state_ == DisplayState::Appear) {
    SetOpacity(std::min(time_in_state_ / APPEAR_TIME, 1.F));
    if (time_in_state_ < APPEAR_TIME) return;
    state_ = DisplayState::Display;
    time_in_state_ = 0;
  } else if (state_ == DisplayState::Display) {
    // A brief line lasts about 1 + 0.25 + 1 = 2.25 seconds in all.
    if (is_one_off_ && time_in_state_ >= ONE_OFF_DISPLAY_TIME) Remove();
  } else if (state_ == DisplayState::Removing) {
    SetOpacity(remove_start_opacity_ * std::max(1 - time_in_state_ / REMOVE_TIME, 0.F));
    if (time_in_state_ >= REMOVE_TIME) RemoveAtOnce();
  }
}

void PlayerBuffTextWrapper::SetOpacity(float opacity) const {
  Color color = label_->GetColor();
  color.A = opacity;
  label_->SetColor(color);
}

}  // namespace Vantor
