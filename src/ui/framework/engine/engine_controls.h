#pragma once

#include <functional>
#include <vector>

#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/slider.h"
#include "ui/framework/elements.h"
#include "ui/framework/engine/engine_element.h"

// The elements that react to the player.

namespace Pellix::inline UI::inline Elements {

/// A plain button. Unlike the game's, it can't be forced to look highlighted, pressed or disabled.
class EngineButton : public EngineElement<IButton> {
 public:
  EngineButton(const Ref<SceneObject>& object, IElementFactory& factory);

  void CleanUp() override;
  bool IsEnabled() const final { return button_->IsInteractable(); }
  void SetEnabled(bool enabled) override { button_->SetInteractable(enabled); }
  void ToggleHighlight(bool) override {}
  void TogglePressedState(bool) override {}
  void ToggleVisuallyDisabledState(bool) override {}
  void LockLabelTextColor(bool) override {}

 private:
  /// Called for each valid click, even if `OnClick` is empty.
  virtual void OnBeforeClick() {}
  void Click();
  bool IsUsable() const { return button_ && button_->IsEnabled() && button_->CanInteract(); }

  const Ref<Button> button_ = EnsureComponent<Button>();
  int last_click_frame_ = -1;
  bool is_held_ = false;
  std::vector<Subscription> subscriptions_;
};

class EngineInputField final : public EngineElement<IInputField> {
 public:
  EngineInputField(const Ref<SceneObject>& object, IElementFactory& factory);

  void CleanUp() override;
  const std::string& GetText() const override { return field_->GetText(); }
  void SetText(std::string_view text) override { field_->SetText(text); }
  Color GetSelectionColor() const override { return field_->GetSelectionColor(); }
  void SetSelectionColor(const Color& color) override { field_->SetSelectionColor(color); }
  bool ShouldHideMobileInput() const override { return field_->HidesMobileInput(); }
  void SetShouldHideMobileInput(bool hide) override { field_->SetHidesMobileInput(hide); }
  bool IsFocused() const override { return field_->IsFocused(); }
  void Activate() override { field_->Activate(); }
  void Deactivate() override { field_->Deactivate(); }

 private:
  const Ref<InputField> field_ = EnsureComponent<InputField>();
  std::vector<Subscription> subscriptions_;
};

/// With ticks, the value of `slider_` is the index of the tick, which this class converts to a
/// position.
class EngineSlider final : public EngineElement<ISlider> {
 public:
  EngineSlider(const Ref<SceneObject>& object, IElementFactory& factory);

  void CleanUp() override;
  float GetThumbPosition() const override;
  void SetThumbPosition(float position) override;
  float GetThumbPositionMin() const override { return min_; }
  void SetThumbPositionMin(float min) override { Reshape(min, max_, tick_count_); }
  float GetThumbPositionMax() const override { return max_; }
  void SetThumbPositionMax(float max) override { Reshape(min_, max, tick_count_); }
  int GetSnapTickCount() const override { return tick_count_; }
  void SetSnapTickCount(int count) override { Reshape(min_, max_, count); }

 private:
  void Reshape(float min, float max, int tick_count);
  // The thumb's position on the track, from 0 to 1.
  float GetShare() const;
  void SetShare(float share);

  const Ref<Slider> slider_ = EnsureComponent<Slider>();
  float min_ = slider_->GetMin();
  float max_ = slider_->GetMax();
  int tick_count_ = 0;
  std::vector<Subscription> subscriptions_;
};

}  // namespace Pellix::inline UI::inline Elements
