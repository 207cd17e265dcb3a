/*
 * Fills, changes and compares an entity's two sets of group names. `Initialize` reads both from a
 * content row; `Set`, `Add`, `Remove` and `RemoveWhere` also raise `version_`, which tells when
 * clients must take over the groups. A relationship is found by looking for the other side's
 * memberships among this side's enemies, so it can hold in one direction alone.
 */
#include "entities/characters/group_component.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/host/service.h"
#include "entities/entity.h"
#include "entities/state_hash.h"

namespace Vantor {
namespace {

// `source` must not point into `groups`, which is cleared before the names are read.
void Assign(StringSet& groups, std::span<const std::string_view> source) {
  groups.Clear();
  for (const std::string_view group : source) groups.Add(group);
}

}  // namespace

void GroupComponent::Initialize(std::string_view data_uid) {
  data_uid_ = data_uid;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::GroupComponentData, data_uid);
  const auto memberships = row.GetStringArray(GroupComponentDataColumnId::Memberships);
  if (!memberships.empty()) Assign(memberships_, memberships);
  // Unlike the memberships, the enemies are replaced even by an empty list.
  Assign(enemies_, row.GetStringArray(GroupComponentDataColumnId::RelationshipEnemy));
}

void GroupComponent::Set(std::string_view data_uid) {
  // Only the row's name is compared: groups added or removed since it was loaded stay as they are.
  if (data_uid == data_uid_) return;
  Initialize(data_uid);
  version_++;
}

void GroupComponent::Add(StringSet& groups, std::string_view group) {
  if (group.empty()) return;
  groups.Add(group);
  version_++;
}

void GroupComponent::Remove(StringSet& groups, std::string_view group) {
  if (group.empty()) return;
  groups.Remove(group);
  version_++;
}

void GroupComponent::RemoveWhere(StringSet& groups, const Match& match) {
  std::vector<std::string> kept = groups.GetItems();
  std::erase_if(kept, match);
  groups = StringSet(kept);
  version_++;
}

void GroupComponent::SetGroups(StringSet memberships, StringSet enemies) {
  memberships_ = std::move(memberships);
  enemies_ = std::move(enemies);
}

bool GroupComponent::IsMemberOfAny(std::span<const std::string_view> groups) const {
  return std::ranges::any_of(groups, [this](std::string_view group) { return IsMember(group); });
}

bool GroupComponent::HasRelationshipTo(GroupRelationship relationship, const Entity& other) const {
  const auto* groups = other.Get<GroupComponent>();
  return groups && HasRelationshipTo(relationship, *groups);
}

// One shared group is enough: with enemies {a, b} and `other` in {b, c}, the result is true
// because of b.
bool GroupComponent::HasRelationshipTo(GroupRelationship, const GroupComponent& other) const {
  return std::ranges::any_of(other.memberships_.GetItems(),
                             [this](const std::string& group) { return enemies_.Contains(group); });
}

bool GroupComponent::IsEnemy(const Entity& entity, const Entity& other) {
  const auto* groups = other.Get<GroupComponent>();
  // Asks `other`, so its enemies are compared with the memberships of `entity`, not the reverse.
  return groups && groups->HasRelationshipTo(GroupRelationship::RelationshipEnemy, entity);
}

void GroupComponent::CopyFrom(const GroupComponent& source) {
  data_uid_ = source.data_uid_;
  memberships_ = source.memberships_;
  enemies_ = source.enemies_;
  // Takes the source's version instead of raising its own.
  version_ = source.version_;
}

void GroupComponent::Reset() {
  data_uid_.clear();
  memberships_.Clear();
  enemies_.Clear();
  version_ = 0;
}

void GroupComponent::AddState(StateHash& hash) const {
  hash.Add(data_uid_, memberships_.GetItems(), enemies_.GetItems(), version_);
}

}  // namespace Vantor
