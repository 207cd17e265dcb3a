#pragma once

// What a file of nodes needs; see README.md.

#include "entities/entity.h"
#include "script/event_listener.h"
#include "script/function_node.h"
#include "script/node_types.h"
#include "script/nodes/node_lists.h"
#include "script/port_list.h"
#include "script/script.h"
#include "script/script_timer.h"

namespace Pellix {

/// Null also without an entity: for a script that is no error.
template <class T>
T* ComponentOf(const Entity* entity) {
  return entity ? entity->Get<T>() : nullptr;
}

}  // namespace Pellix
