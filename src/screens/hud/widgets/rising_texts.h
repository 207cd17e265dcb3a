#pragma once

#include <string_view>

#include "screens/hud/widgets/floating_label.h"

namespace Vantor {

struct BuffInfo;

/// A word that rises at a steady speed.
class RisingText : public FloatingLabel {
 public:
  using FloatingLabel::FloatingLabel;

  /// `dt`: real seconds. Hides the text when `Way::Duration` is over.
  void Update(float dt);

 protected:
  struct Way {
    float Delay;
    float Duration;
    /// Canvas units per second.
    float VerticalVelocity;
    float StartScale;
    float EndScale;
    /// Shifts the text to the right, in canvas units.
    float Side;
    /// `progress`: the share of the duration that has passed.
    float (*GetOpacity)(float progress);
  };

  void Start(std::string_view text, const Color& color, int font_size, const Way& way);

 private:
  Way way_ = {};
  float time_ = 0;
};

/// A word for a special hit, such as a headshot.
class CritTextWrapper final : public RisingText {
 public:
  using RisingText::RisingText;
  void ShowText(std::string_view text, const Color& color, const Vector3& view_hit_position);
};

/// The name of a buff that was added or removed.
class BuffTextWrapper final : public RisingText {
 public:
  using RisingText::RisingText;
  void BuffTriggered(Entity& target, const BuffInfo& info);
  void BuffRemovedTriggered(Entity& target, const BuffInfo& info);

 private:
  void Initialize(Entity& target, const BuffInfo& info, std::string_view duration_key,
                  std::string_view velocity_key);
};

}  // namespace Vantor
