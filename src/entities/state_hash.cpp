#include "entities/state_hash.h"

namespace Pellix {

uint64_t StateHash::Finish() {
  // By index, since components may add further entities.
  for (size_t i = 0; i < entities_.size(); i++) {
    for (const ComponentBase* component : entities_[i]->GetComponents()) {
      if (component) component->AddState(*this);
    }
  }
  return value_;
}

void StateHash::AddBits(uint64_t bits) {
  // Each of these operations is reversible, so that a single difference is never lost.
  value_ = (std::rotl(value_, 27) ^ bits) * 0x9E3779B97F4A7C15U + 1;
}

void StateHash::AddValue(const EntityHandle& handle) {
  const Entity* entity = handle.Get();
  if (!entity) return AddBits(0);
  const auto id = static_cast<size_t>(entity->GetId());
  if (id >= numbers_.size()) numbers_.resize(id + 1);
  if (numbers_[id] == 0) {
    entities_.push_back(entity);
    numbers_[id] = static_cast<uint32_t>(entities_.size());
  }
  AddBits(numbers_[id]);
}

}  // namespace Pellix
