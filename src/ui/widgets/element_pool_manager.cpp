/*
 * Clears each of the manager's pools through one generic visitor.
 */
#include "ui/widgets/element_pool_manager.h"

namespace Vantor {

void ElementPoolManager::ClearPools() {
  VisitPools([](auto& pool) { pool.Clear(); });
}

}  // namespace Vantor
