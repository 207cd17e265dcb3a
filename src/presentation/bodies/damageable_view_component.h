#pragma once

#include <vector>

#include "entities/component_base.h"
#include "entities/entity.h"
#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {
class Row;
inline namespace Platform {
class Mesh;
}
}  // namespace Pellix

namespace Vantor {

class DamageableSimPiece;

/// Shows the pieces of a destructible object, each at a locator of its model, until they break. If
/// the quality settings and the pieces' meshes allow it, the intact ones are drawn as one mesh.
class DamageableViewComponent final : public CustomComponent<DamageableViewComponent> {
 public:
  /// The entity must have its model. Pieces that are already broken disappear without effects.
  void Initialize();

  // These play the piece's actions for its damage or destruction.
  void DamagePiece(Entity& piece) const;
  void DestroyPiece(Entity& piece);

 private:
  struct DamageableViewPiece {
    EntityHandle Entity;
    const Row* Data;
    /// The piece's part of the model; null if there is none.
    Ref<SceneObject> ViewObject;
    bool IsStanding = true;
  };

  void OnDetached(Entity& entity) override;

  void AddPiece(const DamageableSimPiece& piece);
  void Hide(DamageableViewPiece& piece);
  void InitCompositeMesh(SceneObject& model);
  void RebuildCompositeMesh() const;

  std::vector<DamageableViewPiece> pieces_;
  /// The mesh of all intact pieces; null unless they are drawn as one.
  Ref<Mesh> composite_;
};

/// Notifies the views of objects when their pieces are damaged or destroyed in the client's
/// simulation.
class DamageableViewController {
 public:
  DamageableViewController();

 private:
  EventObservers events_;
};

}  // namespace Vantor
