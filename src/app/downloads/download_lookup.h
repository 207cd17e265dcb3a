#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "assets/download_priority_queue.h"
#include "core/vantor.h"

namespace Vantor {

/// The bundles that a character needs, by its row in the sheet `Characters`.
struct CharacterLookupUtils {
  /// The model for menus, or that for battles if there is none.
  static std::string_view GetMainAsset(std::string_view character_uid);
  /// Some names may be empty.
  static std::vector<std::pair<std::string_view, ContentType>> GetAssets(
      std::string_view character_uid);
};

/// Finds the downloads that something in the content needs, directly or not: a mission needs its
/// map, which needs scripts, enemies, their weapons and effects. References may form cycles. What
/// was found is kept, so the queue must be complete before the first call. No result contains an
/// item twice.
class DownloadLookup {
 public:
  using Items = DownloadPriorityQueue::Items;

  /// `queue` must outlive this.
  explicit DownloadLookup(const DownloadPriorityQueue* queue);
  DownloadLookup(const DownloadLookup&) = delete;
  DownloadLookup& operator=(const DownloadLookup&) = delete;

  Items GetAllAssetsIncludingDependencies(std::string_view asset_name, ContentType type) {
    return Collect(Find({Kind::Asset, type, std::string(asset_name)}));
  }
  Items GetLevelItemsForCharacter(std::string_view uid) { return Collect(Kind::Character, uid); }
  Items GetLevelItemsForStory(std::string_view mission_uid) {
    return Collect(Kind::Story, mission_uid);
  }
  Items GetLevelItemsForMap(std::string_view uid) { return Collect(Kind::Map, uid); }

 private:
  enum class Kind : uint8_t {
    Asset,
    Character,
    Story,
    Map,
    DynamicObject,
    Script,
    Behavior,
    Projectile,
    Weapon,
    Timeline,
    Action,
    Vfx,
    Buff,
  };
  struct Key {
    Kind What;
    ContentType Type;  // Only for assets.
    std::string Name;
    auto operator<=>(const Key&) const = default;
  };
  struct Node {
    Items Own;
    std::vector<Node*> Parts;
    int Walk = 0;  // The last walk that visited this node.
  };

  Items Collect(Kind kind, std::string_view name) {
    return Collect(Find({kind, ContentType::Unspecified, std::string(name)}));
  }
  Items Collect(Node& start);
  /// A new node is empty until `Collect` looks it up.
  Node& Find(Key key);

  void Add(Node& node, Kind kind, std::string_view name);
  void Add(Node& node, Kind kind, std::span<const std::string_view> names);
  void AddAsset(Node& node, std::string_view name, ContentType type);

  void LookUp(Node& node, const Key& key);
  void LookUpAsset(Node& node, const std::string& name, ContentType type);
  void LookUpCharacter(Node& node, std::string_view uid);
  void LookUpStory(Node& node, std::string_view uid);
  void LookUpMap(Node& node, std::string_view uid);
  void LookUpDynamicObject(Node& node, std::string_view uid);
  void LookUpScript(Node& node, std::string_view id);
  void LookUpBehavior(Node& node, std::string_view id);
  void LookUpProjectile(Node& node, std::string_view uid);
  void LookUpWeapon(Node& node, std::string_view uid);
  void LookUpAction(Node& node, std::string_view uid);
  void LookUpVfx(Node& node, std::string_view uid);
  void LookUpBuff(Node& node, std::string_view uid);

  const DownloadPriorityQueue* queue_;
  std::map<Key, Node> info_cache_;
  std::vector<std::pair<const Key, Node>*> unread_;  // Nodes of `info_cache_` to look up.
  int walk_ = 0;
  std::map<std::string_view, std::string_view> mission_cinematics_;
  std::map<std::string_view, std::string_view> dynamic_objects_;  // By asset name.
};

}  // namespace Vantor
