#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// The groups to which an entity belongs, and those that it counts as enemies.
class GroupComponent final : public CustomComponent<GroupComponent> {
 public:
  void AddMembership(std::string_view group) { memberships_.emplace(group); }
  void AddEnemy(std::string_view group) { enemies_.emplace(group); }

  /// The other may see that differently. Who has no groups is nobody's enemy.
  bool HasEnemy(const Entity& other) const {
    const auto* groups = other.Get<GroupComponent>();
    return groups && std::any_of(enemies_.begin(), enemies_.end(), [&](const std::string& enemy) {
             return groups->memberships_.contains(enemy);
           });
  }

 private:
  void OnDetached(Entity&) override { memberships_.clear(), enemies_.clear(); }

  std::set<std::string> memberships_;
  std::set<std::string> enemies_;
};

}  // namespace Vantor
