#include "assets/download_priority_queue.h"

#include <algorithm>

#include "core/logging/debug.h"

namespace Pellix {

void AssetQueueInfo::SetInteractionLikelihood(int32_t value) {
  interaction_likelihood_ = std::clamp(value, MIN_VALUE, MAX_VALUE);
}
void AssetQueueInfo::SetPlayerInterest(int32_t value) {
  player_interest_ = std::clamp(value, MIN_VALUE, MAX_VALUE);
}

DownloadPriorityQueue::Item DownloadPriorityQueue::Create(std::string_view name, ContentType type,
                                                          const Item& owner) {
  if (name.empty()) {
    Debug::LogError("Cannot create info for unspecified asset");
    return nullptr;
  }
  if (Get(name, type, owner)) return nullptr;
  auto item = std::make_shared<AssetQueueInfo>();
  item->AssetName = name;
  item->Type = type;
  item->Owner = owner;
  if (owner) items_by_owner_[{type, owner->AssetName}].emplace(name, item);
  items_.insert_or_assign({type, std::string(name)}, item);
  return item;
}

void DownloadPriorityQueue::Forget(const Item& item) {
  if (item->Owner) {
    items_by_owner_[{item->Type, item->Owner->AssetName}].erase(item->AssetName);
  } else {
    items_.erase({item->Type, item->AssetName});
  }
}

DownloadPriorityQueue::Item DownloadPriorityQueue::Gate(std::string_view name, ContentType type,
                                                        const Item& owner) {
  Item item = Create(name, type, owner);
  if (item) gated_.insert(item);
  return item;
}

DownloadPriorityQueue::Item DownloadPriorityQueue::Enqueue(std::string_view name, ContentType type,
                                                           const Item& owner) {
  Item item = Create(name, type, owner);
  if (!item) {
    item = Get(name, type, owner);
    if (!item || gated_.erase(item) == 0) return nullptr;
  }
  queued_.push_back(item);
  return item;
}

void DownloadPriorityQueue::EnqueueFromGate(const Items& items) {
  for (const Item& item : items) {
    if (gated_.erase(item) > 0) queued_.push_back(item);
  }
}

DownloadPriorityQueue::Item DownloadPriorityQueue::Dequeue() {
  if (queued_.empty()) return nullptr;
  Item item = queued_.front();
  queued_.erase(queued_.begin());
  Forget(item);
  return item;
}

void DownloadPriorityQueue::RemoveAllQueuedOccurrences(const ManifestEntry* entry) {
  std::erase_if(queued_, [&](const Item& item) {
    if (item->Entry.get() != entry) return false;
    Forget(item);
    return true;
  });
}

void DownloadPriorityQueue::MoveAllActiveItemsToQueue() {
  queued_.insert(queued_.begin(), ActiveItems.begin(), ActiveItems.end());
  ActiveItems.clear();
}

void DownloadPriorityQueue::SortByPriorities() {
  std::ranges::stable_sort(queued_, std::greater(), &AssetQueueInfo::Priority);
}

void DownloadPriorityQueue::ClearAll() { *this = {}; }

static bool HasUrl(const auto& items, std::string_view url) {
  return std::ranges::find(items, url, &AssetQueueInfo::Url) != items.end();
}
bool DownloadPriorityQueue::IsGated(std::string_view url) const { return HasUrl(gated_, url); }
bool DownloadPriorityQueue::IsQueued(std::string_view url) const { return HasUrl(queued_, url); }

bool DownloadPriorityQueue::ContainsActive(const ManifestEntry* entry) const {
  return std::ranges::any_of(ActiveItems,
                             [&](const Item& item) { return item->Entry.get() == entry; });
}

DownloadPriorityQueue::Item DownloadPriorityQueue::Get(std::string_view name, ContentType type,
                                                       const Item& owner) const {
  if (!owner) {
    const auto found = items_.find({type, std::string(name)});
    return found == items_.end() ? nullptr : found->second;
  }
  const auto items = items_by_owner_.find({type, owner->AssetName});
  if (items == items_by_owner_.end()) return nullptr;
  const auto found = items->second.find(std::string(name));
  return found == items->second.end() ? nullptr : found->second;
}

DownloadPriorityQueue::Items DownloadPriorityQueue::GetAll(std::string_view name,
                                                           ContentType type) const {
  Items all;
  if (Item item = Get(name, type)) all.push_back(std::move(item));
  const auto owned = items_by_owner_.find({type, std::string(name)});
  if (owned != items_by_owner_.end()) {
    for (const auto& [owned_name, item] : owned->second) all.push_back(item);
  }
  return all;
}

}  // namespace Pellix
