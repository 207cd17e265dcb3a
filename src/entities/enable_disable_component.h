#pragma once

#include "core/collections/ref_count.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_id.h"

namespace Vantor {

/// A component that can be disabled. Each `HookToDisable` needs an `UnhookToEnable`, unless the
/// component is detached first.
class IEnableDisableComponent {
 public:
  virtual bool IsEnabled() const = 0;
  virtual void HookToDisable() = 0;
  virtual void UnhookToEnable() = 0;

 protected:
  ~IEnableDisableComponent() = default;
};

/// Base of a component family that can be disabled. Sends `enabled_or_disabled` when hooking or
/// unhooking changes `IsEnabled`.
template <class T, EventId enabled_or_disabled>
class EnableDisableComponent : public CustomComponent<T>, public IEnableDisableComponent {
 public:
  /// Overrides may add conditions.
  bool IsEnabled() const override { return disable_count_.GetCount() == 0; }
  void HookToDisable() final {
    const bool was_enabled = IsEnabled();
    disable_count_.AddRef();
    if (!was_enabled) return;
    const Presence presence(static_cast<const T&>(*this));
    OnDisabled();
    if (presence) this->SendEvent(enabled_or_disabled);
  }
  void UnhookToEnable() final {
    if (disable_count_.GetCount() == 0) return;
    disable_count_.Release();
    if (IsEnabled()) this->SendEvent(enabled_or_disabled);
  }

 protected:
  // Overrides must call these.

  void AddState(StateHash& hash) const override { hash.Add(disable_count_.GetCount()); }
  void OnDetached(Entity&) override { disable_count_.Reset(); }

 private:
  /// Called before `enabled_or_disabled` is sent.
  virtual void OnDisabled() {}

  RefCount disable_count_;
};

}  // namespace Vantor
