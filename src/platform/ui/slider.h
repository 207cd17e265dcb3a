#pragma once

#include "platform/ui/callback_list.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"

namespace Pellix::inline Platform {

/// A value that the player sets by moving a handle from left to right.
class Slider final : public CopyableComponent<Slider, Selectable> {
 public:
  /// Sent whenever the value changes, also by code.
  Event<float> OnValueChanged;

  float GetMin() const { return min_; }
  void SetMin(float min);
  float GetMax() const { return max_; }
  void SetMax(float max);
  bool HasWholeNumbers() const { return has_whole_numbers_; }
  void SetWholeNumbers(bool whole);
  /// Between the minimum and the maximum; the minimum if that is greater than the maximum.
  float GetValue() const { return value_; }
  void SetValue(float value);

  // The value moves the handle and stretches the fill within their parents. Null for none.
  void SetHandle(const Ref<RectTransform>& handle);
  void SetFill(const Ref<RectTransform>& fill);

  void OnPressed(const PointerData& pointer) override;
  void OnHeld(const PointerData& pointer) override;
  bool KeepsTouch() const override { return true; }

 private:
  void OnEnable() override;
  void OnCopied(const CopiedObjects& copies) override;
  void MoveTo(const PointerData& pointer);
  void Show();

  float min_ = 0;
  float max_ = 1;
  float value_ = 0;
  bool has_whole_numbers_ = false;
  Ref<RectTransform> handle_;
  Ref<RectTransform> fill_;
};

}  // namespace Pellix::inline Platform
