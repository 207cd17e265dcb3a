#pragma once

#include <memory>
#include <string_view>

#include "entities/component_base.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// A character's two passive abilities, in the slots "passive" and "destiny". In battles, each is a
/// permanent buff, a script that runs as long as the character exists, or without effect.
class PassiveSimComponent final : public CustomComponent<PassiveSimComponent> {
 public:
  // These names distinguish the scripts of the character's two passive abilities.
  static constexpr std::string_view PASSIVE_NAME = "self";
  static constexpr std::string_view DESTINY_NAME = "team";

  // Each of these functions starts one passive ability. Call each at most once, while the character
  // is alive. `uid`: the uid of the ability's row in the sheet `Abilities`; this string must stay
  // valid as long as the content is loaded.
  void SetPassiveAbility(std::string_view uid) { InitializeAbility(passive_, uid, PASSIVE_NAME); }
  void SetDestinyAbility(std::string_view uid) { InitializeAbility(destiny_, uid, DESTINY_NAME); }

  // The uids of the passive abilities; empty if the character has no such ability.
  std::string_view GetPassiveUid() const { return passive_.Uid; }
  std::string_view GetDestinyUid() const { return destiny_.Uid; }
  // The random generators that the scripts of these abilities use.
  const std::shared_ptr<SimRand>& GetPassiveRng() const { return passive_.Rng; }
  const std::shared_ptr<SimRand>& GetDestinyRng() const { return destiny_.Rng; }

 private:
  struct Passive {
    std::string_view Uid;
    std::shared_ptr<SimRand> Rng;
  };

  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity&) override { passive_ = destiny_ = {}; }

  void InitializeAbility(Passive& passive, std::string_view uid, std::string_view category);

  Passive passive_;
  Passive destiny_;
};

}  // namespace Vantor
