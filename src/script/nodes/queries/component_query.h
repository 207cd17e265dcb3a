#pragma once

#include <functional>
#include <type_traits>
#include <vector>

#include "script/nodes/node_kit.h"

namespace Vantor {

/// A node's function that reads `getter` of the entity's component `T`; zero if it has none:
///
///     {"IsIdleNode", {"Entity"}, ReadComponent<Stance, &Stance::IsIdle>, "Is Idle"}
template <class T, auto getter>
auto ReadComponent(Self self) {
  using Result = std::decay_t<std::invoke_result_t<decltype(getter), const T&>>;
  const T* component = ComponentOf<T>(self.Entity);
  return component ? Result(std::invoke(getter, *component)) : Result();
}

template <class T>
bool HasComponent(Self self) {
  return ComponentOf<T>(self.Entity);
}

/// Appends the entities that still exist.
inline void AppendEntities(const ListValue<Entity*>& list,
                           const std::vector<EntityHandle>& entities) {
  for (const EntityHandle& entity : entities) {
    if (entity) list->push_back(entity.Get());
  }
}

}  // namespace Vantor
