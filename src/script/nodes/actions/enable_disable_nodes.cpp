// Nodes that disable and enable what characters and the player can do.

#include "combat/capabilities.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/node_kit.h"

namespace Vantor {

namespace {

struct CapabilityNames {
  Vantor::Capability Capability;
  /// The name of the capability's input at `EnableDisableNode`.
  std::string_view Port;
  /// Format for the names of the two nodes that only enable and disable this capability.
  std::string_view NodeFormat;
};

constexpr CapabilityNames kCapabilityNames[] = {
    {Capability::Movement, "Movement", "Movement.{0}MovementNode"},
    {Capability::Aim, "Aim", "Weapons.{0}AimNode"},
    {Capability::Weapon, "Weapon", "Weapons.{0}WeaponNode"},
    {Capability::Ability, "Ability", "Abilities.{0}AbilityNode"},
    {Capability::CoverUsage, "Cover Usage", "Movement.{0}CoverUsageNode"},
    {Capability::TagTeamSwap, "Tag Team Swap Usage", "TagTeam.{0}TagTeamUsageNode"},
    {Capability::StanceChanging, "Stance Changing", "Weapons.{0}StanceChangingNode"},
    {Capability::MeleeAttack, "Melee Attack", "Weapons.{0}MeleeAttackNode"},
    {Capability::MeleeDefense, "Melee Defense", "Weapons.{0}MeleeDefenseNode"},
};
static_assert(std::size(kCapabilityNames) == static_cast<size_t>(Capability::Count));

struct ControlName {
  std::string_view Port;
  EventId Disabled;
};

constexpr ControlName kControlNames[] = {
    {"Look", EventId::LookTouchDisabled},         {"Move", EventId::MovementButtonsDisabled},
    {"Shoot", EventId::AttackButtonDisabled},     {"Melee", EventId::MeleeButtonDisabled},
    {"Ability", EventId::AbilityButtonDisabled},  {"Swap Characters", EventId::SwapButtonsDisabled},
    {"Take Cover", EventId::CoverButtonDisabled}, {"Options", EventId::OptionsButtonDisabled},
};

/// A script disables each capability of an entity at most once, whichever of its nodes does so, and
/// can only enable what it has disabled itself.
void EnableOrDisableComponent(Script& script, const EntityHandle& entity, Capability capability,
                              bool should_enable) {
  if (!entity || !Capabilities::Has(*entity.Get(), capability)) return;
  // This key is short enough for a string without an allocation.
  auto& holds =
      script.GetBlackboard().GetVariable<int32_t>("holds" + entity.GetInstanceId().ToText());
  const int32_t hold = 1 << static_cast<int>(capability);
  if (((holds & hold) != 0) != should_enable) return;
  holds ^= hold;
  Capabilities::SetDisabled(*entity.Get(), capability, !should_enable);
}

class EnableDisableBaseNode final : public ScriptNode {
 public:
  EnableDisableBaseNode(Capability capability, bool should_enable)
      : capability_(capability), should_enable_(should_enable) {}

 private:
  void Trigger(Flow flow) {
    EnableOrDisableComponent(GetScript(), entity_.GetValue(), capability_, should_enable_);
    out_.Call(flow);
  }

  Capability capability_;
  bool should_enable_;
  ScriptInput<&EnableDisableBaseNode::Trigger> trigger_{this, "Trigger"};
  SelfInput entity_{this, "Entity"};
  ScriptOutput out_{this, "Out"};
};

/// A node with a port for each of `rows`. Its inputs "Enable" and "Disable" act on those rows whose
/// ports are true.
template <const auto& rows>
class SwitchboardNode : public ScriptNode {
 protected:
  using Row = std::remove_cvref_t<decltype(rows[0])>;

  SwitchboardNode() {
    for (const Row& row : rows) choices_.emplace_back(this, row.Port);
  }
  void VisitChosen(auto&& visit) const {
    for (size_t i = 0; i < choices_.size(); i++) {
      if (choices_[i].GetValue()) visit(rows[i]);
    }
  }

 private:
  virtual void SetEnabled(bool is_enabled) = 0;
  template <bool is_enabled>
  void Switch(Flow flow) {
    SetEnabled(is_enabled);
    out_.Call(flow);
  }

  ScriptInput<&SwitchboardNode::Switch<true>> enable_{this, "Enable"};
  ScriptInput<&SwitchboardNode::Switch<false>> disable_{this, "Disable"};
  ScriptOutput out_{this, "Out"};
  std::deque<ValueInput<bool>> choices_;
};

class EnableDisableNode final : public SwitchboardNode<kCapabilityNames> {
  void SetEnabled(bool is_enabled) override {
    const EntityHandle entity = entity_.GetValue();
    VisitChosen([&](const Row& row) {
      EnableOrDisableComponent(GetScript(), entity, row.Capability, is_enabled);
    });
  }

  SelfInput entity_{this, "Entity"};
};

/// Only sends events to the controls on the screen, even if nothing changes.
class EnableDisableUserInputNode final : public SwitchboardNode<kControlNames> {
  void SetEnabled(bool is_enabled) override {
    VisitChosen([&](const Row& row) { SendSimEvent(row.Disabled, Boxed(!is_enabled)); });
  }
};

}  // namespace

void AddEnableDisableNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.Actions.";
  for (const CapabilityNames& row : kCapabilityNames) {
    types.Add<EnableDisableBaseNode>(prefix + Format(row.NodeFormat, "Enable"), row.Capability,
                                     true);
    types.Add<EnableDisableBaseNode>(prefix + Format(row.NodeFormat, "Disable"), row.Capability,
                                     false);
  }
  types.Add<EnableDisableNode>(prefix + "EnableDisableNode");
  types.Add<EnableDisableUserInputNode>(prefix + "EnableDisableUserInputNode");
}

}  // namespace Vantor
