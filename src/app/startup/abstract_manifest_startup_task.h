#pragma once

#include <optional>

#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// A start-up task that loads one sheet file of the content server. If later tasks run meanwhile,
/// the task must be kept until it is done.
class AbstractManifestStartupTask : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnProgress(float dt) override;
  bool IsDone() const override { return is_done_; }
  void Complete() override {}

 protected:
  void Load(const ContentLoadingUtils::DataFile& file);

 private:
  /// `bytes`: none if the file can't be loaded. A result of false aborts the start-up.
  [[nodiscard]] virtual bool OnLoaded(std::optional<Bytes> bytes) = 0;

  AssetHandle file_;
  bool is_done_ = false;
};

}  // namespace Vantor
