#pragma once

#include <string>
#include <string_view>

#include "core/vantor.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// A line that names a buff. It is reused for other buffs.
class PlayerBuffTextWrapper {
 public:
  // Seconds of view time.
  static constexpr float APPEAR_TIME = 1;
  static constexpr float REMOVE_TIME = 1;
  static constexpr float ONE_OFF_DISPLAY_TIME = 0.25F;
  /// Canvas units per second.
  static constexpr float MOVEMENT_SPEED = 60;

  explicit PlayerBuffTextWrapper(ILabel& label) : label_(&label) {}

  /// Without a duration the line only appears briefly.
  void Initialize(std::string_view uid, const Color& color, std::string_view text,
                  bool has_duration, const Vector3& position);
  /// The line glides to `position`.
  void SetPosition(const Vector3& position) { desired_position_ = position; }
  void Remove();
  void RemoveAtOnce();
  void ViewUpdate(float dt);

  /// A line that only appears briefly counts as being removed from the start.
  bool IsRemoving() const { return is_one_off_ || state_ >= DisplayState::Removing; }
  bool Shows(std::string_view buff_uid) const { return !IsRemoving() && uid_ == buff_uid; }
  bool CanRemove() const { return state_ == DisplayState::Removed; }

 private:
  enum class DisplayState { Appear, Display, Removing, Removed };

  void SetOpacity(float opacity) const;

  ILabel* label_;
  std::string uid_;
  bool is_one_off_ = false;
  DisplayState state_ = DisplayState::Removed;
  float time_in_state_ = 0;
  float remove_start_opacity_ = 0;
  Vector3 desired_position_;
};

}  // namespace Vantor
