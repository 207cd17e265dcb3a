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
};

}  // namespace Vantor
