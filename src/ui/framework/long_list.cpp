/*
 * Shows a range of consecutive rows, from `first_` to before `GetLast()`, with items that are
 * reused for other rows. `InsertRow` and `RemoveRow` follow changes in the data, while a timer
 * compares the scroll position with the ends and lets `ShowRows` move the range. Throughout, an
 * item's index in the list is its row minus `first_`.
 */
#include "ui/framework/long_list.h"

#include <algorithm>

#include "platform/scenes/scene_object.h"
#include "platform/ui/scroll_view.h"
#include "ui/framework/generated_elements.h"

namespace Pellix::inline UI::inline Elements {

void LongList::VisitItems(
    const std::function<void(size_t row, GeneratedElements& item)>& visit) const {
  for (size_t row = first_; row < GetLast(); row++) {
    visit(row, *list_.GetItem(static_cast<int>(row - first_)));
  }
}

void LongList::InsertRow(size_t row) {
  // With items for rows 10 to 19, inserting row 15 needs a new item. Inserting row 10 only moves
  // the range to 11 to 20, and row 20 lies behind it.
  if (row > first_ && row < GetLast()) {
    AddItem(row);
  } else if (row <= first_) {
    first_++;
  }
  row_count_++;
}

void LongList::RemoveRow(size_t row) {
  row_count_--;
  if (row < first_) {
    first_--;
  } else if (row < GetLast()) {
    TakeOut(row);
  }
}

void LongList::Clear() {
  ShowRows(0, 0);
  row_count_ = 0;
}

void LongList::AddItem(size_t row) {
  // If this throws, nothing has changed yet.
  GeneratedElements& item = make_item_(row);
  // For the row just above the range this lowers `first_` first, so the item gets index 0.
  first_ = std::min(first_, row);
  std::erase(free_items_, &item);
  list_.InsertItem(static_cast<int>(row - first_), item);
}

void LongList::TakeOut(size_t row) {
  const int index = static_cast<int>(row - first_);
  free_items_.push_back(list_.GetItem(index));
  list_.RemoveItemAt(index, /*destroy=*/false);
}

void LongList::ShowRows(size_t first, size_t last) {
  while (GetLast() > std::max(first_, last)) TakeOut(GetLast() - 1);
  // `TakeOut` lowers the count while the loop raises `first_`, so `GetLast()` stays the same.
  for (; first_ < std::min(first, GetLast()); first_++) TakeOut(first_);
  // If the old and new ranges don't overlap, no item is left and the range can jump, without
  // making items for the rows between.
  if (list_.GetItemCount() == 0) first_ = first;
  while (first_ > first) AddItem(first_ - 1);
  while (GetLast() < last) AddItem(GetLast());
}

Ref<ScrollView> LongList::GetView() const { return list_.GetSceneObject()->Get<ScrollView>(); }

bool LongList::IsAtEnd() const {
  if (list_.GetItemCount() == 0) return true;
  if (GetLast() < row_count_) return false;
  const Ref<ScrollView> view = GetView();
  return !view || view->ShowsAll() || view->GetNormalizedPosition().Y < ITEM_SCROLL_THRESHOLD;
}

void LongList::ScrollToEnd() {
  // The subtraction can't fall below zero: 100 rows show 40 to 99, and 45 rows show all.
  ShowRows(row_count_ - std::min(row_count_, 2 * PAGE), row_count_);
  if (row_count_ > 0) list_.ScrollTo(0, 1);
}

void LongList::StartFollowing() {
  follower_.StartRepeating(0.1F, [this] { FollowReader(); });
}

void LongList::FollowReader() {
  const Ref<ScrollView> view = GetView();
  if (list_.GetItemCount() == 0 || !view || view->ShowsAll()) return;
  const float position = view->GetNormalizedPosition().Y;
  const size_t last = GetLast();
  // A call either removes items at the far end or adds some at the near one.
  const bool is_full = last - first_ > 2 * PAGE;
  // Y is 1 at the top. At rows 40 to 99, one call adds 10 to 39, and the next, now full, removes
  // 70 to 99.
  if (position > 1 - ITEM_SCROLL_THRESHOLD && first_ > 0) {
    if (is_full) return ShowRows(first_, last - PAGE);
    view->KeepFromEnd();
    ShowRows(first_ - std::min(first_, PAGE), last);
  } else if (position < ITEM_SCROLL_THRESHOLD && last < row_count_) {
    if (!is_full) return ShowRows(first_, std::min(last + PAGE, row_count_));
    view->KeepFromEnd();
    ShowRows(first_ + PAGE, last);
  }
}

}  // namespace Pellix::inline UI::inline Elements
