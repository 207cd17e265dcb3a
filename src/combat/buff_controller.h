#pragma once

#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// Gives and takes buffs, which add up in stacks. Only the simulation that decides does so.
class BuffController {
 public:
  virtual ~BuffController() = default;

  // `source`: who the buff comes from; empty for nobody.

  virtual void ApplyBuffStack(InstanceId source, Entity& target, std::string_view buff_uid) = 0;
  virtual void RemoveBuffStack(InstanceId source, Entity& target, std::string_view buff_uid) = 0;

  /// What the entity's buffs make of a speed, in thousandths of a unit per second.
  virtual int ModifySpeed(const Entity& entity, int speed) const = 0;
};

}  // namespace Vantor
