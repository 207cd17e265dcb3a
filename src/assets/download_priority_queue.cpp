/*
 * Keeps downloads in order and finds them by name. `Create` enters an item in the lookups, after
 * which it waits in `gated_` or `queued_`; `LetIn` moves it from the former to the latter. Leaving
 * the queue through `Dequeue` or `RemoveAllQueuedOccurrences` also calls `Forget`, so the same
 * name and owner can be requested anew. New priorities affect the order only once
 * `SortByPriorities` has run.
 */
#include "assets/download_priority_queue.h"

#include <algorithm>

#include "core/logging/debug.h"

namespace Pellix {

using Item = DownloadPriorityQueue::Item;

/// Null if the map has no such key.
static auto* FindIn(const auto& map, const auto& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

Item DownloadPriorityQueue::Gate(std::string_view name, ContentType type, const Item& owner) {
  Item item = Create(name, type, owner);
  if (item) gated_.insert(item);
  return item;
}

Item DownloadPriorityQueue::Enqueue(std::string_view name, ContentType type, const Item& owner) {
  // A known item is either released from the gate or refused. Past this line, only an empty name
  // makes `Create` fail.
  if (const Item known = Get(name, type, owner)) return LetIn(known) ? known : nullptr;
  Item item = Create(name, type, owner);
  if (item) queued_.push_back(item);
  return item;
}

void DownloadPriorityQueue::EnqueueFromGate(const Items& items) {
  for (const Item& item : items) LetIn(item);
}

Item DownloadPriorityQueue::Dequeue() {
  if (queued_.empty()) return nullptr;
  Item item = std::move(queued_.front());
  queued_.pop_front();
  Forget(item);
  return item;
}

void DownloadPriorityQueue::RemoveAllQueuedOccurrences(const ManifestEntry* entry) {
  std::erase_if(queued_, [&](const Item& item) {
    // A null `entry` matches the queued items that have none.
    if (item->Entry.get() != entry) return false;
    Forget(item);
    return true;
  });
}

void DownloadPriorityQueue::MoveAllActiveItemsToQueue() {
  // Inserted as a block, so the active items keep their order among themselves and precede those
  // still waiting.
  queued_.insert(queued_.begin(), ActiveItems.begin(), ActiveItems.end());
  ActiveItems.clear();
}

void DownloadPriorityQueue::UpdatePriorities(
    const std::function<int32_t(const AssetQueueInfo&)>& calculate) {
  for (const Item& item : queued_) item->Priority = calculate(*item);
  for (const Item& item : ActiveItems) item->Priority = calculate(*item);
}

void DownloadPriorityQueue::SortByPriorities() {
  std::ranges::stable_sort(queued_, std::greater(), &AssetQueueInfo::Priority);
}

bool DownloadPriorityQueue::IsQueued(std::string_view url) const {
  return std::ranges::find(queued_, url, &AssetQueueInfo::Url) != queued_.end();
}

bool DownloadPriorityQueue::ContainsActive(const ManifestEntry* entry) const {
  return std::ranges::any_of(ActiveItems,
                             [&](const Item& item) { return item->Entry.get() == entry; });
}

Item DownloadPriorityQueue::Get(std::string_view name, ContentType type, const Item& owner) const {
  const Lookup* lookup = FindIn(lookups_, type);
  if (!lookup) return nullptr;
  const Item* item = nullptr;
  if (!owner) {
    item = FindIn(lookup->ByName, name);
  } else if (const auto* owned = FindIn(lookup->ByOwnerName, owner->AssetName)) {
    item = FindIn(*owned, name);
  }
  return item ? *item : nullptr;
}

DownloadPriorityQueue::Items DownloadPriorityQueue::GetAll(std::string_view name,
                                                           ContentType type) const {
  Items all;
  if (Item item = Get(name, type)) all.push_back(std::move(item));
  const Lookup* lookup = FindIn(lookups_, type);
  // `type` is the type of the owned items; their owner is matched by name alone.
  if (const auto* owned = lookup ? FindIn(lookup->ByOwnerName, name) : nullptr) {
    for (const auto& [owned_name, item] : *owned) all.push_back(item);
  }
  return all;
}

Item DownloadPriorityQueue::Create(std::string_view name, ContentType type, const Item& owner) {
  if (name.empty()) {
    Debug::LogError("Cannot create info for unspecified asset");
    return nullptr;
  }
  if (Get(name, type, owner)) return nullptr;
  auto item = std::make_shared<AssetQueueInfo>();
  item->AssetName = name;
  item->Type = type;
  item->Owner = owner;
  Lookup& lookup = lookups_[type];
  if (owner) lookup.ByOwnerName[owner->AssetName].emplace(name, item);
  // Owned items are entered here too, and the newest one of a name replaces the others. With
  // "rocks" owned by x and then by y, a search without an owner finds that of y.
  lookup.ByName[item->AssetName] = item;
  return item;
}

bool DownloadPriorityQueue::LetIn(const Item& item) {
  // Erasing doubles as the check: an item that is released already is not queued twice.
  if (gated_.erase(item) == 0) return false;
  gated_urls_.erase(item->Url);
  queued_.push_back(item);
  return true;
}

void DownloadPriorityQueue::Forget(const Item& item) {
  Lookup& lookup = lookups_[item->Type];
  // An owned item stays in `ByName`, where a search without an owner still finds it, so that it is
  // not requested again on its own.
  if (item->Owner) {
    lookup.ByOwnerName[item->Owner->AssetName].erase(item->AssetName);
  } else {
    lookup.ByName.erase(item->AssetName);
  }
}

}  // namespace Pellix
