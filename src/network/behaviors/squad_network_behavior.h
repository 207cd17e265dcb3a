#pragma once

#include <string>

#include "network/replication/declared_behavior.h"
#include "teams/squad_manager_component.h"

namespace Vantor {

/// Informs the clients which squad (a group of supporting troops) a player has.
class SquadNetworkBehavior final : public DeclaredBehavior<SquadNetworkBehavior> {
 public:
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&SquadNetworkBehavior::squad_uid_}};
  }

  void OnStartServer() override {
    const auto* squad = GetEntity().Get<SquadManagerComponent>();
    if (squad) squad_uid_ = squad->GetSquadUid();
  }
  void OnStartClient() override {
    if (auto* squad = GetEntity().Get<SquadManagerComponent>()) squad->Initialize(squad_uid_);
  }

 private:
  std::string squad_uid_;
};

}  // namespace Vantor
