#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

namespace Portway {

/// Memory for the nodes of one container, in blocks that grow with it. Nodes never move. The
/// container must delete them before the pool is destroyed.
template <class Node>
class NodePool {
 public:
  NodePool() = default;
  NodePool(const NodePool&) = delete;
  NodePool& operator=(const NodePool&) = delete;

  template <class... Arguments>
  Node* New(Arguments&&... arguments) {
    if (!free_) AddBlock();
    Slot* slot = std::exchange(free_, free_->NextFree);
    return std::construct_at(&slot->Value, std::forward<Arguments>(arguments)...);
  }
  void Delete(Node* node) {
    std::destroy_at(node);
    Free(reinterpret_cast<Slot*>(node));
  }

  void Swap(NodePool& other) noexcept {
    blocks_.swap(other.blocks_);
    std::swap(free_, other.free_);
  }

 private:
  union Slot {
    Slot() : NextFree(nullptr) {}
    ~Slot() {}

    Slot* NextFree;
    Node Value;
  };

  void AddBlock() {
    const size_t size = size_t{4} << std::min(blocks_.size(), size_t{4});
    Slot* block = blocks_.emplace_back(std::make_unique<Slot[]>(size)).get();
    for (size_t i = size; i > 0; i--) Free(&block[i - 1]);
  }
  void Free(Slot* slot) { slot->NextFree = std::exchange(free_, slot); }

  std::vector<std::unique_ptr<Slot[]>> blocks_;
  Slot* free_ = nullptr;
};

}  // namespace Portway
