#pragma once

#include <optional>

#include "camera_input/input_observer.h"
#include "core/host/tickers.h"
#include "core/utils/easing.h"
#include "core/vantor.h"
#include "platform/system/subscription.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// Turns the pages of the news: when the player swipes, and otherwise after a while.
class NewspaperScrollList final : private IInputObserver {
 public:
  /// `pages` has a dot for each item, the last item's first. `screen` fills the whole screen.
  NewspaperScrollList(IListBox& news, IListBox& pages, const IElement& screen);
  NewspaperScrollList(const NewspaperScrollList&) = delete;
  NewspaperScrollList& operator=(const NewspaperScrollList&) = delete;

  /// Restarts at the first page when the screen is shown.
  void OnVisibilityChanged(bool is_visible);
  /// To be called after adding or removing an item.
  void OnItemsChanged();
  /// Whether the current touch is a swipe, and so not a tap.
  bool IsBeingSwiped() const { return is_swiped_; }

 private:
  // Seconds.
  static constexpr float ANIM_NEWSPAPER_SWIPE_TIME_SECS = 2;
  static constexpr float AUTO_SCROLL_TIME_SECS = 6;
  /// Pixels.
  static constexpr float MIN_SWIPE_THRESHOLD = 35;
  /// The distance at which a page snaps into its position, as a share of the scroll range.
  static constexpr float MIN_NORMALIZED_THRESHOLD = 0.002F;

  struct Press {
    int Id;
    Vector2 Position;
  };

  EatResponse OnPress(const TouchInfo& touch) override;
  EatResponse OnDrag(const TouchInfo& touch) override;
  EatResponse OnRelease(const TouchInfo& touch) override;
  void Swipe(int step);
  void MoveTo(int item, EasingDelegate easing);
  void Move(float dt);
  void EndMove();
  void UpdatePaginationColors() const;

  IListBox& news_;
  IListBox& pages_;
  const IElement& screen_;
  int current_ = 0;
  int next_ = 0;
  /// The easing of the move to another page; null while no page is turning.
  EasingDelegate easing_ = nullptr;
  float seconds_left_ = 0;
  float idle_seconds_ = 0;
  std::optional<Press> press_;
  bool is_swiped_ = false;
  Subscription touches_;
  TrueFrameTicker frames_;
};

}  // namespace Vantor
