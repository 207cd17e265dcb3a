#include "presentation/vfx_attachment.h"

#include <algorithm>

#include "combat/entity_utils.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/time/timer_manager.h"
#include "entities/characters/model_locator_component.h"
#include "game/game_service.h"

namespace Vantor {
namespace {

void Return(const VFXObject& vfx, float removal_time = 0) {
  VFXManager* manager = GameService::GetView().VFXManager.Get();
  if (manager) manager->ReturnVFX(vfx.VFXHandle, removal_time);
}

ViewTimerManager& GetTimers() { return Service::GetView().GetViewTimers(); }

/// Loads the effect and passes it to `attach`, unless the entity is destroyed by then.
template <class Attach>
void LoadFor(Entity& entity, std::string_view vfx_id, Attach&& attach) {
  VFXManager* manager = GameService::GetView().VFXManager.Get();
  if (!manager) return;
  manager->GetVFX(vfx_id, [handle = EntityHandle(&entity),
                           attach = std::forward<Attach>(attach)](const VFXObject& vfx) {
    Entity* owner = handle.Get();
    if (!owner || !attach(owner->GetOrAttach<VFXAttachmentComponent>(), vfx)) Return(vfx);
  });
}

}  // namespace

bool VFXAttachmentComponent::AttachVFX(const VFXObject& vfx, const VFXPlace& place) {
  if (std::ranges::find(attachments_, place.Key, &Attachment::Key) != attachments_.end()) {
    return false;
  }
  attachments_.push_back({place.Key, vfx, place.RemainsOnDeath});
  HangOnModel(vfx, place.Locator);
  return true;
}

void VFXAttachmentComponent::AttachTimedVFX(const VFXObject& vfx, std::string_view locator,
                                            float time) {
  KeepFor(vfx, time);
  HangOnModel(vfx, locator);
}

std::optional<VFXObject> VFXAttachmentComponent::DetachVFX(std::string_view key) {
  const auto attachment = std::ranges::find(attachments_, key, &Attachment::Key);
  if (attachment == attachments_.end()) return std::nullopt;
  const VFXObject vfx = attachment->Vfx;
  attachments_.erase(attachment);
  return vfx;
}

void VFXAttachmentComponent::RemoveVFX(std::string_view key, float removal_time) {
  const std::optional<VFXObject> vfx = DetachVFX(key);
  if (!vfx) return;
  // The effect is still attached to the model, and must not be destroyed with it.
  if (removal_time > 0) KeepFor(*vfx, removal_time);
  Return(*vfx, removal_time);
}

void VFXAttachmentComponent::HangOnModel(const VFXObject& vfx, std::string_view locator) const {
  const auto* locators = GetAttachedEntity()->Get<ModelLocatorComponent>();
  Ref<SceneObject> parent = locators ? locators->Get(locator) : nullptr;
  if (!parent) parent = EntityUtils::GetEntitySceneObject(*GetAttachedEntity());
  if (!parent || !vfx.VfxSceneObject) return;
  const Ref<SceneObject>& object = vfx.VfxSceneObject;
  object->SetActive(false);
  object->SetParent(parent, Keep::Local);
  object->SetLocalPosition({});
  object->SetLocalRotation({});
  object->SetActive(true);
}

void VFXAttachmentComponent::KeepFor(const VFXObject& vfx, float time) {
  const uint32_t timer_id =
      time < 0 ? TimerId::INVALID
               : GetTimers().CreateViewTimer(time, false, [this](uint32_t id) { OnTimeOver(id); });
  timed_attachments_.push_back({vfx, timer_id});
}

void VFXAttachmentComponent::OnTimeOver(uint32_t timer_id) {
  const auto attachment =
      std::ranges::find(timed_attachments_, timer_id, &TimedAttachment::TimerId);
  const VFXObject vfx = attachment->Vfx;
  timed_attachments_.erase(attachment);
  Return(vfx);
}

void VFXAttachmentComponent::ReturnOnDeath() {
  std::erase_if(attachments_, [](const Attachment& attachment) {
    if (!attachment.RemainsOnDeath) Return(attachment.Vfx);
    return !attachment.RemainsOnDeath;
  });
}

void VFXAttachmentComponent::ReturnAll() {
  for (const Attachment& attachment : attachments_) Return(attachment.Vfx);
  attachments_.clear();
  for (const TimedAttachment& attachment : timed_attachments_) {
    GetTimers().KillViewTimer(attachment.TimerId);
    Return(attachment.Vfx);
  }
  timed_attachments_.clear();
}

void VFXAttachmentComponent::OnAttached(Entity&) {
  events_.OnSim(EventId::CharacterDeathTriggered, [this](const Entity& character) {
    if (&character == GetAttachedEntity()) ReturnOnDeath();
  });
  for (const EventId id : {EventId::CharacterDeactivated, EventId::CharacterDestroyed}) {
    events_.OnSim(id, [this](const Entity& character) {
      if (&character == GetAttachedEntity()) ReturnAll();
    });
  }
}

void VFXAttachmentComponent::OnDetached(Entity&) {
  ReturnAll();
  events_.Clear();
}

void VFXAttachmentSystem::AttachVFX(std::string_view vfx_id, Entity& entity, VFXPlace place) {
  LoadFor(entity, vfx_id, [place = std::move(place)](auto& attachments, const VFXObject& vfx) {
    return attachments.AttachVFX(vfx, place);
  });
}

void VFXAttachmentSystem::AttachTimeVFX(std::string_view vfx_id, Entity& entity,
                                        std::string_view locator, float time) {
  LoadFor(entity, vfx_id, [locator = std::string(locator), time](auto& attachments, auto& vfx) {
    attachments.AttachTimedVFX(vfx, locator, time);
    return true;
  });
}

void VFXAttachmentSystem::DetachVFX(Entity& entity, std::string_view key, float detach_time,
                                    float removal_time) {
  auto* attachments = entity.Get<VFXAttachmentComponent>();
  if (!attachments) return;
  if (detach_time > removal_time) {
    Debug::LogErrorFormat(
        "Removal Time cannot be smaller than Detach Time for key:{0} detach:{1} removal:{2}", key,
        detach_time, removal_time);
  }
  attachments->RemoveVFX(key, std::max(detach_time, removal_time));
}

}  // namespace Vantor
