#pragma once

#include <array>

#include "combat/capabilities.h"
#include "core/collections/ref_count.h"
#include "entities/component_base.h"

namespace Vantor {

/// Disables capabilities of an entity. If several callers disable the same capability, all of them
/// must release it. Only the first disabling and the last release send `IncapacitateStateChanged`.
class IncapacitatedComponent final : public CustomComponent<IncapacitatedComponent> {
 public:
  /// Disables the capability if `should_set` is true; otherwise releases it once.
  void SetIncapacitate(Capability capability, bool should_set);
  bool IsIncapacitated(Capability capability) const {
    return holds_.at(static_cast<size_t>(capability)).GetCount() > 0;
  }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { holds_ = {}; }

  std::array<RefCount, CapabilityComponents::COUNT> holds_;
};

}  // namespace Vantor
