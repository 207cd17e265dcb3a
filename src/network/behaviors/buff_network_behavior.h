#pragma once

#include "network/behaviors/change_list.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates buffs from the server to the clients. Clients never add buffs on their own, but end a
/// buff when its time has run out.
class BuffNetworkBehavior final : public DeclaredBehavior<BuffNetworkBehavior> {
 public:
  static constexpr uint32_t BUFF_APPLICATION_DIRTY_BIT = 1;

  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&BuffNetworkBehavior::RpcStacks>{NetworkInvokeType::ClientRpc,
                                                                   "BUFF_STACKS_RPC"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&BuffNetworkBehavior::stacks_},
                      SyncField{&BuffNetworkBehavior::changes_, BUFF_APPLICATION_DIRTY_BIT, false}};
  }

  void OnStartServer() override;
  void FixedUpdate(float dt) override;
  void CollectChanges() override;
  void OnObserverAdded(const std::shared_ptr<NetworkConnection>& conn) override;
  void ClearAllDirtyBits() override;

 private:
  /// The serialised form of a `BuffNetworkInfo`.
  struct Change {
    PackedUInt32 UpdateType;
    PackedUInt32 SourceNetId;
    PackedUInt32 BuffUidIndex;

    static constexpr std::tuple WIRE_FIELDS{&Change::UpdateType, &Change::SourceNetId,
                                            &Change::BuffUidIndex};
  };

  /// A buff of this entity, as it is sent to new clients. They must apply the buff `Count` times.
  struct Stack {
    PackedUInt32 SourceNetId;
    PackedUInt32 BuffUidIndex;
    PackedUInt32 Count;

    static constexpr std::tuple WIRE_FIELDS{&Stack::SourceNetId, &Stack::BuffUidIndex,
                                            &Stack::Count};
  };

  /// Called on clients with the buffs for which the entity's spawn message had no room.
  void RpcStacks(const ChangeList<Stack>& stacks);
  bool AreSourcesKnown() const;
  void Count(const Change& change);
  void Apply(const Change& change);

  /// On the server: the entity's present buffs. On clients: received buffs that must still be
  /// applied.
  ChangeList<Stack> stacks_;
  ChangeList<Change> changes_;
  /// Received buffs wait until the entities that caused them are spawned, but at most this many
  /// more seconds.
  float patience_ = 2;
};

}  // namespace Vantor
