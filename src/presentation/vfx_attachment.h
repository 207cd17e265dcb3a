#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "entities/component_base.h"
#include "game/event_observers.h"
#include "presentation/vfx_manager.h"

namespace Vantor {

/// Where an effect hangs on an entity, and until when.
struct VFXPlace {
  /// A named point of the model. Where there is none, the effect hangs on the model itself.
  std::string Locator = {};
  std::string Key = {};
  bool RemainsOnDeath = true;
};

/// The visual effects that hang on an entity's model. They go back to the `VFXManager` when the
/// character dies, unless they are to remain, and at the latest when it is deactivated or
/// destroyed. Times are seconds on the screen.
class VFXAttachmentComponent final : public CustomComponent<VFXAttachmentComponent> {
 public:
  /// False, and nothing changes, when the key is taken.
  bool AttachVFX(const VFXObject& vfx, const VFXPlace& place);
  /// Without a key. A negative time never ends.
  void AttachTimedVFX(const VFXObject& vfx, std::string_view locator, float time);

  /// Hands the effect to the caller, if there is one.
  std::optional<VFXObject> DetachVFX(std::string_view key);
  /// Gives the effect back, which fades for so long. The key is free at once.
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

/// Hangs effects on entities by their names: when they are loaded, and if the entity still lives by
/// then. Where there is no `VFXManager` nothing happens. Nobody needs to step this.
class VFXAttachmentSystem {
 public:
  static void AttachVFX(std::string_view vfx_id, Entity& entity, VFXPlace place);
  static void AttachTimeVFX(std::string_view vfx_id, Entity& entity, std::string_view locator,
                            float time);
  /// For content, which also defines how long the effect still moves with the entity.
  static void DetachVFX(Entity& entity, std::string_view key, float detach_time,
                        float removal_time);
};

}  // namespace Vantor
