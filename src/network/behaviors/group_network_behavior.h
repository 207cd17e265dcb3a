#pragma once

#include <string>
#include <vector>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates an entity's groups, which determine its allies and enemies, from the server to the
/// clients.
class GroupNetworkBehavior final : public DeclaredBehavior<GroupNetworkBehavior> {
 public:
  static constexpr uint32_t GROUP_MEMBERSHIP_DIRTY_BIT = 1;
  static constexpr uint32_t GROUP_RELATIONSHIP_DIRTY_BIT = 2;

  static constexpr auto GetFields() {
    using Self = GroupNetworkBehavior;
    return std::tuple{SyncField{&Self::memberships_, GROUP_MEMBERSHIP_DIRTY_BIT},
                      SyncField{&Self::relationships_, GROUP_RELATIONSHIP_DIRTY_BIT}};
  }

  void OnStartServer() override { Copy(); }
  void OnStartClient() override { Apply(); }
  void FixedUpdate(float dt) override;

 private:
  /// A list of names, which is sent as one text with commas between the names.
  struct Names {
    std::vector<std::string> Items;

    void WriteTo(NetworkWriter& writer) const;
    void ReadFrom(NetworkReader& reader);
    friend bool operator==(const Names&, const Names&) = default;
  };

  void Copy();
  void Apply();

  Names memberships_;
  Names relationships_;
};

}  // namespace Vantor
