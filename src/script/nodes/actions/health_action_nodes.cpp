// Nodes that heal, and set the limits of health.

#include "combat/entity_utils.h"
#include "core/logging/debug.h"
#include "entities/zones/collision_volumes.h"
#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/actions/health_area.h"
#include "script/nodes/node_kit.h"

namespace Vantor {

namespace {

// Goes through ComponentOf, so an entity without a health component is skipped with no message.
// ApplyAreaHeal calls this once for each entity it finds.
void ApplyHeal(Self self, int32_t amount) {
  auto* health = ComponentOf<HealthSimComponent>(self.Entity);
  if (health) health->Heal(amount, HealthModifierType::ScriptHeal, false);
}

/// Heals friend and foe.
void ApplyAreaHeal(const Vector3& position, float radius, int32_t amount) {
  // A named variable, because VisitHealthIn takes the volume by non-const reference and a
  // temporary would not bind to it.
  CollisionSphere sphere(position, radius);
  // The heal runs inside the volume query, so nothing it sets off may start another such query.
  VisitHealthIn(sphere, [&](Entity& entity) { ApplyHeal(&entity, amount); });
}

void SetEntityHealth(Self self, int32_t wanted) {
  if (auto* health = ComponentOf<HealthSimComponent>(self.Entity)) health->SetHealth(wanted, false);
}

// Unlike the other functions here, this one reports a null entity and a missing health component
// as errors, each with its own message, and changes nothing in either case.
void SetMinimumHealth(Entity* entity, int32_t minimum) {
  if (!entity) {
    Debug::LogError("[SetMinimumHealthNode] - Supplied character must not be null!");
  } else if (auto* health = entity->Get<HealthSimComponent>()) {
    health->SetMinimumHealth(minimum);
  } else {
    Debug::LogError(
        "[SetMinimumHealthNode] - Supplied character does not have a health component!");
  }
}

// Both flow inputs share one method template, and the input that was triggered fixes the flag at
// compile time.
class SetVulnerabilityNode final : public ScriptNode {
  template <bool is_invulnerable>
  void Set(Flow flow) {
    auto* health = ComponentOf<HealthSimComponent>(entity_.GetValue());
    if (health) health->SetInvulnerable(is_invulnerable);
    // Stands outside the check, so the flow goes on even if the entity has no health component.
    out_.Call(flow);
  }

  // The template argument means invulnerable, hence false for this port and true for the next.
  ScriptInput<&SetVulnerabilityNode::Set<false>> vulnerable_{this, "Vulnerable"};
  ScriptInput<&SetVulnerabilityNode::Set<true>> invulnerable_{this, "Invulnerable"};
  SelfInput entity_{this, "Entity"};
  ScriptOutput out_{this, "Out"};
};

// Port names belong to the function's parameters by position. A row with too many or too few names
// trips the assert in NodeFunction::SetMaker as this table is built.
const NodeFunction kHealthActions[] = {
    {"Heal.ApplyHealNode", {"Entity", "Heal"}, ApplyHeal},
    {"Heal.ApplyAreaHealNode", {"Position", "Radius", "Heal"}, ApplyAreaHeal},
    {"ReviveEntityNode", {"Entity"}, [](Self self) { EntityUtils::ReviveEntity(self.Entity); }},
    {"SetEntityHealthNode", {"Entity", "Health"}, SetEntityHealth},
    {"SetMinimumHealthNode", {"Entity", "Health"}, SetMinimumHealth},
};

}  // namespace

void AddHealthActionNodes(NodeTypes& types) {
  types.Add<SetVulnerabilityNode>("Vantor.Script.Nodes.Actions.Health.SetVulnerabilityNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Health.{0}", kHealthActions);
}

}  // namespace Vantor
