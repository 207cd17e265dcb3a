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

  /// For a uid without a row it logs an error and returns a buff without effect.
  const std::shared_ptr<const BuffInfo>& GetBuffInfo(std::string_view buff_uid);

  // Only for the authoritative simulation. `source`: the entity that gives the buff; empty if there
  // is none.

  /// Does nothing if the target is dead.
  void ApplyBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);
  void RemoveBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);

  /// Applies the entity's buffs of one kind to a value, such as its speed. The result may be
  /// negative.
  static int ApplyModifiers(BuffModifier kind, const Entity* entity, int base_value);

  // Apply the buffs of the attacker (`Damage`, `DamageRating`) and of the victim (`Defense`,
  // `DefenseRating`) to damage: never less than 0. Without `rng` all rolls succeed, and procs are
  // not reported to scripts. Either party may be null.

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
