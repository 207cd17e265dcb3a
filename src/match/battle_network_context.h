#pragma once

#include <cstdint>
#include <unordered_map>

#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

/// Maps the net ids that peers share to the instance ids of the simulation in which this is
/// created. A pair is added when an entity's set-up finishes, and stays after its destruction.
class BattleNetworkContext {
 public:
  BattleNetworkContext();

  /// Ignores 0 and the invalid id. An id that is already linked is an error, which is logged.
  void LinkNetworkIdAndInstanceId(uint32_t net_id, InstanceId instance_id);
  /// Forgets all pairs; unknown ids are no longer logged.
  void Unload();

  /// Whether the id's entity was set up in this simulation. Also true for 0 and the invalid id, and
  /// for all ids after `Unload`.
  bool IsKnown(uint32_t net_id) const;
  // For an unknown id, these functions log a warning and return 0.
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
