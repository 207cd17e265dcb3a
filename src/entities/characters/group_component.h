#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "core/utils/string_utils.h"
#include "entities/component_base.h"

namespace Vantor {

/// An entity's attitude to a group.
enum class GroupRelationship { RelationshipEnemy };

/// The groups to which an entity belongs, and those that it counts as enemies.
class GroupComponent final : public CustomComponent<GroupComponent> {
 public:
  /// Sets the groups from a row of the sheet `GroupComponentData`. If the row has no memberships,
  /// the entity keeps its present ones.
  void Initialize(std::string_view data_uid);
  /// Like `Initialize`, but raises the version, so that clients get the change. Does nothing if the
  /// entity already uses this row.
  void Set(std::string_view data_uid);

  // These functions raise the version even if they change nothing. Empty group names are ignored.

  using Match = std::function<bool(std::string_view group)>;
  void AddMembership(std::string_view group) { Add(memberships_, group); }
  void RemoveMembership(std::string_view group) { Remove(memberships_, group); }
  void RemoveMembershipWhere(const Match& match) { RemoveWhere(memberships_, match); }
  void AddRelationship(GroupRelationship, std::string_view group) { Add(enemies_, group); }
  void RemoveRelationship(GroupRelationship, std::string_view group) { Remove(enemies_, group); }
  void RemoveRelationshipWhere(GroupRelationship, const Match& match) {
    RemoveWhere(enemies_, match);
  }

  /// Takes over the server's groups without raising the version.
  void SetGroups(StringSet memberships, StringSet enemies);

  bool IsMember(std::string_view group) const { return memberships_.Contains(group); }
  bool IsMemberOfAny(std::span<const std::string_view> groups) const;
  /// Whether this entity counts `other` as its enemy. False if `other` has no groups.
  bool HasRelationshipTo(GroupRelationship relationship, const Entity& other) const;
  bool HasRelationshipTo(GroupRelationship relationship, const GroupComponent& other) const;
  /// Whether `other` counts `entity` as its enemy.
  static bool IsEnemy(const Entity& entity, const Entity& other);

  /// Clears the groups, and sets the version to 0.
  void Reset();
  /// Copies all groups, for instance from a shooter to his projectile.
  void CopyFrom(const GroupComponent& source);

  const std::string& GetDataUid() const { return data_uid_; }
  const StringSet& GetMemberships() const { return memberships_; }
  const StringSet& GetEnemies() const { return enemies_; }
  /// Grows with each change that clients must take over.
  int GetVersion() const { return version_; }
  void SetVersion(int version) { version_ = version; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { Reset(); }

  void Add(StringSet& groups, std::string_view group);
  void Remove(StringSet& groups, std::string_view group);
  void RemoveWhere(StringSet& groups, const Match& match);

  std::string data_uid_;
  StringSet memberships_;
  StringSet enemies_;
  int version_ = 0;
};

}  // namespace Vantor
