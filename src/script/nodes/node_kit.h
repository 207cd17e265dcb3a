#pragma once

// Common includes and helpers for nodes; see README.md.

#include "entities/entity.h"
#include "platform/text/format.h"
#include "script/event_listener.h"
#include "script/nodes/function_node.h"
#include "script/nodes/node_types.h"
#include "script/port_list.h"
#include "script/script.h"
#include "script/script_timer.h"
#include "script/weak_callback.h"

namespace Pellix {

/// Null also if `entity` is null, which is no error in a script.
template <class T>
T* ComponentOf(const Entity* entity) {
  return entity ? entity->Get<T>() : nullptr;
}

/// Throws without an entity, or if it was destroyed.
inline Entity& Require(Entity* entity) {
  if (!entity || entity->IsInPool()) throw ArgumentException("There is no entity");
  return *entity;
}

/// The member of an enumeration with exactly this name. Throws if there is none.
template <class E>
E ParseMember(const TextValue& name) {
  if (const std::optional<E> member = EnumTable<E>::Find(name.Get())) return *member;
  throw ArgumentException(Format("\"{0}\" is no {1}", name.Get(), Type::Of<E>().GetShortName()));
}

}  // namespace Pellix
