#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "entities/component_base.h"
#include "game/event_observers.h"
#include "presentation/vfx_manager.h"

namespace Vantor {

/// How an effect is attached to an entity.
struct VFXPlace {
  /// A named point of the model. If there is none, the effect is attached to the model itself.
  std::string Locator = {};
  std::string Key = {};
  bool RemainsOnDeath = true;
};

/// The visual effects that are attached to an entity's model. They return to the `VFXManager` when
/// the character dies, except timed ones and those with `RemainsOnDeath`, and at the latest when it
/// is deactivated or destroyed. Times are seconds of view time.
class VFXAttachmentComponent final : public CustomComponent<VFXAttachmentComponent> {
 public:
  /// False, and nothing changes, if the key is in use.
  bool AttachVFX(const VFXObject& vfx, const VFXPlace& place);
  /// Attaches an effect without a key for `time` seconds; without a limit if that is negative.
  void AttachTimedVFX(const VFXObject& vfx, std::string_view locator, float time);

  /// The caller must return the effect to the `VFXManager`. Empty if no effect has this key.
  std::optional<VFXObject> DetachVFX(std::string_view key);
  /// Lets the effect fade on the model for `removal_time` seconds, and returns it to the
  /// `VFXManager`. The key is free at once.
  void RemoveVFX(std::string_view key, float removal_time);

 private:
  struct Attachment {
    std::string Key;
    VFXObject Vfx;
    bool RemainsOnDeath;
  };
  /// An effect without a key.
  struct TimedAttachment {
    VFXObject Vfx;
    uint32_t TimerId;
  };

  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  void HangOnModel(const VFXObject& vfx, std::string_view locator) const;
  void KeepFor(const VFXObject& vfx, float time);
  void OnTimeOver(uint32_t timer_id);
  void ReturnOnDeath();
  void ReturnAll();

  std::vector<Attachment> attachments_;
  std::vector<TimedAttachment> timed_attachments_;
  EventObservers events_;
};

/// Loads effects by their assets' names and attaches them to entities, unless the entity is
/// destroyed by then. Does nothing without a `VFXManager`. Unlike other systems, it isn't stepped.
class VFXAttachmentSystem {
 public:
  static void AttachVFX(std::string_view vfx_id, Entity& entity, VFXPlace place);
  static void AttachTimeVFX(std::string_view vfx_id, Entity& entity, std::string_view locator,
                            float time);
  /// Lets the effect fade on the entity for the longer of `detach_time` and `removal_time`.
  static void DetachVFX(Entity& entity, std::string_view key, float detach_time,
                        float removal_time);
};

}  // namespace Vantor
