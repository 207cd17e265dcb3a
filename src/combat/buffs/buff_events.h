#pragma once

#include <cstdint>

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/text/enum_table.h"

namespace Vantor {

struct BuffInfo;

/// `Applied`: at the limit of its stacks.
PELLIX_ENUM(BuffUpdateType, None, Applied, AppliedAndAddedStack, Removed);

/// Goes with `BuffUpdated`: for each stack that is added, and each buff that leaves its owner.
struct BuffUpdateInfo final : Object {
  bool IsApplied() const { return UpdateType == BuffUpdateType::Applied || HasAddedStack(); }
  bool HasAddedStack() const { return UpdateType == BuffUpdateType::AppliedAndAddedStack; }

  BuffUpdateType UpdateType = BuffUpdateType::None;
  InstanceId SourceInstanceId;
  /// The owner, which may be in the middle of its destruction.
  Entity* Target = nullptr;
  uint32_t NumStacks = 0;
  bool IsActive = false;
  // Milliseconds; below 0 for ever.
  int Duration = 0;
  int RemainingTime = 0;
  const BuffInfo* Info = nullptr;
};

/// Goes with `InternalScriptEventId::BuffProcced`: the blow on which the buff has worked.
struct BuffProcEventInfo final : Object {
  BuffProcEventInfo(InstanceId attacker, InstanceId defender)
      : AttackerInstanceId(attacker), DefenderInstanceId(defender) {}

  InstanceId AttackerInstanceId;
  InstanceId DefenderInstanceId;
};

PELLIX_ENUM(BuffNetworkType, None, AddStack, RemoveStack, RemoveBuff);

/// A change of an entity's buffs, in the form that is sent to peers.
struct BuffNetworkInfo {
  BuffNetworkType UpdateType = BuffNetworkType::None;
  uint32_t SourceNetId = 0;
  /// See `BuffManager`.
  uint32_t BuffUidIndex = 0;
};

}  // namespace Vantor
