#pragma once

#include <cstdint>
#include <unordered_map>

#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

/// Translates between the ids by which peers name entities and those of the simulation in which
/// this is made. A pair is noted when an entity's set-up finishes, and stays when the entity goes.
class BattleNetworkContext {
 public:
  BattleNetworkContext();

  /// Ids that name nothing are ignored; one that is linked already is an error.
  void LinkNetworkIdAndInstanceId(uint32_t net_id, InstanceId instance_id);
  /// From then on it knows nothing, and says nothing about that.
  void Unload();

  /// Whether the id names somebody who has come here, or nothing.
  bool IsKnown(uint32_t net_id) const;
  // An id that is unknown gives one that names nothing, and a warning.
  InstanceId GetCorrespondingInstanceId(uint32_t net_id) const;
  uint32_t GetCorrespondingNetId(InstanceId instance_id) const;

 private:
  using Links = std::unordered_map<uint32_t, uint32_t>;

  uint32_t Translate(const Links& links, uint32_t id, const char* warning) const;

  Links network_id_to_instance_id_;
  Links instance_id_to_network_id_;
  bool is_unloaded_ = false;
  EventObservers events_;
};

}  // namespace Vantor
