#pragma once

#include <functional>
#include <vector>

#include "core/host/timers.h"
#include "ui/framework/list_box.h"

namespace Pellix::inline Platform {
class ScrollView;
}

namespace Pellix::inline UI::inline Elements {

/// A column of many rows in a list box that scrolls. The layout looks at each item in every frame,
/// so only the rows around the reader have one. The list asks for them as he comes near.
class LongList {
 public:
  /// Gives the item of a row: one that it has got from `TakeItem`, and filled.
  using MakeItem = std::function<GeneratedElements&(size_t row)>;

  LongList(IListBox& list, MakeItem make_item) : list_(list), make_item_(std::move(make_item)) {}

  /// One that shows nothing now.
  template <class T>
  T& TakeItem(const TemplateLoader<T>& item_template) {
    for (GeneratedElements*& free : free_items_) {
      if (T* item = dynamic_cast<T*>(free)) {
        std::swap(free, free_items_.back());
        free_items_.pop_back();
        return *item;
      }
    }
    return list_.CreateItem(item_template, /*add=*/false);
  }
  /// The items that are there now, each with its row.
  void VisitItems(const std::function<void(size_t row, GeneratedElements& item)>& visit) const;

  // These keep the visible rows in place.

  void InsertRow(size_t row);
  void RemoveRow(size_t row);
  void Clear();

  /// Whether the last row is in sight.
  bool IsAtEnd() const;
  void ScrollToEnd();
  /// While the player can scroll.
  void StartFollowing();
  void StopFollowing() { follower_.Stop(); }

 private:
  /// The number of items that are added when the player gets near an end.
  static constexpr size_t PAGE = 30;
  /// The distance that counts as near, as a share of the list.
  static constexpr float ITEM_SCROLL_THRESHOLD = 0.1F;

  void FollowReader();
  /// Gives items to the rows from `first` to before `last`, and to no others.
  void ShowRows(size_t first, size_t last);
  void AddItem(size_t row);
  void TakeOut(size_t row);
  /// Behind the last row that has an item.
  size_t GetLast() const { return first_ + static_cast<size_t>(list_.GetItemCount()); }
  Ref<ScrollView> GetView() const;

  IListBox& list_;
  const MakeItem make_item_;
  size_t row_count_ = 0;
  /// The row of the first item.
  size_t first_ = 0;
  std::vector<GeneratedElements*> free_items_;
  TrueTimer follower_;
};

}  // namespace Pellix::inline UI::inline Elements
