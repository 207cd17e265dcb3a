#include "network/behaviors/group_network_behavior.h"

#include "entities/characters/group_component.h"
#include "shared_support/texts.h"

namespace Vantor {

void GroupNetworkBehavior::Names::WriteTo(NetworkWriter& writer) const {
  std::string text;
  for (const std::string& name : Items) (text += text.empty() ? "" : ",") += name;
  writer.Write(text);
}

void GroupNetworkBehavior::Names::ReadFrom(NetworkReader& reader) {
  const auto text = reader.Read<std::string>();
  Items.clear();
  if (!text.empty()) Items = Portway::SharedUtils::Split(text, ',');
}

void GroupNetworkBehavior::FixedUpdate(float) {
  const auto* group = GetEntity().Get<GroupComponent>();
  if (!group) return;
  const bool is_changed = HasNewVersion(*group);
  if (IsServer()) {
    if (is_changed) Copy();
  } else if (TakeReceived(GROUP_MEMBERSHIP_DIRTY_BIT | GROUP_RELATIONSHIP_DIRTY_BIT) ||
             is_changed) {
    Apply();
  }
}

void GroupNetworkBehavior::Copy() {
  const auto* group = GetEntity().Get<GroupComponent>();
  if (!group) return;
  SetSyncVar(memberships_, {group->GetMemberships().GetItems()}, GROUP_MEMBERSHIP_DIRTY_BIT);
  SetSyncVar(relationships_, {group->GetEnemies().GetItems()}, GROUP_RELATIONSHIP_DIRTY_BIT);
}

void GroupNetworkBehavior::Apply() {
  auto* group = GetEntity().Get<GroupComponent>();
  if (!group) return;
  group->SetGroups(StringSet(memberships_.Items), StringSet(relationships_.Items));
}

}  // namespace Vantor
