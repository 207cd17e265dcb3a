#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manifest.h"
#include "platform/enum_table.h"

namespace Pellix {

/// What a download is for; the rules of priority differ.
PELLIX_ENUM(ContentType, Unspecified, MainCharacter, UiCharacter, UiFeaturedCharacter, UiLightpack,
            UiVfx, LevelCharacter, LevelLightpack, CinematicLightpack, Cinematic, LevelVfx,
            LevelAsset, LevelMap, Script, Behavior, Audio);

/// A bundle that may be downloaded ahead of need.
struct AssetQueueInfo {
  static constexpr int32_t MIN_VALUE = 0;
  static constexpr int32_t MAX_VALUE = 9;

  std::string AssetName;
  ContentType Type = ContentType::Unspecified;
  /// For a bundle that another one needs: the item that brought it in.
  std::shared_ptr<AssetQueueInfo> Owner;

  std::shared_ptr<ManifestEntry> Entry;  // Two items with the same one are one download.
  std::string Url;
  int32_t Version = 0;
  int32_t Bytes = 0;

  int32_t Priority = 0;  // The highest goes first.
  bool UrgentNeed = false;

  // How likely the player is to come across it, and how much points to it; 0 to 9.
  int32_t GetInteractionLikelihood() const { return interaction_likelihood_; }
  void SetInteractionLikelihood(int32_t value);
  int32_t GetPlayerInterest() const { return player_interest_; }
  void SetPlayerInterest(int32_t value);
  int32_t PriorityBias = 0;  // Decides between equals.

 private:
  int32_t interaction_likelihood_ = 0;
  int32_t player_interest_ = 0;
};

/// Downloads that wait: some for their turn, others until a rule lets them in. Each content type
/// has its own names.
class DownloadPriorityQueue {
 public:
  using Item = std::shared_ptr<AssetQueueInfo>;
  using Items = std::vector<Item>;

  /// Holds an item back. Null if there is one already.
  Item Gate(std::string_view name, ContentType type, const Item& owner = nullptr);
  /// Adds a new item or lets in one that was held back. Null if it is queued already.
  Item Enqueue(std::string_view name, ContentType type, const Item& owner = nullptr);
  void EnqueueFromGate(const Items& items);
  /// The next one; null when none is queued.
  Item Dequeue();
  /// Every item for this download.
  void RemoveAllQueuedOccurrences(const ManifestEntry* entry);
  void SortByPriorities();
  void ClearAll();

  // The caller moves items here while it downloads them.
  Items ActiveItems;
  /// Back to the head of the queue.
  void MoveAllActiveItemsToQueue();

  const Items& GetQueuedItems() const { return queued_; }
  bool IsGated(std::string_view url) const;
  bool IsQueued(std::string_view url) const;
  bool ContainsActive(const ManifestEntry* entry) const;

  Item Get(std::string_view name, ContentType type, const Item& owner = nullptr) const;
  /// The item of this name and those that it brought in.
  Items GetAll(std::string_view name, ContentType type) const;

 private:
  using Key = std::pair<ContentType, std::string>;

  Item Create(std::string_view name, ContentType type, const Item& owner);
  void Forget(const Item& item);

  std::map<Key, Item> items_;                                  // The last of each name.
  std::map<Key, std::map<std::string, Item>> items_by_owner_;  // By the owner's name.
  std::set<Item> gated_;
  Items queued_;  // The next one stands first.
};

}  // namespace Pellix
