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

/// Adds and removes the buffs of one simulation, and applies their modifiers to values.
class BuffController {
 public:
  using Tags = std::span<const std::string_view>;

  /// Creates the controller of the current simulation.
  BuffController();
  ~BuffController();

  /// For an unknown uid, logs an error once, and returns a buff without effect.
  const std::shared_ptr<const BuffInfo>& GetBuffInfo(std::string_view buff_uid);

  // The following two functions only have an effect in the authoritative simulation. `source`: the
  // entity that causes the buff; empty if there is none.

  /// Does nothing if the target is dead.
  void ApplyBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);
  void RemoveBuffStack(InstanceId source, Entity& target, std::string_view buff_uid);

  /// Applies the entity's buffs of one kind to a value, such as its speed. The result may be
  /// negative.
  static int ApplyModifiers(BuffModifier kind, const Entity* entity, int base_value);

  // These functions apply buffs to damage. The first one applies the attacker's buffs; `kind` is
  // `Damage` or `DamageRating`. The second one applies the victim's buffs; `kind` is `Defense` or
  // `DefenseRating`. Both entities may be null.
  //
  // `rng` decides whether a buff with a chance below 100 % affects the hit. If it is null, chances
  // are ignored, and no scripts are notified.

  static int ApplyDamageBuffModifiers(BuffModifier kind, const Entity* source, const Entity* target,
                                      Tags tags, int damage, SimRand* rng);
  static int ApplyDefenseBuffModifiers(BuffModifier kind, const Entity* source,
                                       const Entity* target, Tags tags, int damage, SimRand* rng);
  /// If buffs of the entity have changed the damage of a hit, notifies their scripts. These scripts
  /// may destroy the entity.
  static void CheckForOnProcEvents(Entity* entity);

 private:
  /// The maximum length of a chain in which tags and buffs grant each other.
  static constexpr int MAX_NESTED_TAGS = 32;
  using ChangeStack = void (BuffController::*)(InstanceId source, Entity& target,
                                               std::string_view buff_uid);

  /// Called when an entity gets or loses a tag. Adds or removes the buffs that the content lists
  /// for this tag.
  EatResponse FollowTag(const TagEventInfo& info, ChangeStack change_stack);

  TextMap<std::shared_ptr<const BuffInfo>> cached_info_;
  EventObservers events_;
  int nested_tags_ = 0;
};

}  // namespace Vantor
