#pragma once

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Adds the model and the components that show a character of the client's simulation, and removes
/// them again.
class CharacterSetUpTearDownUtils {
 public:
  /// `model` comes from `CharacterPools`. Sends `EventId::CharacterViewLoaded` at the end.
  static void InitializeComponents(Entity& entity, const Ref<SceneObject>& model);
  /// Returns the model, for `CharacterPools::Return`; null if there was none.
  static Ref<SceneObject> TearDownCharacter(Entity& entity);

  /// Shows or hides the character's model, and starts or stops its updates by most view systems.
  /// Does nothing without a model.
  static void SetShown(Entity& entity, bool is_shown);
};

}  // namespace Vantor
