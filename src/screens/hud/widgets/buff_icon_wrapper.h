#pragma once

#include <string>
#include <string_view>

#include "content/schema/combat_words.h"
#include "core/vantor.h"

namespace Vantor {

struct BuffInfo;
class TemplateIconStatusElements;

/// A buff's icon in a tray. Its rim can show the buff's time left. Reused for other buffs.
class BuffIconWrapper {
 public:
  // Seconds of view time.
  static constexpr float APPEAR_TIME = 0.1F;
  static constexpr float REMOVE_TIME = 1;
  static constexpr float ONE_OFF_DISPLAY_TIME = 1;
  static constexpr float TWEEN_TIME = 0.4F;

  explicit BuffIconWrapper(TemplateIconStatusElements& elements);

  /// The sprite of an icon's rim. With "_inner" added, it names the sprite within the rim.
  static std::string_view GetBuffCategoryBgSprite(BuffCategory category, bool is_positive);

  /// `place`: the distance to the right of the tray's pivot, in canvas units.
  void Initialize(const BuffInfo& info, float place);
  /// Milliseconds. With a duration of 0 the icon only appears briefly; a negative duration never
  /// ends. An icon that is being removed comes back.
  void InitializeTime(int duration, int remaining_time);
  /// Slides the icon to `place`.
  void SetPosition(float place);
  /// Hides the icon with an animation.
  void Remove() { ChangeState(DisplayState::Removing); }
  void RemoveAtOnce() { ChangeState(DisplayState::Removed); }
  void ViewUpdate(float dt);

  bool Shows(std::string_view buff_uid) const { return uid_ == buff_uid; }
  bool CanRemove() const { return state_ == DisplayState::Removed; }

 private:
  enum class DisplayState { Appear, Display, Removing, Removed };

  void ChangeState(DisplayState state);

  TemplateIconStatusElements* elements_;
  float min_time_for_scrim_;
  std::string uid_;
  DisplayState state_ = DisplayState::Removed;
  float time_in_state_ = 0;
  float duration_ = 0;
  float remaining_time_ = 0;
  float slide_from_ = 0;
  float slide_to_ = 0;
  float slide_time_ = 0;
};

}  // namespace Vantor
