#pragma once

#include "assets/asset_manager.h"
#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Reads the shapes that stand for art in the simulations, while later tasks run. Without them the
/// start goes on, and nothing has a shape.
class AssetSimDataStartupTask final : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnStart() override;
  bool IsDone() const override { return is_done_; }
  void Complete() override {}

 private:
  void OnLoaded(const Ref<EngineObject>& asset);

  AssetHandle file_;
  bool is_done_ = false;
};

/// Provisional: begins the `MapWalk`, and is over when its map is loaded or cannot be had.
class MapWalkStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
};

}  // namespace Vantor
