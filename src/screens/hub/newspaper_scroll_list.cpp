#include "screens/hub/newspaper_scroll_list.h"

#include <algorithm>
#include <cmath>

#include "camera_input/input_manager.h"
#include "core/collections/tuples.h"
#include "core/host/service.h"
#include "game/event_observers.h"
#include "game/payloads/menu_payloads.h"
#include "platform/scenes/scene_object.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/tutorial_ids.h"
#include "ui/bindings/template_pagination_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

NewspaperScrollList::NewspaperScrollList(IListBox& news, IListBox& pages, const IElement& screen)
    : news_(news), pages_(pages), screen_(screen) {
  // The list ignores fingers, since this class turns the pages.
  news_.SetEnabled(false);
}

void NewspaperScrollList::OnVisibilityChanged(bool is_visible) {
  touches_.End();
  frames_.Stop();
  press_.reset();
  is_swiped_ = false;
  easing_ = nullptr;
  if (!is_visible) return;
  news_.ScrollTo(0, 0);
  current_ = 0;
  idle_seconds_ = 0;
  UpdatePaginationColors();
  // The pages stand still during the first tutorials, so that they don't distract the player.
  if (!PlayerMetaUtils::HasCompletedTutorial(TutorialIds::INITIAL_FUE_LAST_STEP)) return;
  touches_ = Service::GetUserInput().RegisterObserver(this, InputLayer::UIElements);
  frames_.Start([this](float dt) { Move(dt); });
}

void NewspaperScrollList::OnItemsChanged() {
  easing_ = nullptr;
  current_ = std::clamp(current_, 0, std::max(news_.GetItemCount() - 1, 0));
  if (news_.GetItemCount() > 0) news_.ScrollToItemAt(current_);
  UpdatePaginationColors();
}

EatResponse NewspaperScrollList::OnPress(const TouchInfo& touch) {
  const float x = touch.Position.X / screen_.GetPixelWidth();
  const float y = touch.Position.Y / screen_.GetPixelHeight();
  if (x < 0.5F || y < 0.25F || y > 0.75F || press_) return EatResponse::NotEaten;
  // A new touch ends the running move at once.
  if (easing_) EndMove();
  press_ = {touch.Id, touch.Position};
  is_swiped_ = false;
  return EatResponse::NotEaten;
}

EatResponse NewspaperScrollList::OnDrag(const TouchInfo& touch) {
  if (press_ && press_->Id == touch.Id) {
    is_swiped_ = std::abs(touch.Position.X - press_->Position.X) > MIN_SWIPE_THRESHOLD;
  }
  return EatResponse::NotEaten;
}

EatResponse NewspaperScrollList::OnRelease(const TouchInfo& touch) {
  if (!press_ || press_->Id != touch.Id) return EatResponse::NotEaten;
  const float way = touch.Position.X - press_->Position.X;
  press_.reset();
  is_swiped_ = false;
  idle_seconds_ = 0;
  if (std::abs(way) > MIN_SWIPE_THRESHOLD) Swipe(way > 0 ? -1 : 1);
  return EatResponse::NotEaten;
}

void NewspaperScrollList::Swipe(int step) {
  const int target = current_ + step;
  if (target < 0 || target >= news_.GetItemCount()) return;
  const auto get_uid = [this](int item) {
    return std::string(news_.GetItem(item)->GetRoot()->GetName());
  };
  MoveTo(target, Easing::SineEaseOut);
  SendClientEvent(EventId::NewspaperSwiped, NavigationCookie(get_uid(current_), get_uid(target)));
}

void NewspaperScrollList::MoveTo(int item, EasingDelegate easing) {
  next_ = item;
  easing_ = easing;
  seconds_left_ = ANIM_NEWSPAPER_SWIPE_TIME_SECS;
}

void NewspaperScrollList::Move(float dt) {
  if (press_ || news_.GetItemCount() < 2) return;
  if (!easing_) {
    idle_seconds_ += dt;
    if (idle_seconds_ > AUTO_SCROLL_TIME_SECS) {
      MoveTo((current_ + 1) % news_.GetItemCount(), Easing::SineEaseInOut);
    }
    return;
  }
  seconds_left_ = std::max(seconds_left_ - dt, 0.0F);
  const float start = news_.GetScrollPosition().X;
  const float target = news_.ScrollPositionOfItemAt(next_).X;
  const float now = easing_(ANIM_NEWSPAPER_SWIPE_TIME_SECS - seconds_left_, start, target - start,
                            ANIM_NEWSPAPER_SWIPE_TIME_SECS);
  std::abs(now - target) > MIN_NORMALIZED_THRESHOLD ? news_.ScrollTo(now, 0) : EndMove();
}

void NewspaperScrollList::EndMove() {
  news_.ScrollTo(news_.ScrollPositionOfItemAt(next_).X, 0);
  easing_ = nullptr;
  idle_seconds_ = 0;
  current_ = next_;
  UpdatePaginationColors();
}

void NewspaperScrollList::UpdatePaginationColors() const {
  const int count = pages_.GetItemCount();
  for (int i = 0; i < count; i++) {
    UIUtils::UpdateRGB(pages_.GetItem<TemplatePaginationElements>(count - 1 - i)->GetPageImage(),
                       i == current_ ? UIUtils::NEWSPAPER_PAGINATION_ACTIVE_COLOR
                                     : UIUtils::NEWSPAPER_PAGINATION_INACTIVE_COLOR);
  }
}

}  // namespace Vantor
