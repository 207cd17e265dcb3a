#include "combat/buffs/buff_sim_component.h"

#include <algorithm>
#include <memory_resource>

#include "combat/timelines/timeline_sim_manager.h"
#include "core/logging/debug.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "match/battle_network_context.h"
#include "network/replication/network_utils.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {
namespace {

bool ShareATag(BuffInfo::Texts a, BuffInfo::Texts b) {
  return std::ranges::find_first_of(a, b) != a.end();
}

bool IsFrom(const Buff& buff, InstanceId source_or_any, std::string_view buff_uid) {
  return (source_or_any.IsEmpty() || buff.GetSourceInstanceId() == source_or_any) &&
         buff.GetInfo().Uid == buff_uid;
}

void SendBuffUpdate(BuffUpdateType type, const Buff& buff, Entity& owner) {
  BuffUpdateInfo update;
  update.UpdateType = type;
  update.SourceInstanceId = buff.GetSourceInstanceId();
  update.Target = &owner;
  update.NumStacks = buff.GetStackSize();
  update.IsActive = buff.IsActive();
  update.Duration = buff.GetDuration();
  update.RemainingTime = buff.GetRemainingTime();
  update.Info = &buff.GetInfo();
  SendSimEvent(EventId::BuffUpdated, update);
}

}  // namespace

void BuffSimComponent::VisitBuffs(auto&& visit) {
  Passes::Pass pass(passes_, static_cast<int>(buffs_.size()));
  for (; pass.Cursor.IsActive(); pass.Cursor.Next()) {
    visit(std::shared_ptr(buffs_[pass.Cursor.GetIndex()]));
  }
}

void BuffSimComponent::AddBuffStack(InstanceId source,
                                    const std::shared_ptr<const BuffInfo>& info) {
  if (is_cleaning_up_) return;
  // A client applies every buff that the server sends, without checking these conditions itself.
  const bool decides = NetworkUtils::IsAuthoritativeSim();
  if (decides && (IsBuffRestricted(*info) || IsBuffPrevented(*info))) return;
  Entity& owner = *GetAttachedEntity();
  std::shared_ptr<Buff> buff = FindBuff(source, info->Uid);
  const bool is_new = !buff;
  if (is_new) buff = CreateBuff(source, info);
  const uint32_t stacks_before = buff->GetStackSize();

  // The change is recorded before the stack is added, because adding it may remove other buffs.
  // Peers apply all changes in the order in which they were recorded.
  AddToChangelist(BuffNetworkType::AddStack, *buff);
  // Each of the following steps may remove the buff again or destroy the entity.
  buff->AddStack(owner);
  if (decides && Contains(buff)) RemoveBuffsCanceledBy(*info);
  if (Contains(buff) && !info->ApplyTimeline.empty()) {
    GameService::GetSim().TimelineManager->TriggerTimelineAction(owner, info->ApplyTimeline);
  }
  if (Contains(buff)) NotifyScript(*buff, is_new);
  if (Contains(buff)) {
    SendBuffUpdate(buff->GetStackSize() > stacks_before ? BuffUpdateType::AppliedAndAddedStack
                                                        : BuffUpdateType::Applied,
                   *buff, owner);
  }
  // A periodic effect without an initial delay happens immediately.
  if (Contains(buff)) Update(0);
}

void BuffSimComponent::RemoveBuffStack(InstanceId source, std::string_view buff_uid) {
  const std::shared_ptr<Buff> buff = FindToRemove("stack", source, buff_uid);
  if (!buff) return;
  AddToChangelist(BuffNetworkType::RemoveStack, *buff);
  buff->RemoveStack(*GetAttachedEntity());
}

void BuffSimComponent::RemoveBuff(InstanceId source, std::string_view buff_uid) {
  Remove(FindToRemove("buff", source, buff_uid));
}

void BuffSimComponent::Update(uint32_t dt) {
  if (buffs_.empty()) {
    top_status_effect_ = 0;
    return;
  }
  VisitBuffs([&](const std::shared_ptr<Buff>& buff) {
    const bool is_over = buff->ProcessBuff(*GetAttachedEntity(), dt);
    if (is_over && NetworkUtils::IsAuthoritativeSim()) Remove(buff);
  });
  top_status_effect_ = 0;
  for (const auto& buff : buffs_) {
    if (!buff->IsActive()) continue;
    top_status_effect_ = std::max(top_status_effect_, buff->GetInfo().StatusEffect);
  }
}

void BuffSimComponent::SendProcEvents() {
  VisitBuffs([&](const std::shared_ptr<Buff>& buff) {
    // `ProcEventInfo` is cleared before the script is called. Otherwise a script that deals damage
    // would be called for the same hit again and again.
    std::optional<BuffProcEventInfo> proc = std::exchange(buff->ProcEventInfo, std::nullopt);
    auto* scripts = GetAttachedEntity()->Get<ScriptComponent>();
    if (!proc || !buff->IsActive() || !scripts || buff->GetScriptKey().empty()) return;
    scripts->SendInternalScriptEvent(buff->GetScriptKey(), InternalScriptEventId::BuffProcced,
                                     &*proc);
  });
}

const Buff* BuffSimComponent::GetBuff(InstanceId source, std::string_view buff_uid) const {
  const auto found = std::ranges::find_if(
      buffs_, [&](const auto& buff) { return IsFrom(*buff, source, buff_uid); });
  return found == buffs_.end() ? nullptr : found->get();
}

uint32_t BuffSimComponent::GetTotalStacks(InstanceId source, std::string_view buff_uid) const {
  uint32_t total = 0;
  for (const auto& buff : buffs_) {
    if (IsFrom(*buff, source, buff_uid)) total += buff->GetStackSize();
  }
  return total;
}

bool BuffSimComponent::IsBuffRestricted(const BuffInfo& info) const {
  return !EntityTagUtils::HasAllTags(*GetAttachedEntity(), info.ApplyRestrictions);
}

bool BuffSimComponent::IsBuffPrevented(const BuffInfo& info) const {
  return std::ranges::any_of(buffs_, [&](const auto& buff) {
    return buff->IsActive() && ShareATag(buff->GetInfo().PreventTags, info.Tags);
  });
}

std::shared_ptr<Buff> BuffSimComponent::FindBuff(InstanceId source,
                                                 std::string_view buff_uid) const {
  const auto found = std::ranges::find_if(buffs_, [&](const auto& buff) {
    return buff->GetSourceInstanceId() == source && buff->GetInfo().Uid == buff_uid;
  });
  return found == buffs_.end() ? nullptr : *found;
}

std::shared_ptr<Buff> BuffSimComponent::FindToRemove(std::string_view what, InstanceId source,
                                                     std::string_view buff_uid) const {
  std::shared_ptr<Buff> buff = FindBuff(source, buff_uid);
  // A missing buff is an error, except while this component is being removed from its entity.
  if (!buff && !is_cleaning_up_) {
    Debug::LogErrorFormat(
        "isServer:{0} Unable to remove a {4} from entity:{1}, sourceId:{2} buffId:{3} - doesn't "
        "exist!",
        Service::GetSim().IsServer(), GetAttachedEntity()->ToText(), source.ToText(), buff_uid,
        what);
  }
  return buff;
}

bool BuffSimComponent::Contains(const std::shared_ptr<Buff>& buff) const {
  return std::ranges::find(buffs_, buff) != buffs_.end();
}

std::shared_ptr<Buff> BuffSimComponent::CreateBuff(InstanceId source,
                                                   const std::shared_ptr<const BuffInfo>& info) {
  // Buffs are created very often, so their memory is reused. The pool is never destroyed, because
  // some buffs live until the end of the process.
  static auto& memory = *new std::pmr::unsynchronized_pool_resource;
  std::shared_ptr<Buff> buff =
      std::allocate_shared<Buff>(std::pmr::polymorphic_allocator<Buff>(&memory), source,
                                 GetAttachedEntity()->GetInstanceId(), info);
  const auto place = std::ranges::find_if(buffs_, [&](const auto& other) {
    return other->GetInfo().ApplyValueAs >= info->ApplyValueAs;
  });
  const auto index = static_cast<int>(place - buffs_.begin());
  buffs_.insert(place, buff);
  passes_.OnInsert(index);
  return buff;
}

void BuffSimComponent::RemoveBuffsCanceledBy(const BuffInfo& info) {
  VisitBuffs([&](const std::shared_ptr<Buff>& buff) {
    const BuffInfo& other = buff->GetInfo();
    if (buff->IsActive() && ShareATag(other.Tags, info.CancelTags) && other.Uid != info.Uid) {
      Remove(buff);
    }
  });
}

void BuffSimComponent::Remove(const std::shared_ptr<Buff>& buff) {
  if (!Contains(buff)) return;
  Entity& owner = *GetAttachedEntity();
  // The buff stays in `buffs_` until its stacks are cleared. If an event observer destroys the
  // entity meanwhile, only the buffs in `buffs_` are cleaned up.
  buff->ClearStacks(owner);
  const auto place = std::ranges::find(buffs_, buff);
  // An observer may have removed the buff already, or may have added a new stack to keep the buff.
  if (place == buffs_.end() || buff->IsActive()) return;
  passes_.OnRemove(static_cast<int>(place - buffs_.begin()));
  buffs_.erase(place);
  AddToChangelist(BuffNetworkType::RemoveBuff, *buff);

  const InstanceId life = owner.GetInstanceId();
  ScriptSimLoader* loader = GameService::GetSim().ScriptLoader.Get();
  if (loader && !buff->GetScriptKey().empty()) loader->UnloadScript(owner, buff->GetScriptKey());
  if (IsAttached() && owner.GetInstanceId() == life) {
    SendBuffUpdate(BuffUpdateType::Removed, *buff, owner);
  }
}

void BuffSimComponent::SetTagGranted(std::string_view tag, bool is_granted) {
  Entity& owner = *GetAttachedEntity();
  auto granted = std::ranges::find(granted_tags_, tag, &GrantedTag::Tag);
  if (granted == granted_tags_.end()) granted = granted_tags_.insert(granted, {tag});
  if (is_granted) {
    if (++granted->Count == 1) EntityTagUtils::AddTag(owner, tag);
  } else if (--granted->Count == 0 && owner.Has<TagSimComponent>()) {
    EntityTagUtils::RemoveTag(owner, tag);
  }
}

void BuffSimComponent::NotifyScript(const Buff& buff, bool is_new) const {
  if (buff.GetScriptKey().empty()) return;
  Entity& owner = *GetAttachedEntity();
  Entity* source = BattleContext::FindEntity(buff.GetSourceInstanceId());
  if (is_new) {
    // No event is sent for a buff's first stack, since the script hasn't started yet. The script
    // handles this stack when it starts.
    if (ScriptSimLoader* loader = GameService::GetSim().ScriptLoader.Get()) {
      loader->LoadScript(owner, buff.GetScriptKey(), buff.GetInfo().ApplyScriptId, true,
                         {.Param = source});
    }
  } else if (auto* scripts = owner.Get<ScriptComponent>()) {
    scripts->SendInternalScriptEvent(buff.GetScriptKey(), InternalScriptEventId::BuffApplied,
                                     source);
  }
}

void BuffSimComponent::AddToChangelist(BuffNetworkType type, const Buff& buff) {
  version_++;
  if (!keeps_changelist_) return;
  const BattleNetworkContext& network = *GameService::GetSim().BattleNetworkContext;
  const InstanceId source = buff.GetSourceInstanceId();
  changelist_.push_back({type, source.IsEmpty() ? 0 : network.GetCorrespondingNetId(source),
                         static_cast<uint32_t>(buff.GetInfo().NetworkIndex)});
}

void BuffSimComponent::AddState(StateHash& hash) const {
  hash.Add(buffs_.size(), top_status_effect_, version_);
  for (const auto& buff : buffs_) hash.Add(*buff);
}

void BuffSimComponent::OnDetached(Entity&) {
  is_cleaning_up_ = true;
  keeps_changelist_ = false;
  VisitBuffs([&](const std::shared_ptr<Buff>& buff) { Remove(buff); });
  is_cleaning_up_ = false;
  granted_tags_.clear();
  changelist_.clear();
  top_status_effect_ = 0;
  version_ = 0;
}

}  // namespace Vantor
