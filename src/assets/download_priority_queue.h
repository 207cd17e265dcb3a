#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "assets/asset_queue_info.h"
#include "core/collections/text_map.h"

namespace Pellix {

/// Downloads that are gated (held back until a rule releases them), queued or active. An item is
/// identified by its name, content type and owner.
class DownloadPriorityQueue {
 public:
  using Item = std::shared_ptr<AssetQueueInfo>;
  using Items = std::vector<Item>;

  /// Adds a gated item. Null if `Get` finds the item already, or the name is empty.
  Item Gate(std::string_view name, ContentType type, const Item& owner = nullptr);
  /// Makes `IsGated` true for a gated item's address, until an item with this address is released.
  void AddGatedUrl(std::string_view url) { gated_urls_.emplace(url); }
  /// Adds a new item or releases a gated one. Null if it is known and not gated, or has no name.
  Item Enqueue(std::string_view name, ContentType type, const Item& owner = nullptr);
  /// Releases those `items` that are gated.
  void EnqueueFromGate(const Items& items);
  /// Removes and returns the next item; null if none is queued.
  Item Dequeue();
  /// Removes every queued item with this `entry`, as they share a download.
  void RemoveAllQueuedOccurrences(const ManifestEntry* entry);
  /// Moves the active items to the front of the queue.
  void MoveAllActiveItemsToQueue();
  /// Calculates the priorities of the queued items, then of the active ones.
  void UpdatePriorities(const std::function<int32_t(const AssetQueueInfo&)>& calculate);
  /// The highest comes first. Items of equal priority keep their order.
  void SortByPriorities();
  void ClearAll() { *this = {}; }

  /// The next item comes first.
  const std::deque<Item>& GetQueuedItems() const { return queued_; }
  size_t GetGatedCount() const { return gated_.size(); }
  bool IsGated(std::string_view url) const { return gated_urls_.contains(url); }
  bool IsQueued(std::string_view url) const;
  bool ContainsActive(const ManifestEntry* entry) const;

  /// Without an `owner`, may also find a dependency of this name, even one that has been dequeued.
  /// Null if there is none.
  Item Get(std::string_view name, ContentType type, const Item& owner = nullptr) const;
  /// The item of this name, then the items that it owns.
  Items GetAll(std::string_view name, ContentType type) const;
  /// Those of `items` that have this name, or an owner with it. `Unspecified` stands for any type.
  static Items GetAll(const auto& items, std::string_view name, ContentType type);

  /// The caller keeps items here while it downloads them.
  Items ActiveItems;

 private:
  /// The items of one content type.
  struct Lookup {
    TextMap<Item> ByName;
    TextMap<std::map<std::string, Item, std::less<>>> ByOwnerName;
  };

  Item Create(std::string_view name, ContentType type, const Item& owner);
  /// Moves a gated item to the queue. False if it was not gated.
  bool LetIn(const Item& item);
  void Forget(const Item& item);

  std::map<ContentType, Lookup> lookups_;
  std::unordered_set<Item> gated_;
  std::unordered_set<std::string, TextHash, std::equal_to<>> gated_urls_;
  std::deque<Item> queued_;
};

DownloadPriorityQueue::Items DownloadPriorityQueue::GetAll(const auto& items, std::string_view name,
                                                           ContentType type) {
  Items all;
  for (const Item& item : items) {
    const bool has_name =
        item->AssetName == name || (item->Owner && item->Owner->AssetName == name);
    if (has_name && (type == ContentType::Unspecified || item->Type == type)) all.push_back(item);
  }
  return all;
}

}  // namespace Pellix
