#pragma once

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Gives a character of the client's simulation all that shows it, and takes that away again.
class CharacterSetUpTearDownUtils {
 public:
  /// `model` comes from `CharacterPools`. Ends with `EventId::CharacterViewLoaded`.
  static void InitializeComponents(Entity& entity, const Ref<SceneObject>& model);
  /// Gives the model back; null if there was none.
  static Ref<SceneObject> TearDownCharacter(Entity& entity);

  /// Shows or hides one that has its model, and lets the view's systems step it or not.
  static void SetShown(Entity& entity, bool is_shown);
};

}  // namespace Vantor
