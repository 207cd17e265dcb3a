// Nodes for the state of an entity's health, weapon and ability.

#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/utils/sim_rand.h"
#include "game/game_service.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Reads the health, weapon and ability of an entity for scripts, and works out the base damage of
// an attack. Most reads go through `ReadComponent`, so an entity without the component yields zero
// or false instead of failing. Reads that need more than one getter, or a result of their own,
// have a function that tests the component itself. The damage calculation is a class because it
// keeps its tags between calls; the other nodes are rows of one table.
template <auto getter>
constexpr auto kReadHealth = ReadComponent<HealthSimComponent, getter>;
// Binds the component type, so that a table row has to name only the getter.
template <auto getter>
constexpr auto kReadWeapon = ReadComponent<WeaponSimComponent, getter>;

/// An entity without a `HealthSimComponent` is neither alive nor dead.
bool IsAlive(Self self) {
  // This can't be the mere opposite of the "Dead" row: without the component that row reads false,
  // and negating it would make a thing without health count as alive.
  const auto* health = ComponentOf<HealthSimComponent>(self.Entity);
  return health && !health->IsDead();
}

/// The damage of an attack, from its rating and both parties' buffs. "Tags" is read only once.
class CalculateBaseDamageNode final : public ScriptNode {
  // Runs at each read of "Damage". Rating, source and target are fetched anew each time, while the
  // tags are those of the first read.
  int32_t GetDamage() {
    const int32_t rating = rating_.GetValue();
    const InstanceId source = EntityUtils::GetInstanceId(source_.GetValue());
    const Entity* target = target_.GetValue();
    // `std::exchange` returns the old flag and sets it in one step, so this block runs on the
    // first call only. A null list also counts as read: the node then goes on without tags, even
    // if the input has a list later.
    if (!std::exchange(has_tags_, true)) {
      // The texts are copied into the node before any view is made, because the views point at
      // text that must outlive this call.
      if (const ListValue<TextValue> tags = tags_.GetValue()) texts_ = *tags;
      for (const TextValue& text : texts_) views_.push_back(text.Get());
    }
    const DamageManager& damage = *GameService::Get().DamageManager;
    return damage.CalculateBaseDamage(rating, target, {.Source = source, .Tags = views_});
  }

  bool has_tags_ = false;
  // `views_` refers to the texts held here. Changing or clearing this vector without rebuilding
  // `views_` could leave views that point at freed characters.
  std::vector<TextValue> texts_;
  std::vector<std::string_view> views_;
  ValueInput<int32_t> rating_{this, "Damage Rating"};
  ValueInput<Entity*> source_{this, "Source"};
  ValueInput<Entity*> target_{this, "Target"};
  ValueInput<ListValue<TextValue>> tags_{this, "Tags"};
  ValueOutput<&CalculateBaseDamageNode::GetDamage> damage_{this, "Damage"};
};

// The order of the values must match the three output names in the table. Without a weapon, `{}`
// gives three zeros.
std::tuple<int32_t, int32_t, int32_t> GetHeatProperties(Self self) {
  const auto* weapon = ComponentOf<WeaponSimComponent>(self.Entity);
  if (!weapon) return {};
  return {weapon->GetTotalHeatPerShot(), weapon->GetTotalNormalCoolingPerSec(),
          weapon->GetTotalOverheatCoolingPerSec()};
}

// The explicit `std::string_view` gives both branches of the conditional a common type. Unlike
// `GetCharacterId`, this passes its text through `text` even when the component is absent.
TextValue GetWeaponId(KeptText& text, Self self) {
  const auto* weapon = ComponentOf<WeaponSimComponent>(self.Entity);
  return text.Give(weapon ? std::string_view(weapon->GetWeaponId()) : "");
}

/// The remaining time in milliseconds and as a share of the total, and the total in milliseconds.
std::tuple<int32_t, float, int32_t> GetAbilityCooldown(Self self) {
  const auto* ability = ComponentOf<AbilitySimComponent>(self.Entity);
  if (!ability) return {};
  const auto left = static_cast<int32_t>(ability->GetRemainingCooldownTime());
  const auto total = static_cast<int32_t>(ability->GetTotalAbilityCooldown());
  // With 1500 left of 6000 the share is 0.25. A total of 0 would mean a division by zero, so the
  // share is then 0.
  const float part = total > 0 ? static_cast<float>(left) / static_cast<float>(total) : 0;
  // The time left can exceed the total: 7000 of 6000 would give about 1.17, which is cut to 1.
  // Only the share is limited; the time left is passed on as it is.
  return {left, std::min(part, 1.0F), total};
}

// The part before the dot belongs to the node's full name and differs between rows, so that one
// table can serve several groups of nodes.
const NodeFunction kCombatQueries[] = {
    {"Health.CurrentHealthNode",
     {"Entity"},
     kReadHealth<&HealthSimComponent::GetCurrentHealth>,
     "Health"},
    {"Health.MaxHealthNode",
     {"Entity"},
     kReadHealth<&HealthSimComponent::GetMaxHealth>,
     "Max Health"},
    {"Health.HealthPercentageNode",
     {"Entity"},
     kReadHealth<&HealthSimComponent::GetPercentHealth>,
     "Health Percentage"},
    {"Health.IsDeadNode", {"Entity"}, kReadHealth<&HealthSimComponent::IsDead>, "Dead"},
    {"Health.IsAliveNode", {"Entity"}, IsAlive, "Alive"},

    {"Weapons.GetWeaponHeatNode",
     {"Entity"},
     kReadWeapon<&WeaponSimComponent::GetHeatValue>,
     "Heat Value"},
    NodeFunction::Several("Weapons.GetWeaponHeatPropertiesNode", {"Entity"}, GetHeatProperties,
                          {"Heat Generation", "Cooling Rate", "Overheat Cooling Rate"}),
    {"Weapons.IsWeaponActiveNode",
     {"Entity"},
     kReadWeapon<&WeaponSimComponent::IsAttacking>,
     "Is Weapon Active"},
    {"Weapons.IsWeaponOverheatedNode",
     {"Entity"},
     kReadWeapon<&WeaponSimComponent::IsCoolingFromHeat>,
     "Is Weapon Overheated"},
    {"Weapons.WeaponIdNode", {"Entity"}, GetWeaponId, "Weapon Id"},
    {"Random.WeaponRngNode", {"Source"}, kReadWeapon<&WeaponSimComponent::GetRng>, "Rng"},

    NodeFunction::Several("Abilities.GetAbilityCooldownNode", {"Entity"}, GetAbilityCooldown,
                          {"Time Left", "Pct", "Cooldown"}),
    {"Abilities.IsAbilityRunningNode",
     {"Entity"},
     ReadComponent<AbilitySimComponent, &AbilitySimComponent::IsActive>,
     "Is Ability Running"},
    {"Random.AbilityRngNode",
     {"Source"},
     ReadComponent<AbilitySimComponent, &AbilitySimComponent::GetRng>,
     "Rng"},
};

}  // namespace

// The class is registered apart from the table, but under the same "Health." group as the health
// rows.
void AddCombatQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kCombatQueries);
  types.Add<CalculateBaseDamageNode>("Vantor.Script.Nodes.Queries.Health.CalculateBaseDamageNode");
}

}  // namespace Vantor
