#pragma once

#include "network/behaviors/change_list.h"
#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates the server's buffs to the clients, which never add or remove any themselves.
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

  /// Buffs of one kind and source.
  struct Stack {
    PackedUInt32 SourceNetId;
    PackedUInt32 BuffUidIndex;
    PackedUInt32 Count;

    static constexpr std::tuple WIRE_FIELDS{&Stack::SourceNetId, &Stack::BuffUidIndex,
                                            &Stack::Count};
  };

  /// More of what the entity had when it appeared.
  void RpcStacks(const ChangeList<Stack>& stacks);
  bool AreSourcesKnown() const;
  void Count(const Change& change);
  void Apply(const Change& change);

  /// The entity's present buffs.
  ChangeList<Stack> stacks_;
  ChangeList<Change> changes_;
  /// Seconds for which buffs may still wait for their source entities, which can arrive later on a
  /// bad connection.
  float patience_ = 2;
};

}  // namespace Vantor
