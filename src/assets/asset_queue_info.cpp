/*
 * Changes the priority fields of several queue items at once; the items are dereferenced, so none
 * may be null. Likelihood and interest are clamped to 0 to 9, while the bias may take any 32-bit
 * value.
 */
#include "assets/asset_queue_info.h"

#include <algorithm>

namespace Pellix {

static int32_t ClampValue(int64_t value) {
  return static_cast<int32_t>(
      std::clamp<int64_t>(value, AssetQueueInfo::MIN_VALUE, AssetQueueInfo::MAX_VALUE));
}

void QueueInfoUtils::SetUrgent(Items items, bool value) {
  for (const auto& item : items) item->UrgentNeed = value;
}

void QueueInfoUtils::SetInterest(Items items, int32_t value) {
  for (const auto& item : items) item->PlayerInterest = ClampValue(value);
}
void QueueInfoUtils::AdjustInterest(Items items, int32_t delta) {
  for (const auto& item : items) {
    // Adding in 64 bits prevents overflow before the clamp: 7 plus the largest `int32_t` gives 9,
    // and 3 minus 5 gives 0.
    item->PlayerInterest = ClampValue(int64_t{item->PlayerInterest} + delta);
  }
}

void QueueInfoUtils::SetInteractionLikelihood(Items items, int32_t value) {
  for (const auto& item : items) item->InteractionLikelihood = ClampValue(value);
}
void QueueInfoUtils::AdjustInteractionLikelihood(Items items, int32_t delta) {
  for (const auto& item : items) {
    item->InteractionLikelihood = ClampValue(int64_t{item->InteractionLikelihood} + delta);
  }
}

void QueueInfoUtils::SetBias(Items items, int32_t value) {
  for (const auto& item : items) item->PriorityBias = value;
}
void QueueInfoUtils::AdjustBias(Items items, int32_t delta) {
  for (const auto& item : items) {
    // The bias has no limits, and a sum beyond 32 bits wraps around.
    item->PriorityBias = static_cast<int32_t>(int64_t{item->PriorityBias} + delta);
  }
}

}  // namespace Pellix
