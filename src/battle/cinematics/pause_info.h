#pragma once

#include <vector>

#include "core/vantor.h"
#include "entities/entity.h"
#include "entities/system_id.h"

namespace Vantor {

/// Holds entities of the current simulation still, and perhaps the camera, and knows how to let
/// them go on. Dropping it lets nobody go.
class PauseInfo {
 public:
  void PrepareEntityForPause(Entity& entity) { entries_.push_back({&entity}); }
  /// Everybody who can move, but for `left_out`.
  void PrepareAllForPause(const Entity* left_out = nullptr);
  /// Takes those who have been named, and their shots, out of all systems but that of their peers,
  /// and pauses their scripts. More may be named and paused later.
  void PauseEntities();
  void PauseCamera();

  /// But for those who are gone.
  void ResumeEntities();
  void ResumeCamera();
  void ResumeAll() {
    ResumeEntities();
    ResumeCamera();
  }

 private:
  struct Entry {
    EntityHandle Entity;
    std::vector<SystemId> Systems = {};
  };

  void PrepareProjectilesForPause();

  std::vector<Entry> entries_;
  bool is_camera_paused_ = false;
};

}  // namespace Vantor
