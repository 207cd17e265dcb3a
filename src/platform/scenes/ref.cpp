#include "platform/scenes/ref.h"

namespace Pellix::inline Platform {

namespace {

std::vector<uint32_t>& FreeSlots() {
  // Never destroyed, since the destructors of static objects may still use the list.
  static auto& slots = *new std::vector<uint32_t>;
  return slots;
}

}  // namespace

EngineObject::EngineObject() {
  std::vector<uint32_t>& free_slots = FreeSlots();
  if (free_slots.empty()) {
    slot_ = static_cast<uint32_t>(generations_.size());
    generations_.push_back(1);
  } else {
    slot_ = free_slots.back();
    free_slots.pop_back();
  }
  generation_ = generations_[slot_];
}

EngineObject::~EngineObject() { EndLife(); }

void EngineObject::EndLife() {
  if (generations_[slot_] != generation_) return;
  generations_[slot_]++;
  FreeSlots().push_back(slot_);
}

}  // namespace Pellix::inline Platform
