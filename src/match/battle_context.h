#pragma once

#include <functional>
#include <map>
#include <memory>
#include <memory_resource>
#include <unordered_map>
#include <vector>

#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

namespace TarvoShared {
struct CharacterData;
}

/// What a `BattleContext` stores about an entity, even after the entity has left the battle: its
/// shots and buffs still need to know how strong it was.
struct BattleEntityInfo {
  /// Null once the entity has left the battle.
  EntityHandle Entity;
};

struct BattleCharacterInfo : BattleEntityInfo {
  /// The character's data when its set-up finished; null before.
  std::shared_ptr<const TarvoShared::CharacterData> Data;
};

/// The participants of the battle in the simulation in which this is created. Characters and
/// dynamic objects are added and removed by the events of their loaders.
class BattleContext {
 public:
  BattleContext();

  // Call each of these only once for an entity. The first two throw if it is not a character.
  void AddCharacter(Entity& entity);
  /// To be called once it is known whether a player controls the character.
  void AddPlayerOrNpcCharacter(Entity& entity);
  void AddDynamicObject(Entity& entity);
  // Ignored if the entity has already left.
  void RemoveCharacter(const Entity& entity);
  void RemoveDynamicObject(const Entity& entity);

  /// Throws if the number is taken.
  void AddPlayerManager(int player_number, Entity& entity);
  void RemovePlayerManager(int player_number);

  /// Ends the battle. Destroys the player managers, then the NPCs, then the players' characters.
  void Unload(const std::function<void(Entity&)>& destroy_entity);

  // These also find entities that have left. Null if the battle never had such an entity.
  const BattleEntityInfo* GetEntityInfo(InstanceId id) const;
  const BattleCharacterInfo* GetCharacterInfo(InstanceId id) const;

  // These functions search the battle of the current simulation, if there is one.

  /// Null if there is no such entity, or if it has left.
  static Entity* FindEntity(InstanceId id);
  static const BattleCharacterInfo* FindCharacterInfo(InstanceId id);
  /// The character's rank, level and upgrades, also during its set-up.
  static const TarvoShared::CharacterData* FindCharacterData(InstanceId id);
  /// `slot`: such as `CharacterData::SLOT_ARMOR`. Logs a warning and returns 0 without data.
  static int GetPowerFor(InstanceId id, int slot);

  // The characters, in the order in which their set-up finished. Any call that sends an event may
  // change the lists. Access by index returns null outside of the range.
  const std::vector<EntityHandle>& GetPlayerCharacters() const { return player_characters_; }
  const std::vector<EntityHandle>& GetNonPlayerCharacters() const { return non_player_characters_; }
  int GetPlayerCharacterCount() const { return static_cast<int>(player_characters_.size()); }
  Entity* GetPlayerCharacter(int index) const { return GetAt(player_characters_, index); }
  int GetNPCCount() const { return static_cast<int>(non_player_characters_.size()); }
  Entity* GetNPC(int index) const { return GetAt(non_player_characters_, index); }

  /// Sorted by the players' numbers, which may have gaps.
  const std::map<int, EntityHandle>& GetPlayerManagers() const { return player_managers_; }
  int GetPlayerManagerCount() const;
  /// Null if there is none.
  Entity* GetPlayerManager(int player_number) const;

  /// Milliseconds of the mission's clock; -1 until that starts.
  int32_t GetBattleTime() const;

  void AddState(StateHash& hash) const;

  EntityHandle MissionEntity;

 private:
  static Entity* GetAt(const std::vector<EntityHandle>& characters, int index);

  // Keyed by instance id. Entries stay until the end of the battle.
  std::pmr::monotonic_buffer_resource memory_{16 * 1024};
  std::pmr::unordered_map<uint32_t, BattleCharacterInfo> characters_{&memory_};
  std::pmr::unordered_map<uint32_t, BattleEntityInfo> dynamic_objects_{&memory_};

  std::vector<EntityHandle> player_characters_;
  std::vector<EntityHandle> non_player_characters_;
  std::map<int, EntityHandle> player_managers_;
  bool is_unloaded_ = false;
  EventObservers events_;
};

}  // namespace Vantor
