#pragma once

#include <array>

#include "combat/capabilities.h"
#include "core/collections/ref_count.h"
#include "core/logging/debug.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_id.h"
#include "platform/scenes/type.h"

namespace Vantor {

/// Keeps components of an entity disabled for as long as anybody holds them so. Unlike a plain
/// `HookToDisable`, others can ask for it, and hear of it by `IncapacitateStateChanged`.
class IncapacitatedComponent final : public CustomComponent<IncapacitatedComponent> {
 public:
  /// Takes or gives up one hold.
  template <class T>
  void SetIncapacitate(bool should_set) {
    if (!IsAttached()) return;
    RefCount& holds = holds_[GetPlace<T>()];
    if (!should_set && holds.GetCount() == 0) {
      Debug::LogWarningFormat("Incapacitate RefCount Released Too Many Times: {0}",
                              Type::Of<T>().GetShortName());
      return;
    }
    if (should_set ? holds.AddRef() > 1 : holds.Release() > 0) return;

    const Presence presence(*this);
    if (T* component = GetAttachedEntity()->Get<T>()) {
      should_set ? component->HookToDisable() : component->UnhookToEnable();
    }
    if (presence) SendEvent(EventId::IncapacitateStateChanged);
  }

  template <class T>
  bool IsIncapacitated() const {
    return holds_[GetPlace<T>()].GetCount() > 0;
  }

 private:
  template <class T>
  static constexpr size_t GetPlace() {
    constexpr int kPlace = CapabilityComponents::Find<T>();
    static_assert(kPlace < CapabilityComponents::COUNT, "this component cannot be incapacitated");
    return kPlace;
  }

  void AddState(StateHash& hash) const override {
    for (const RefCount& holds : holds_) hash.Add(holds.GetCount());
  }
  void OnDetached(Entity&) override { holds_ = {}; }

  std::array<RefCount, CapabilityComponents::COUNT> holds_;
};

}  // namespace Vantor
