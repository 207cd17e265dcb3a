#include "screens/characters/upgrade_quantity_helper.h"

#include <algorithm>
#include <utility>

#include "player_model/context/game_constants.h"
#include "ui/bindings/character_upgrade_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::ConstantUtils::GetSeconds;

UpgradeQuantityHelper::UpgradeQuantityHelper(const CharacterUpgradeElements& elements,
                                             std::function<void()> on_changed)
    : add_button_(elements.GetAddTemplate().GetInstance().GetSecondaryButton()),
      remove_button_(elements.GetRemoveTemplate().GetInstance().GetSecondaryButton()),
      on_changed_(std::move(on_changed)) {
  UIUtils::SetSprite("IconAdd", elements.GetAddTemplate().GetInstance().GetIconImage());
  UIUtils::SetSprite("IconRemove", elements.GetRemoveTemplate().GetInstance().GetIconImage());
  Connect(add_button_, 1);
  Connect(remove_button_, -1);
}

void UpgradeQuantityHelper::Connect(IButton& button, int step) {
  button.OnPress = lifetime_.Bind([this, &button, step] { OnButtonPressed(button, step); });
  button.OnRelease = lifetime_.Bind([this] { ResetButtonPressAndHold(); });
  button.OnClick = lifetime_.Bind([this, step] {
    if (!std::exchange(has_repeated_, false)) Step(step);
  });
}

void UpgradeQuantityHelper::SetMaximum(int maximum) {
  ResetButtonPressAndHold();
  maximum_ = std::max(maximum, 0);
  quantity_ = 0;
  RefreshButtons();
  on_changed_();
}

void UpgradeQuantityHelper::Step(int step) {
  const int quantity = std::clamp(quantity_ + step, 0, maximum_);
  if (quantity == quantity_) return;
  quantity_ = quantity;
  RefreshButtons();
  on_changed_();
}

void UpgradeQuantityHelper::RefreshButtons() const {
  add_button_.SetEnabled(quantity_ < maximum_);
  remove_button_.SetEnabled(quantity_ > 0);
}

void UpgradeQuantityHelper::OnButtonPressed(IButton& button, int step) {
  namespace Keys = TarvoShared::GameConstants;
  if (frames_.IsRunning()) return;
  has_repeated_ = false;
  button_press_timer_ = 0;
  button_press_interval_ = GetSeconds(Keys::MAX_BUTTON_PRESS_INTERVAL);
  button_interval_decay_ = GetSeconds(Keys::BUTTON_INTERVAL_INITIAL_DECAY);
  frames_.Start([this, &button, step](float dt) { OnViewFrameTime(dt, button, step); });
}

void UpgradeQuantityHelper::OnViewFrameTime(float dt, const IButton& button, int step) {
  // The button is disabled at the limit, though the player may still hold it.
  if (!button.IsEnabled()) return ResetButtonPressAndHold();
  button_press_timer_ += dt;
  if (button_press_timer_ < button_press_interval_) return;
  button_press_timer_ = 0;
  button_press_interval_ =
      std::max(GetSeconds(TarvoShared::GameConstants::MIN_BUTTON_PRESS_INTERVAL),
               button_press_interval_ - button_interval_decay_);
  button_interval_decay_ = std::min(button_interval_decay_, button_press_interval_);
  has_repeated_ = true;
  Step(step);
}

}  // namespace Vantor
