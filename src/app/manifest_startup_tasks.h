#pragma once

#include "assets/asset_manager.h"
#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Tells the asset manager in which bundle each piece of art lies. Without the list the start goes
/// on, and there is no art.
class AssetManifestStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float) override { return is_done_; }

 private:
  AssetHandle file_;
  bool is_done_ = false;
};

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

}  // namespace Vantor
