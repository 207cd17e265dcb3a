/*
 * Keeps the register of a battle's participants, filled by simulation events. A character is
 * entered in two steps: its creation makes an entry by instance id, and the end of its set-up
 * stores its data there and puts it on the player or NPC list. Leaving takes it off the lists and
 * empties the entry's handle, but the entry stays, so lookups by id still find the data. Player
 * managers are added and removed by direct calls. Unload destroys the managers and the listed
 * characters, then stops listening.
 */
#include "match/battle_context.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/entity_create_info.h"
#include "entities/state_hash.h"
#include "game/game_service.h"
#include "match/mission_component.h"
#include "player_model/model/character_data.h"

namespace Vantor {
namespace {

const CharacterComponent& RequireCharacter(const Entity& entity, const char* message) {
  const auto* character = entity.Get<CharacterComponent>();
  if (!character) throw Exception(Format(message, entity.ToText()));
  return *character;
}

uint32_t RequireInstanceId(const Entity& entity, const char* message) {
  if (entity.GetInstanceId().IsEmpty()) throw Exception(Format(message, entity.ToText()));
  return entity.GetInstanceId().Value;
}

// emplace leaves an existing entry untouched and reports false, so a duplicate key throws without
// changing the map.
template <class Key, class Value>
void AddOnce(auto& map, Key key, Value value) {
  if (!map.emplace(key, std::move(value)).second) {
    throw ArgumentException(Format("The battle has an entry {0} already", key));
  }
}

// The pointer stays valid while the map lives: an unordered_map doesn't move its elements when it
// grows, and entries are not erased.
template <class Info>
const Info* FindEntry(const std::pmr::unordered_map<uint32_t, Info>& entries, InstanceId id) {
  const auto found = entries.find(id.Value);
  return found != entries.end() ? &found->second : nullptr;
}

}  // namespace

// The handlers hold `this`, so the object must stay where it was built. events_ is declared last
// in the class and is therefore destroyed before the containers that the handlers change.
BattleContext::BattleContext() {
  using enum EventId;
  // An earlier observer may have removed the entity's components.
  events_.OnSim(CharacterCreated, [this](EntityCreateInfo& info) {
    if (info.Entity->Has<CharacterComponent>()) AddCharacter(*info.Entity);
  });
  // Without the check for the component, RequireCharacter would throw out of the event.
  events_.OnSim(CharacterSetupFinished, [this](Entity& e) {
    if (e.Has<CharacterComponent>()) AddPlayerOrNpcCharacter(e);
  });
  events_.OnSim(CharacterDestroyed, [this](Entity& e) {
    if (e.Has<CharacterComponent>()) RemoveCharacter(e);
  });
  events_.OnSim(DynamicObjectCreated, [this](EntityCreateInfo& info) {
    if (info.Entity->Has<DynamicObjectComponent>()) AddDynamicObject(*info.Entity);
  });
  events_.OnSim(DynamicObjectDestroyed, [this](Entity& e) {
    if (e.Has<DynamicObjectComponent>()) RemoveDynamicObject(e);
  });
}

void BattleContext::AddCharacter(Entity& entity) {
  RequireCharacter(entity, "Adding entity which is not a character: {0}");
  AddOnce(characters_,
          RequireInstanceId(entity, "Adding a character with an invalid instance id: {0}"),
          BattleCharacterInfo{{&entity}, nullptr});
}

// Needs an earlier AddCharacter for the same entity, since at() throws if there is no entry.
void BattleContext::AddPlayerOrNpcCharacter(Entity& entity) {
  const auto& character = RequireCharacter(entity, "Adding entity which is not a character: {0}");
  auto& characters = character.IsPlayer() ? player_characters_ : non_player_characters_;
  if (std::ranges::find(characters, &entity, &EntityHandle::Get) != characters.end()) {
    throw ArgumentException(Format("The battle lists {0} already", entity.ToText()));
  }
  // Comes before the list is changed, so a missing entry leaves the list as it was. Sharing the
  // pointer keeps the data alive after the component is gone.
  characters_.at(entity.GetInstanceId().Value).Data = character.Data;
  characters.emplace_back(&entity);
}

void BattleContext::RemoveCharacter(const Entity& entity) {
  RequireCharacter(entity, "Removing entity which is not a character: {0}");
  const auto is_it = [&](const EntityHandle& other) { return other.Get() == &entity; };
  // Both lists are searched, so it doesn't matter who controls the character, or whether its
  // set-up finished and it was listed at all.
  std::erase_if(player_characters_, is_it);
  std::erase_if(non_player_characters_, is_it);
  const auto entry = characters_.find(
      RequireInstanceId(entity, "Destroying a character with an invalid instance id: {0}"));
  if (entry != characters_.end()) entry->second.Entity = {};
}

void BattleContext::AddDynamicObject(Entity& entity) {
  AddOnce(dynamic_objects_,
          RequireInstanceId(entity, "Adding a dyn. obj. with an invalid instance id: {0}"),
          BattleEntityInfo{&entity});
}

void BattleContext::RemoveDynamicObject(const Entity& entity) {
  const auto entry = dynamic_objects_.find(
      RequireInstanceId(entity, "Removing a dyn. obj. with an invalid instance id: {0}"));
  if (entry != dynamic_objects_.end()) entry->second.Entity = {};
}

void BattleContext::AddPlayerManager(int player_number, Entity& entity) {
  if (is_unloaded_) {
    Debug::LogErrorFormat("[AddPlayerManager] Player Managers doesn't exist! number:{0}",
                          player_number);
    return;
  }
  AddOnce(player_managers_, player_number, EntityHandle(&entity));
}

void BattleContext::RemovePlayerManager(int player_number) {
  if (is_unloaded_) {
    Debug::LogErrorFormat("[RemovePlayerManager] Player Managers doesn't exist! number:{0}",
                          player_number);
  }
  player_managers_.erase(player_number);
}

int BattleContext::GetPlayerManagerCount() const {
  if (is_unloaded_) Debug::LogError("[GetPlayerManagerCount] Player Managers doesn't exist!");
  return static_cast<int>(player_managers_.size());
}

Entity* BattleContext::GetPlayerManager(int player_number) const {
  const auto found = player_managers_.find(player_number);
  return found != player_managers_.end() ? found->second.Get() : nullptr;
}

void BattleContext::Unload(const std::function<void(Entity&)>& destroy_entity) {
  // Visits a copy, since destroying a manager removes it from the map, and perhaps others.
  for (const auto& [number, manager] : std::map(player_managers_)) {
    if (manager) destroy_entity(*manager.Get());
  }
  player_managers_.clear();
  // Set only after the managers are destroyed, so that a RemovePlayerManager call caused by their
  // destruction doesn't log an error.
  is_unloaded_ = true;

  for (std::vector<EntityHandle>* characters : {&non_player_characters_, &player_characters_}) {
    while (!characters->empty()) {
      // A copy, because destroying the character can remove its handle from the vector.
      const EntityHandle last = characters->back();
      if (last) destroy_entity(*last.Get());
      // Shortens the list even if destroy_entity caused no removal event or the handle was already
      // null; otherwise the loop would never end.
      std::erase_if(*characters, [&](const EntityHandle& other) {
        return other.GetInstanceId() == last.GetInstanceId();
      });
    }
  }
  // Comes last, because the destroyed characters still leave through these events.
  events_.Clear();
}

const BattleEntityInfo* BattleContext::GetEntityInfo(InstanceId id) const {
  const BattleEntityInfo* character = GetCharacterInfo(id);
  return character ? character : FindEntry(dynamic_objects_, id);
}

const BattleCharacterInfo* BattleContext::GetCharacterInfo(InstanceId id) const {
  return FindEntry(characters_, id);
}

Entity* BattleContext::FindEntity(InstanceId id) {
  const auto& battle = GameService::GetSim().BattleContext;
  const BattleEntityInfo* info = battle ? battle->GetEntityInfo(id) : nullptr;
  return info ? info->Entity.Get() : nullptr;
}

const BattleCharacterInfo* BattleContext::FindCharacterInfo(InstanceId id) {
  const auto& battle = GameService::GetSim().BattleContext;
  return battle ? battle->GetCharacterInfo(id) : nullptr;
}

const TarvoShared::CharacterData* BattleContext::FindCharacterData(InstanceId id) {
  const BattleCharacterInfo* info = FindCharacterInfo(id);
  // Data is null between AddCharacter and the end of the set-up, and the component's own data is
  // used then. Afterwards the stored pointer answers, even when the entity has left. An unknown id
  // gives null.
  if (!info || info->Data) return info ? info->Data.get() : nullptr;
  const auto* character = info->Entity.Find<CharacterComponent>();
  return character ? character->Data.get() : nullptr;
}

int BattleContext::GetPowerFor(InstanceId id, int slot) {
  if (const auto* data = FindCharacterData(id)) return data->GetPowerFor(slot);
  Debug::LogWarningFormat("[GetPowerFor] No character data for instanceId:{0}, defaulting to 0",
                          id.Value);
  return 0;
}

// std::ssize is signed, so a negative index compares correctly. With one character in the list, 0
// finds it, while 1 and -1 give null.
Entity* BattleContext::GetAt(const std::vector<EntityHandle>& characters, int index) {
  return index >= 0 && index < std::ssize(characters) ? characters[index].Get() : nullptr;
}

int32_t BattleContext::GetBattleTime() const {
  const auto* mission = MissionEntity.Find<MissionComponent>();
  return mission ? mission->BattleTime : -1;
}

void BattleContext::AddState(StateHash& hash) const {
  hash.Add(player_characters_, non_player_characters_, MissionEntity);
  // player_managers_ is a std::map, so the managers are hashed sorted by number, whatever the
  // order in which they were added.
  for (const auto& [number, manager] : player_managers_) hash.Add(number, manager);
}

}  // namespace Vantor
