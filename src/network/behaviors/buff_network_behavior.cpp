/*
 * Carries an entity's buffs from the server to the clients. On the server, each simulation step
 * moves the changelist of `BuffSimComponent` into the queue `changes_` and folds it into
 * `stacks_`, the summary for clients that join later. On a client both lists fill with received
 * entries, which wait for their sources and then go through `Apply`.
 */
#include "network/behaviors/buff_network_behavior.h"

#include <algorithm>

#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_manager.h"
#include "combat/buffs/buff_sim_component.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/battle_network_context.h"

namespace Vantor {

void BuffNetworkBehavior::OnStartServer() {
  if (auto* buffs = GetEntity().Get<BuffSimComponent>()) buffs->StartChangelist();
}

bool BuffNetworkBehavior::AreSourcesKnown() const {
  const BattleNetworkContext& entities = *GameService::GetSim().BattleNetworkContext;
  const auto is_known = [&](const auto& buff) { return entities.IsKnown(buff.SourceNetId); };
  return std::ranges::all_of(stacks_.Items, is_known) &&
         std::ranges::all_of(changes_.Items, is_known);
}

void BuffNetworkBehavior::FixedUpdate(float dt) {
  if (IsServer()) return CollectChanges();
  // Only clients apply buffs here. After the network is shut down, `IsServer()` also returns false
  // for the server's entities. These already have the buffs in `stacks_`.
  if (!IsClient()) return;
  // Both lists wait together, so no change overtakes an earlier one. The time is never refilled:
  // all waits of this entity share the 2 seconds, after which buffs are applied even if their
  // source is still unknown.
  if (patience_ > 0 && !AreSourcesKnown()) {
    patience_ -= dt;
    return;
  }
  // Stacks go first because the changes build on them: a `RemoveStack` must find the stack that it
  // removes.
  stacks_.TakeAll([this](const Stack& stack) {
    // Limits the work that a hostile server can cause. Real buffs needn't be applied so often.
    const uint32_t count = std::min(stack.Count.Value, uint32_t{1000});
    const auto add = static_cast<uint32_t>(BuffNetworkType::AddStack);
    for (uint32_t i = 0; i < count; i++) Apply({add, stack.SourceNetId, stack.BuffUidIndex});
  });
  changes_.TakeAll([this](const Change& change) { Apply(change); });
}

void BuffNetworkBehavior::CollectChanges() {
  auto* buffs = GetEntity().Get<BuffSimComponent>();
  if (!buffs || buffs->GetChangelist().empty()) return;
  for (const BuffNetworkInfo& info : buffs->GetChangelist()) {
    const Change change = {static_cast<uint32_t>(info.UpdateType), info.SourceNetId,
                           info.BuffUidIndex};
    changes_.Items.push_back(change);
    Count(change);
  }
  // Otherwise the next step would queue and count the same changes again.
  buffs->GetChangelist().clear();
  SetDirtyBit(BUFF_APPLICATION_DIRTY_BIT);
}

// `rest` is a copy, since `stacks_` must stay complete for the next observer. The first `DropSent`
// skips the 24 entries that the spawn message holds. With 60 stacks, the calls then carry 24 and
// 12.
void BuffNetworkBehavior::OnObserverAdded(const std::shared_ptr<NetworkConnection>& conn) {
  ChangeList<Stack> rest = stacks_;
  while (rest.DropSent()) CallOnly<&BuffNetworkBehavior::RpcStacks>(*conn, rest);
}

void BuffNetworkBehavior::RpcStacks(const ChangeList<Stack>& stacks) {
  // Appends, because earlier stacks may still be waiting for their sources.
  stacks_.Items.insert(stacks_.Items.end(), stacks.Items.begin(), stacks.Items.end());
}

// Keeps `stacks_` equal to the sum of all changes so far. Two `AddStack` and one `RemoveStack`
// leave a `Count` of 1, while `RemoveBuff` erases the entry whatever its count. Entries start at 1
// and go at 0, so the decrement can't wrap around. Removing an unknown buff does nothing.
void BuffNetworkBehavior::Count(const Change& change) {
  auto& stacks = stacks_.Items;
  const auto stack = std::ranges::find_if(stacks, [&](const Stack& other) {
    return other.SourceNetId == change.SourceNetId && other.BuffUidIndex == change.BuffUidIndex;
  });
  const auto type = static_cast<BuffNetworkType>(change.UpdateType.Value);
  if (type == BuffNetworkType::AddStack) {
    if (stack == stacks.end()) {
      stacks.push_back({change.SourceNetId, change.BuffUidIndex, 1});
    } else {
      stack->Count.Value++;
    }
  } else if (stack != stacks.end()) {
    stack->Count.Value--;
    if (type == BuffNetworkType::RemoveBuff || stack->Count == 0) stacks.erase(stack);
  }
}

void BuffNetworkBehavior::ClearAllDirtyBits() {
  NetworkBehavior::ClearAllDirtyBits();
  // Must follow the base call, which would clear the bit again. Of 30 changes, 24 are dropped here
  // as sent, and the bit stays set for the other 6.
  if (changes_.DropSent()) SetDirtyBit(BUFF_APPLICATION_DIRTY_BIT);
}

void BuffNetworkBehavior::Apply(const Change& change) {
  auto* buffs = GetEntity().Get<BuffSimComponent>();
  if (!buffs) return;
  GameSim& sim = GameService::GetSim();
  const std::string_view uid = GameService::Get().BuffManager->GetBuffUid(change.BuffUidIndex);
  if (uid.empty()) {
    return Debug::LogErrorFormat("Unknown index to buff uid mapping for client: {0}",
                                 change.BuffUidIndex.Value);
  }
  // Net ids are shared between devices, while buffs refer to their source by the local instance
  // id.
  const InstanceId source =
      sim.BattleNetworkContext->GetCorrespondingInstanceId(change.SourceNetId);
  switch (static_cast<BuffNetworkType>(change.UpdateType.Value)) {
    case BuffNetworkType::AddStack:
      return buffs->AddBuffStack(source, sim.BuffController->GetBuffInfo(uid));
    case BuffNetworkType::RemoveStack:
      return buffs->RemoveBuffStack(source, uid);
    case BuffNetworkType::RemoveBuff:
      return buffs->RemoveBuff(source, uid);
    default:
      Debug::LogErrorFormat("Unknown Buff Network Type, {0}, for uid:{1}", change.UpdateType.Value,
                            uid);
  }
}

}  // namespace Vantor
