#include <utility>

#include "core/logging/debug.h"
#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas_group.h"
#include "ui/framework/screen_manager.h"

namespace Pellix::inline UI::inline Screens {

void IScreen::SetVisible(bool visible) {
  if (stage_ >= Stage::Unloading) return;
  const bool is_doomed = !visible && ShouldDestroyAndUnload;
  if (std::exchange(is_visible_, visible) == visible && !is_doomed) return;
  if (IsInstantiated()) {
    ApplyVisibility();
    TellVisibility();
  } else if (is_doomed) {
    DestroyAndUnload();
  }
}

void IScreen::ApplyVisibility() {
  if (is_visible_) ShowRoot();
  if (!PlayAnimation() && !is_visible_) HideRoot();
}

void IScreen::TellVisibility() {
  if (!IsInstantiated() || std::exchange(is_told_visible_, is_visible_) == is_visible_) return;
  Debug::Guard([this] { HandleVisibilityChange(); });
  Service::GetScreenManager().UpdateCovered();
}

void IScreen::SetShowHideAnimator(IAnimator* animator) {
  animator_ = animator;
  if (is_visible_) PlayAnimation();
}

bool IScreen::PlayAnimation() {
  const std::string_view trigger = is_visible_ ? animation_trigger_show_ : animation_trigger_hide_;
  if (!animator_ || animation_time_ <= 0 || trigger.empty() || stage_ >= Stage::Unloading) {
    return false;
  }
  if (visibility_animation_state_ != UIAnimState::NotAnimating) return true;
  visibility_animation_state_ = is_visible_ ? UIAnimState::Showing : UIAnimState::Hiding;
  animation_timer_.Start(animation_time_, [this] { OnShowHideAnimationComplete(); });
  animator_->SetAnimatorTrigger(trigger);
  return true;
}

void IScreen::StopVisibilityAnimation() {
  animation_timer_.Stop();
  visibility_animation_state_ = UIAnimState::NotAnimating;
}

void IScreen::OnShowHideAnimationComplete() {
  const bool was_showing =
      std::exchange(visibility_animation_state_, UIAnimState::NotAnimating) == UIAnimState::Showing;
  const bool is_reversed = was_showing != is_visible_ && PlayAnimation();
  if (!is_reversed && !is_visible_) HideRoot();
}

void IScreen::ShowRoot() {
  const Ref<SceneObject> root = GetRoot();
  if (!root) return;
  // Layouts ignore inactive objects.
  if (!root->IsActive()) has_layout_ = false;
  root->SetActive(true);
  SwitchCanvasGroup(!is_held_back_);
  if (has_layout_) {
    Debug::Guard([this] { OnVisibleAndLayoutReady(); });
    return;
  }
  layout_wait_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(WaitForLayout()));
}

Routine IScreen::WaitForLayout() {
  co_await NextFrame();
  has_layout_ = true;
  if (is_visible_) OnVisibleAndLayoutReady();
}

void IScreen::HideRoot() {
  const bool cleans_up = std::exchange(ShouldCleanUpExtraMemory, false);
  if (std::exchange(ShouldDestroyAndUnload, false)) {
    Debug::Guard([this] { CleanUpExtraMemory(); });
    return DestroyAndUnload();
  }
  // With a canvas group, the objects can stay active, so that showing them again is cheap.
  SwitchCanvasGroup(false);
  if (!canvas_group_ && GetRoot()) GetRoot()->SetActive(false);
  if (cleans_up) Debug::Guard([this] { CleanUpExtraMemory(); });
}

void IScreen::HoldBack(bool is_held_back) {
  is_held_back_ = is_held_back;
  if (is_visible_) SwitchCanvasGroup(!is_held_back);
}

void IScreen::SwitchCanvasGroup(bool on) {
  if (!canvas_group_ || canvas_group_->IsInteractable() == on) return;
  canvas_group_->SetInteractable(on);
  canvas_group_->SetBlocksRaycasts(on);
  canvas_group_->SetAlpha(on ? 1 : 0);
  Debug::Guard([&] { on ? OnCanvasGroupShown() : OnCanvasGroupHidden(); });
}

}  // namespace Pellix::inline UI::inline Screens
