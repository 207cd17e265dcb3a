#include "screens/hud/widgets/buff_icon_wrapper.h"

#include <algorithm>

#include "combat/buffs/buff_info.h"
#include "core/utils/easing.h"
#include "game/game_utils.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

BuffIconWrapper::BuffIconWrapper(TemplateIconStatusElements& elements)
    : elements_(&elements),
      min_time_for_scrim_(GameUtils::GetGameConstantAsFloat("BUFF_ICON_MIN_TIME_FOR_SCRIM")) {}

std::string_view BuffIconWrapper::GetBuffCategoryBgSprite(BuffCategory category, bool is_positive) {
  if (category == BuffCategory::Healing) return "icon_status_bg_heal";
  if (category == BuffCategory::Incapacitate) return "icon_status_bg_incap";
  return category == BuffCategory::Buff && !is_positive ? "icon_status_bg_debuff"
                                                        : "icon_status_bg_buff";
}

void BuffIconWrapper::Initialize(const BuffInfo& info, float place) {
  uid_ = info.Uid;
  const std::string rim(GetBuffCategoryBgSprite(info.Category, info.IsPositive));
  UIUtils::SetSprite(rim, elements_->GetIconBgImage());
  UIUtils::SetSprite(rim, elements_->GetTimerFillImage());
  UIUtils::SetSprite(rim + "_inner", elements_->GetFillImage());
  elements_->GetIconImage().SetVisible(!info.IconAsset.empty());
  if (!info.IconAsset.empty()) UIUtils::SetSprite(info.IconAsset, elements_->GetIconImage());
  slide_from_ = slide_to_ = place;
  ChangeState(DisplayState::Appear);
}

void BuffIconWrapper::InitializeTime(int duration, int remaining_time) {
  duration_ = static_cast<float>(duration) * GameUtils::MS_TO_S;
  remaining_time_ = static_cast<float>(remaining_time) * GameUtils::MS_TO_S;
  if (state_ == DisplayState::Removing) ChangeState(DisplayState::Display);
  ViewUpdate(0);
}

void BuffIconWrapper::SetPosition(float place) {
  if (place == slide_to_) return;
  slide_from_ = elements_->GetRootElement().GetLocalWorldPosition().X;
  slide_to_ = place;
  slide_time_ = 0;
}

void BuffIconWrapper::ViewUpdate(float dt) {
  slide_time_ = std::min(slide_time_ + dt, TWEEN_TIME);
  elements_->GetRootElement().SetLocalWorldPosition(
      {Easing::QuadEaseIn(slide_time_, slide_from_, slide_to_ - slide_from_, TWEEN_TIME), 0, 0});

  remaining_time_ -= dt;
  const bool shows_time = duration_ > 0 && duration_ >= min_time_for_scrim_;
  elements_->GetTimerFillImage().SetFillAmount(
      shows_time ? std::clamp(remaining_time_ / duration_, 0.F, 1.F) : 1);

  time_in_state_ += dt;
  if (state_ == DisplayState::Appear && time_in_state_ >= APPEAR_TIME) {
    ChangeState(DisplayState::Display);
  } else if (state_ == DisplayState::Display && duration_ == 0 &&
             time_in_state_ >= ONE_OFF_DISPLAY_TIME) {
    Remove();
  } else if (state_ == DisplayState::Removing && time_in_state_ >= REMOVE_TIME) {
    RemoveAtOnce();
  }
}

void BuffIconWrapper::ChangeState(DisplayState state) {
  state_ = state;
  time_in_state_ = 0;
  const bool is_seen = state == DisplayState::Display || state == DisplayState::Removing;
  elements_->GetTemplateIconStatusElement().SetVisible(is_seen);
  if (is_seen) {
    HudUtils::SwitchTrigger(elements_->GetStatusElement(), state == DisplayState::Display);
  }
}

}  // namespace Vantor
