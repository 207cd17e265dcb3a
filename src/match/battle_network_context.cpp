/*
 * Translates between network ids and instance ids through two maps that mirror each other. Links
 * are added when the set-up of a character or dynamic object finishes, and are not removed one by
 * one. After Unload, lookups give 0 and these events are no longer handled.
 */
#include "match/battle_network_context.h"

#include "core/logging/debug.h"
#include "network/replication/network_utils.h"

namespace Vantor {

static bool NamesNothing(uint32_t id) { return id == 0 || id == InstanceId::Invalid().Value; }

BattleNetworkContext::BattleNetworkContext() {
  for (const EventId id : {EventId::CharacterSetupFinished, EventId::DynamicObjectSetupFinished}) {
    events_.OnSim(id, [this](Entity& entity) {
      LinkNetworkIdAndInstanceId(NetworkUtils::GetNetId(&entity).Value, entity.GetInstanceId());
    });
  }
}

void BattleNetworkContext::LinkNetworkIdAndInstanceId(uint32_t net_id, InstanceId instance_id) {
  // Keeps 0 and the invalid id out of both maps, where entities without an id would collide.
  if (NamesNothing(net_id) || NamesNothing(instance_id.Value)) return;
  // Both directions are checked before either map changes. With 7 linked to 70, neither 7 to 71
  // nor 8 to 70 is accepted.
  if (network_id_to_instance_id_.contains(net_id)) {
    Debug::LogErrorFormat("[LinkNetworkIdAndInstanceId] NetId exists! NetId:{0}", net_id);
  } else if (instance_id_to_network_id_.contains(instance_id.Value)) {
    Debug::LogErrorFormat("[LinkNetworkIdAndInstanceId] InstanceId exists! InstanceId:{0}",
                          instance_id.Value);
  } else {
    network_id_to_instance_id_[net_id] = instance_id.Value;
    instance_id_to_network_id_[instance_id.Value] = net_id;
  }
}

void BattleNetworkContext::Unload() {
  is_unloaded_ = true;
  events_.Clear();
}

// True also for ids that name nothing and after Unload, so it doesn't promise that
// GetCorrespondingInstanceId finds more than 0.
bool BattleNetworkContext::IsKnown(uint32_t net_id) const {
  return is_unloaded_ || NamesNothing(net_id) || network_id_to_instance_id_.contains(net_id);
}

InstanceId BattleNetworkContext::GetCorrespondingInstanceId(uint32_t net_id) const {
  return {Translate(network_id_to_instance_id_, net_id,
                    "Unable to find corresponding instance id! Defaulting to 0. NetId:{0}")};
}

uint32_t BattleNetworkContext::GetCorrespondingNetId(InstanceId instance_id) const {
  return Translate(instance_id_to_network_id_, instance_id.Value,
                   "Unable to find corresponding net id! Defaulting to 0. InstanceId:{0}");
}

uint32_t BattleNetworkContext::Translate(const Links& links, uint32_t id,
                                         const char* warning) const {
  // These cases give 0 without the warning that an unlinked id causes.
  if (is_unloaded_ || NamesNothing(id)) return 0;
  const auto found = links.find(id);
  if (found != links.end()) return found->second;
  Debug::LogWarningFormat(warning, id);
  return 0;
}

}  // namespace Vantor
