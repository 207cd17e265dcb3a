#pragma once

// Helpers for the nodes of this folder.

#include <array>
#include <span>
#include <string_view>

#include "game/game_service.h"
#include "presentation/map/map_loader.h"
#include "script/nodes/node_kit.h"

namespace Vantor {

/// A copy of a script's list of tags, for functions of combat: scripts may change the list
/// meanwhile. A missing list counts as empty; one that is too long throws.
class TagList {
 public:
  explicit TagList(const ListValue<TextValue>& list) : count_(list ? list->size() : 0) {
    if (count_ > MAX_COUNT) throw ArgumentException(Format("More than {0} tags", MAX_COUNT));
    for (size_t i = 0; i < count_; i++) {
      texts_[i] = (*list)[i];
      views_[i] = texts_[i].Get();
    }
  }

  std::span<const std::string_view> Get() const { return {views_.data(), count_}; }

 private:
  static constexpr size_t MAX_COUNT = 16;

  size_t count_;
  std::array<TextValue, MAX_COUNT> texts_;
  std::array<std::string_view, MAX_COUNT> views_;
};

/// Nodes register here what a battle must preload. Null before the first battle.
inline BattleNeeds* GetBattleNeeds() { return GameService::Get().MapLoader.get(); }

}  // namespace Vantor
