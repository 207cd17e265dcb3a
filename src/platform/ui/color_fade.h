#pragma once

#include "platform/math/vector.h"

namespace Pellix::inline Platform {

/// A colour that fades to another one.
class ColorFade {
 public:
  ColorFade() = default;
  /// The copy has the final colour at once.
  ColorFade(const ColorFade& other) : now_(other.IsOver() ? other.now_ : other.to_) {}
  ColorFade& operator=(const ColorFade&) = delete;

  const Color& Get() const { return now_; }
  void Set(const Color& color);
  /// Changes at once if `seconds` is not above 0.
  void Start(const Color& target, float seconds, bool ignores_time_scale);

  bool IsOver() const { return seconds_ <= 0; }
  /// Updates the colour to the current time.
  void Step();

 private:
  float GetTime() const;

  Color now_ = {1, 1, 1, 1};
  Color from_;
  Color to_;
  float start_ = 0;
  float seconds_ = 0;  // The fade's duration; 0 when it is over.
  bool ignores_time_scale_ = false;
};

}  // namespace Pellix::inline Platform
