#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "content/schema/combat_words.h"
#include "core/collections/text_map.h"
#include "entities/entity.h"
#include "game/event_observers.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

struct BuffInfo;
struct TagEventInfo;

/// Gives and takes the buffs of one simulation, and says what they make of numbers.
class BuffController {
 public:
  using Tags = std::span<const std::string_view>;

  /// For the current simulation.
  BuffController();
  ~BuffController();

  /// For a uid without a row it does nothing, which is an error in the log.
  const std::shared_ptr<const BuffInfo>& GetBuffInfo(std::string_view buff_uid);

  // Only in the simulation that decides. `source`: who the buff comes from; empty for nobody.

  /// Nothing happens to the dead.
  void ApplyBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);
  void RemoveBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);

  /// What the entity's buffs of one kind make of a value, such as its speed. It may be below 0.
  static int ApplyModifiers(BuffModifier kind, const Entity* entity, int base_value);

  // What the buffs of the attacker (`Damage`, `DamageRating`) and of the one who is hit (`Defense`,
  // `DefenseRating`) make of a blow: never less than 0. Without `rng` none of them fails its roll,
  // and none has a proc to tell. Either party may be null.

  static int ApplyDamageBuffModifiers(BuffModifier kind, const Entity* source, const Entity* target,
                                      Tags tags, int damage, SimRand* rng);
  static int ApplyDefenseBuffModifiers(BuffModifier kind, const Entity* source,
                                       const Entity* target, Tags tags, int damage, SimRand* rng);
  /// Tells the scripts of the buffs that have worked on a blow. They may do anything.
  static void CheckForOnProcEvents(Entity* entity);

 private:
  using ChangeStack = void (BuffController::*)(InstanceId source, Entity& target,
                                               std::string_view buff_uid);

  /// Changes the buffs that come and go with a tag.
  EatResponse FollowTag(const TagEventInfo& info, ChangeStack change_stack);

  TextMap<std::shared_ptr<const BuffInfo>> cached_info_;
  EventObservers events_;
};

}  // namespace Vantor
