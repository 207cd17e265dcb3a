#pragma once

#include "core/collections/ref_count.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_id.h"

namespace Vantor {

/// Base of a component family that others can switch off. Whoever does so switches it on again, as
/// long as the entity lives. `enabled_or_disabled` is sent whenever that makes a difference.
template <class T, EventId enabled_or_disabled>
class EnableDisableComponent : public CustomComponent<T> {
 public:
  bool IsEnabled() const { return disable_count_.GetCount() == 0; }
  void HookToDisable() {
    const bool was_enabled = GetSelf().IsEnabled();
    disable_count_.AddRef();
    if (!was_enabled) return;
    const Presence presence(GetSelf());
    OnDisabled();
    if (presence) this->SendEvent(enabled_or_disabled);
  }
  void UnhookToEnable() {
    if (IsEnabled()) return;
    disable_count_.Release();
    if (GetSelf().IsEnabled()) this->SendEvent(enabled_or_disabled);
  }

 protected:
  // To be called by those who override them.

  void AddState(StateHash& hash) const override { hash.Add(disable_count_.GetCount()); }
  void OnDetached(Entity&) override { disable_count_.Reset(); }

 private:
  /// Before others hear of it.
  virtual void OnDisabled() {}
  /// `T` may hide `IsEnabled` by one that asks for more.
  const T& GetSelf() const { return static_cast<const T&>(*this); }

  RefCount disable_count_;
};

}  // namespace Vantor
