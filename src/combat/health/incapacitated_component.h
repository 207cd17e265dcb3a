#pragma once

#include <array>

#include "combat/capabilities.h"
#include "core/collections/ref_count.h"
#include "entities/component_base.h"

namespace Vantor {

/// Keeps components of an entity disabled for as long as anybody holds them so. Unlike a plain
/// `HookToDisable`, others can ask for it, and hear of it by `IncapacitateStateChanged`.
class IncapacitatedComponent final : public CustomComponent<IncapacitatedComponent> {
 public:
  /// Takes or gives up one hold.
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
