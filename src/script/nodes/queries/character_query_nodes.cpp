// Nodes for a character's identity, and its level and upgrades.

#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "game/game_service.h"
#include "player_model/model/character_data.h"
#include "script/nodes/queries/component_query.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

using TarvoShared::CharacterData;

// Gives null both for an entity that is no character and for a character whose `Data` is not set,
// so callers need to test just one pointer.
const CharacterData* FindCharacterData(const Entity* entity) {
  const auto* character = ComponentOf<CharacterComponent>(entity);
  return character ? character->Data.get() : nullptr;
}

// The field is a template argument, which makes each instance a plain function that a table row
// can name. Without data the result is 0, which can't be told from a field that holds 0.
template <int32_t CharacterData::*field>
int32_t ReadCharacterData(Self self) {
  const CharacterData* data = FindCharacterData(self.Entity);
  return data ? data->*field : 0;
}

// Reads 0 if there is no data, no list of tiers, or a list too short for the slot. With three
// tiers, slot 2 is read but slot 3 gives 0, as 3 < 3 is false. `std::ssize` is signed, so the
// comparison with `slot` mixes no signed and unsigned values. The tests must stay in this order,
// as each one relies on the one before.
template <int slot>
int32_t ReadSlotTier(Self self) {
  const CharacterData* data = FindCharacterData(self.Entity);
  return data && data->SlotTiers && slot < std::ssize(*data->SlotTiers) ? (*data->SlotTiers)[slot]
                                                                        : 0;
}

// `text` is not an input of the node: the table rows for this function list only "Entity". An
// entity that is no character gives a default `TextValue`.
TextValue GetCharacterId(KeptText& text, Self self) {
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  return character ? text.Give(character->CharacterUid) : TextValue();
}

// Differs from `GetCharacterId` only by the log entry. It doesn't stop the node: the call below
// still runs and supplies the result. An entity that exists but is no character is not logged.
TextValue GetCharacterIdOrComplain(Script& script, KeptText& text, Self self) {
  if (!self.Entity) {
    Debug::LogErrorFormat("[{0}] CharacterIDNode: Script Entity and Input Entity invalid.",
                          script.GetName());
  }
  return GetCharacterId(text, self);
}

/// Null in the server's simulation, which must not get an entity of the client's.
Entity* GetLocalPlayerCharacter() {
  return Service::GetSim().IsClient() ? GameService::GetView().LocalPlayerCharacter.Get() : nullptr;
}

// Parameters such as `Script&` and `KeptText&` have no name in the input lists; only the others
// do. The last row tests `self.Entity` before comparing, because `GetLocalPlayerCharacter` can
// return null, and two nulls would otherwise count as a match.
const NodeFunction kCharacterQueries[] = {
    {"GetCharacterLevelNode",
     {"Entity"},
     ReadCharacterData<&CharacterData::Level>,
     "Character Level"},
    {"GetCharacterRankNode", {"Entity"}, ReadCharacterData<&CharacterData::Rank>, "Character Rank"},
    {"GetCharacterWeaponValueNode",
     {"Entity"},
     ReadSlotTier<CharacterData::SLOT_WEAPON>,
     "Character Weapon Value"},
    {"GetCharacterArmorValueNode",
     {"Entity"},
     ReadSlotTier<CharacterData::SLOT_ARMOR>,
     "Character Armor Value"},
    {"GetCharacterActiveAbilityValueNode",
     {"Entity"},
     ReadSlotTier<CharacterData::SLOT_ACTIVE>,
     "Character Active Ability Value"},
    {"GetCharacterPassiveAbilityValueNode",
     {"Entity"},
     ReadSlotTier<CharacterData::SLOT_PASSIVE>,
     "Character Passive Ability Value"},
    {"GetCharacterDestinyAbilityValueNode",
     {"Entity"},
     ReadSlotTier<CharacterData::SLOT_DESTINY>,
     "Character Destiny Ability Value"},

    {"GetCharacterIdNode", {"Entity"}, GetCharacterId, "Character Id"},
    {"CharacterIDNode", {"Entity"}, GetCharacterIdOrComplain, "CharacterID"},
    {"IsCharacterNode", {"Entity"}, HasComponent<CharacterComponent>, "Character"},
    {"IsCharacterActiveNode",
     {"Entity"},
     ReadComponent<CharacterComponent, &CharacterComponent::IsActive>,
     "Is Active"},
    {"IsPlayerCharacterNode",
     {"Entity"},
     ReadComponent<CharacterComponent, &CharacterComponent::IsPlayer>,
     "Player Character"},
    NodeFunction::Several("IsMeleeCharacterNode", {"Entity"},
                          [](Entity* entity) {
                            // The order of the tuple must follow the order of the output names
                            // below: attack first, then defense. The two are independent, so an
                            // entity may have either one alone.
                            return std::tuple(HasComponent<MeleeAttackSimComponent>(entity),
                                              HasComponent<MeleeDefenseSimComponent>(entity));
                          },
                          {"Has Melee", "Has Melee Defense"}),
    {"GetLocalPlayerCharacterNode", {}, GetLocalPlayerCharacter, "Entity"},
    {"IsLocalPlayerCharacterNode",
     {"Entity"},
     [](Self self) { return self.Entity && self.Entity == GetLocalPlayerCharacter(); },
     "Local Player Character"},
};

}  // namespace

// All of these nodes are plain functions, so one call registers the whole table, with each row's
// name in place of `{0}`.
void AddCharacterQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.Entities.Characters.{0}", kCharacterQueries);
}

}  // namespace Vantor
