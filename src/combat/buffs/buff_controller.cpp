/*
 * Passes stack changes to the target's `BuffSimComponent` and folds active buffs into numbers such
 * as damage or speed. Stack changes come from direct calls or from tag events; both take the same
 * two functions, which do nothing outside the authoritative simulation. The modifier functions are
 * static and use no controller state: each buff works on the result of the one before it. If they
 * are given a random generator, they also record the hit in each buff that takes part, and
 * `CheckForOnProcEvents` has these records sent to the scripts afterwards.
 */
#include "combat/buffs/buff_controller.h"

#include <algorithm>

#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/tag_sim_component.h"
#include "network/replication/network_utils.h"
#include "platform/system/nesting.h"

namespace Vantor {
namespace {

/// Calls `visit` for each of the owner's active buffs of one kind. `visit` must not add or remove
/// buffs.
void VisitBuffsOfKind(BuffModifier kind, const Entity* owner, auto&& visit) {
  const auto* buffs = owner ? owner->Get<BuffSimComponent>() : nullptr;
  if (!buffs) return;
  for (const std::shared_ptr<Buff>& buff : buffs->GetBuffs()) {
    // A buff without stacks can still be in the list, for example while it is being removed.
    if (buff->GetInfo().Modifier == kind && buff->IsActive()) visit(*buff);
  }
}

struct BuffedBlow {
  const Entity* Attacker;
  const Entity* Defender;
  BuffController::Tags Tags;
  SimRand* Rng;
};

// `owner` has the buffs and `other` is its opponent, whichever of them attacks. Without an owner
// the damage is returned as it is, even if it is negative.
int FoldIntoBlow(BuffModifier kind, const Entity* owner, const Entity* other,
                 const BuffedBlow& blow, int damage) {
  if (!owner) return damage;
  VisitBuffsOfKind(kind, owner, [&](Buff& buff) {
    // The tags are checked before the roll, so a buff that can't affect this hit takes no number
    // from the random sequence.
    if (!buff.AreAllTagsValidated(other, blow.Tags)) return;
    if (blow.Rng) {
      if (!buff.RollForProc(*blow.Rng)) return;
      // Replaces the record of an earlier hit that hasn't been sent yet.
      buff.ProcEventInfo.emplace(EntityUtils::GetInstanceId(blow.Attacker),
                                 EntityUtils::GetInstanceId(blow.Defender));
    }
    damage = buff.ApplyBuffModifier(damage, 0);
  });
  // The limit is applied once, after all buffs. If one buff takes 10 down to -5 and the next adds
  // 20, the result is 15, not 20.
  return std::max(damage, 0);
}

/// Returns the component with the target's buffs. Returns null in a simulation that isn't
/// authoritative. If the target can't have buffs, logs an error and returns null.
BuffSimComponent* GetBuffsToChange(const Entity& target, std::string_view complaint) {
  if (!NetworkUtils::IsAuthoritativeSim()) return nullptr;
  auto* buffs = target.Get<BuffSimComponent>();
  if (!buffs) Debug::LogErrorFormat(complaint, target.ToText());
  return buffs;
}

}  // namespace

BuffController::BuffController() {
  // Some tags give buffs to their entities. This observer has the highest priority, so it changes
  // the buffs before other observers are notified of the tag.
  const auto follow = [this](EventId id, ChangeStack change_stack) {
    events_.OnSim(
        id,
        [this, change_stack](const TagEventInfo& info) { return FollowTag(info, change_stack); },
        EventPriority::BeforeDefault);
  };
  follow(EventId::TagAdded, &BuffController::ApplyBuffStack);
  follow(EventId::TagRemoved, &BuffController::RemoveBuffStack);
}

BuffController::~BuffController() = default;

EatResponse BuffController::FollowTag(const TagEventInfo& info, ChangeStack change_stack) {
  // Each stack change may run observers that destroy the entity, so the handle is tested again
  // before each buff and at the end.
  const EntityHandle entity(info.Target);
  const Nesting nesting(nested_tags_);
  const auto effects =
      Service::GetContentDatabase().GetStringArray(info.Tag, TagsColumnId::BuffEffects);
  // A buff that grants a tag leads back here through the tag's event, one level deeper. A tag
  // without buffs can't continue the chain, so it passes at any depth.
  if (nested_tags_ > MAX_NESTED_TAGS && !effects.empty()) {
    Debug::LogErrorFormat(
        "BuffEffects of {0} in Tags: buffs and tags grant each other more than {1} times", info.Tag,
        MAX_NESTED_TAGS);
    return EatResponse::NotEaten;
  }
  for (const std::string_view buff : effects) {
    // The empty source is part of the buff's identity: losing the tag finds the same buff that
    // gaining it created.
    if (entity) (this->*change_stack)({}, *entity.Get(), buff);
  }
  // If the entity was destroyed, no further observers receive the event.
  return entity ? EatResponse::NotEaten : EatResponse::Eaten;
}

const std::shared_ptr<const BuffInfo>& BuffController::GetBuffInfo(std::string_view buff_uid) {
  const auto known = cached_info_.find(buff_uid);
  if (known != cached_info_.end()) return known->second;
  // An unknown uid is cached too, which is why its error is logged only once.
  return cached_info_.emplace(buff_uid, std::make_shared<BuffInfo>(buff_uid)).first->second;
}

void BuffController::ApplyBuffStack(InstanceId source, Entity& target, std::string_view buff_uid) {
  auto* buffs = GetBuffsToChange(target, "Unable to apply buff. Invalid entity {0}");
  // Only adding requires a living target. Stacks can still be removed from a dead one.
  if (!buffs || !target.Is(&HealthSimComponent::IsAlive)) return;
  buffs->AddBuffStack(source, GetBuffInfo(buff_uid));
}

void BuffController::RemoveBuffStack(InstanceId source, Entity& target, std::string_view buff_uid) {
  auto* buffs = GetBuffsToChange(target, "Unable to remove buff. Invalid entity {0}");
  if (buffs) buffs->RemoveBuffStack(source, GetBuffInfo(buff_uid)->Uid);
}

int BuffController::ApplyModifiers(BuffModifier kind, const Entity* entity, int base_value) {
  int value = base_value;
  // `base_value` serves as the maximum for each buff, so percentages refer to the unmodified value
  // while the changes add up in `value`. Neither tags nor chances are checked here.
  VisitBuffsOfKind(kind, entity,
                   [&](const Buff& buff) { value = buff.ApplyBuffModifier(value, base_value); });
  return value;
}

int BuffController::ApplyDamageBuffModifiers(BuffModifier kind, const Entity* source,
                                             const Entity* target, Tags tags, int damage,
                                             SimRand* rng) {
  return FoldIntoBlow(kind, source, target, {source, target, tags, rng}, damage);
}

int BuffController::ApplyDefenseBuffModifiers(BuffModifier kind, const Entity* source,
                                              const Entity* target, Tags tags, int damage,
                                              SimRand* rng) {
  // The victim owns the buffs here, so their validators look at the attacker. The blow itself
  // keeps the roles, so that scripts are told the right attacker.
  return FoldIntoBlow(kind, target, source, {source, target, tags, rng}, damage);
}

void BuffController::CheckForOnProcEvents(Entity* entity) {
  if (auto* buffs = entity ? entity->Get<BuffSimComponent>() : nullptr) buffs->SendProcEvents();
}

}  // namespace Vantor
