/*
 * Turns points and links into indices and back through the lists of the current network manager,
 * which is looked up anew on each call, so an index holds only for the map it was made with.
 */
#include "entities/nodes/node_utils.h"

#include <span>

#include "entities/nodes/node_network_manager.h"

namespace Vantor {
namespace {

// With one point in the list, null becomes 1, which `ElementAt` turns back into null.
template <class T>
uint32_t IndexIn(std::span<T* const> list, const T* element) {
  return element ? element->Index : static_cast<uint32_t>(list.size());
}

// The bounds check is what makes `NO_MAP` and the index of null become null.
template <class T>
T* ElementAt(std::span<T* const> list, uint32_t index) {
  return index < list.size() ? list[index] : nullptr;
}

}  // namespace

uint32_t NodeUtils::GetIndexFor(const NodePoint* point) {
  const auto* manager = NodeNetworkManager::GetCurrent();
  return manager ? IndexIn(manager->GetNodePoints(), point) : NO_MAP;
}

uint32_t NodeUtils::GetIndexFor(const NodeLink* link) {
  const auto* manager = NodeNetworkManager::GetCurrent();
  return manager ? IndexIn(manager->GetNodeLinks(), link) : NO_MAP;
}

NodePoint* NodeUtils::GetCorrespondingNodeInfo(uint32_t index) {
  const auto* manager = NodeNetworkManager::GetCurrent();
  return manager ? ElementAt(manager->GetNodePoints(), index) : nullptr;
}

NodeLink* NodeUtils::GetCorrespondingLinkInfo(uint32_t index) {
  const auto* manager = NodeNetworkManager::GetCurrent();
  return manager ? ElementAt(manager->GetNodeLinks(), index) : nullptr;
}

}  // namespace Vantor
