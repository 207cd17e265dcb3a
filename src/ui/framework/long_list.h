#pragma once

#include <functional>
#include <vector>

#include "core/host/timers.h"
#include "ui/framework/list_box.h"

namespace Pellix::inline Platform {
class ScrollView;
}

namespace Pellix::inline UI::inline Elements {

/// A scrolling column of many rows in a list box. The layout processes each item in every frame, so
/// only the rows near the visible ones have an item. Scrolling adds more.
class LongList {
 public:
  /// Gets an item from `GetFreeItem`, fills it for the row, and returns it.
  using MakeItem = std::function<GeneratedElements&(size_t row)>;

  LongList(IListBox& list, MakeItem make_item) : list_(list), make_item_(std::move(make_item)) {}

  /// An item that shows no row at the moment, or a new one. It stays free until `MakeItem` has
  /// returned it.
  template <class T>
  T& GetFreeItem(const TemplateLoader<T>& item_template) {
    for (GeneratedElements* free : free_items_) {
      if (T* item = dynamic_cast<T*>(free)) return *item;
    }
    T& item = list_.CreateItem(item_template, /*add=*/false);
    free_items_.push_back(&item);
    return item;
  }
  /// Visits the rows that have an item at the moment.
  void VisitItems(const std::function<void(size_t row, GeneratedElements& item)>& visit) const;

  // These don't change the scroll position, so the visible rows may move.

  void InsertRow(size_t row);
  void RemoveRow(size_t row);
  void Clear();

  /// Whether the end of the list is visible or near; also true while no row has an item.
  bool IsAtEnd() const;
  void ScrollToEnd();
  /// Adds and removes items as the player scrolls, until `StopFollowing`.
  void StartFollowing();
  void StopFollowing() { follower_.Stop(); }

 private:
  /// The most items that are added or removed at once when the player gets near an end.
  static constexpr size_t PAGE = 30;
  /// How near to an end items are added or removed, as a share of the scrolling range.
  static constexpr float ITEM_SCROLL_THRESHOLD = 0.1F;

  void FollowReader();
  /// Gives items to the rows from `first` to before `last`, and to no others.
  void ShowRows(size_t first, size_t last);
  void AddItem(size_t row);
  void TakeOut(size_t row);
  /// The row after the last one that has an item.
  size_t GetLast() const { return first_ + static_cast<size_t>(list_.GetItemCount()); }
  Ref<ScrollView> GetView() const;

  IListBox& list_;
  const MakeItem make_item_;
  size_t row_count_ = 0;
  /// The first row that has an item.
  size_t first_ = 0;
  std::vector<GeneratedElements*> free_items_;
  TrueTimer follower_;
};

}  // namespace Pellix::inline UI::inline Elements
