#pragma once

#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/bindings/enemy_role_icon_elements.h"

namespace Vantor {

/// An icon for an enemy's role that floats over him, with the same size at any distance.
class EnemyRoleIconScreen final : public GameScreen<EnemyRoleIconElements> {
 public:
  /// The icon stays hidden until `UpdatePosition` is called.
  void SetParams(std::string_view sprite_name);
  void UpdatePosition(const Vector3& world_position) const;

 private:
  void OnGameScreenLoaded() override { TrySetUpElements(); }
  void TrySetUpElements() const;

  std::string sprite_name_;
};

}  // namespace Vantor
