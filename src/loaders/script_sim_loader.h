#pragma once

#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// Gives entities their scripts. Each stands under a type id, such as "GENERAL", of which an entity
/// has one script at most.
class ScriptSimLoader {
 public:
  virtual ~ScriptSimLoader() = default;

  virtual void LoadScript(Entity& entity, std::string_view type_id, std::string_view script_id,
                          bool starts_at_once) = 0;
  /// The scripts stay, and can be started again.
  virtual void StopAllScripts(Entity& entity) = 0;
  /// Must come before the entity is destroyed.
  virtual void TearDownScript(Entity& entity) = 0;
};

}  // namespace Vantor
