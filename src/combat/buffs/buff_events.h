#pragma once

#include <cstdint>

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/text/enum_table.h"

namespace Vantor {

struct BuffInfo;

/// `Applied` means that no stack was added, because the buff already had its maximum number of
/// stacks.
PELLIX_ENUM(BuffUpdateType, None, Applied, AppliedAndAddedStack, Removed);

/// The payload of `BuffUpdated`, which is sent each time a buff is applied, and when it is removed.
struct BuffUpdateInfo final : Object {
  bool IsApplied() const { return UpdateType == BuffUpdateType::Applied || HasAddedStack(); }
  bool HasAddedStack() const { return UpdateType == BuffUpdateType::AppliedAndAddedStack; }

  BuffUpdateType UpdateType = BuffUpdateType::None;
  InstanceId SourceInstanceId;
  /// The buff's owner, which may be in the process of being destroyed.
  Entity* Target = nullptr;
  uint32_t NumStacks = 0;
  bool IsActive = false;
  // Milliseconds. If `Duration` is negative, the buff never ends.
  int Duration = 0;
  int RemainingTime = 0;
  const BuffInfo* Info = nullptr;
};

/// The payload of `InternalScriptEventId::BuffProcced`, which is sent when a buff has changed the
/// damage of a hit.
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
  /// The index of the buff's row, which `BuffManager` maps to the row's uid.
  uint32_t BuffUidIndex = 0;
};

}  // namespace Vantor
