#pragma once

#include <memory>
#include <string_view>

#include "entities/component_base.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// The two abilities that work by themselves: a character's own, and the one for its side. Each is
/// a buff for good, or a script that runs for the character's life.
class PassiveSimComponent final : public CustomComponent<PassiveSimComponent> {
 public:
  // Suffixes of `ScriptId::PASSIVE` in the keys of their scripts.
  static constexpr std::string_view PASSIVE_NAME = "self";
  static constexpr std::string_view DESTINY_NAME = "team";

  // Once each, when the character is alive. The uid, a row of `Abilities`, must be a text of the
  // content.
  void SetPassiveAbility(std::string_view uid) { InitializeAbility(passive_, uid, PASSIVE_NAME); }
  void SetDestinyAbility(std::string_view uid) { InitializeAbility(destiny_, uid, DESTINY_NAME); }

  // Empty for none.
  std::string_view GetPassiveUid() const { return passive_.Uid; }
  std::string_view GetDestinyUid() const { return destiny_.Uid; }
  // For all random numbers of their scripts.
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
