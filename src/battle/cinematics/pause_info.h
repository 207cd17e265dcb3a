#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/entity.h"
#include "entities/system_id.h"

namespace Vantor {

class CharacterComponent;

/// Pauses entities of the current simulation, and optionally the camera, and can resume them.
/// Destroying this object doesn't resume them.
class PauseInfo {
 public:
  void PrepareEntityForPause(Entity& entity);
  /// Prepares all characters that can move, except for `left_out`.
  void PrepareAllForPause(const Entity* left_out = nullptr);
  /// Removes the prepared entities and their projectiles from the systems of the simulation and the
  /// view, except the network's, and pauses their scripts. More entities may be paused later.
  void PauseEntities();
  void PauseCamera();

  /// Resumes all paused entities that still exist.
  void ResumeEntities();
  void ResumeCamera();
  void ResumeAll() {
    ResumeEntities();
    ResumeCamera();
  }

 private:
  struct Entry {
    EntityHandle Entity;
    /// Null if the entity is not a character.
    const CharacterComponent* Character;
    std::vector<SystemId> Systems = {};
  };

  void PrepareProjectilesForPause();

  std::vector<Entry> entries_;
  bool is_camera_paused_ = false;
};

}  // namespace Vantor
