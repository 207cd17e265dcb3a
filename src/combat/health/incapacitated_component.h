#pragma once

#include <array>

#include "combat/capabilities.h"
#include "core/collections/ref_count.h"
#include "entities/component_base.h"

namespace Vantor {

/// Keeps components of an entity disabled as long as there is a hold on them. Unlike a plain
/// `HookToDisable`, it can be queried, and observed by `IncapacitateStateChanged`.
class IncapacitatedComponent final : public CustomComponent<IncapacitatedComponent> {
 public:
  /// Adds or releases one hold.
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
