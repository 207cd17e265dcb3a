#pragma once

#include "platform/scenes/component.h"
#include "platform/ui/mesh_builder.h"

namespace Pellix::inline Platform {

/// Changes what the graphic on its object looks like, such as its colours.
class MeshEffect : public Component {
 public:
  /// Called after each rebuild of the mesh, for all enabled effects in their order on the object.
  virtual void ModifyMesh(MeshBuilder& mesh) = 0;

 protected:
  /// Call this after a change of the effect's own settings.
  void MarkChanged();

  void OnEnable() override { MarkChanged(); }
  void OnDisable() override { MarkChanged(); }
};

}  // namespace Pellix::inline Platform
