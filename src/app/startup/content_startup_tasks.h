#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Aborts the start-up, and tells the player that a part of the game could not be loaded.
void FailOnContent(std::string_view reason);

/// Decides where the content comes from.
class ContentAuthStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float) override { return is_done_; }

  // For a content server that wants a token; ours does not.
  void OnTokenRequestSuccess(std::string token);
  void OnTokenRequestFailure(std::string_view message);

  const ContentManagerOptions& GetOptions() const { return options_; }

 private:
  ContentManagerOptions options_;
  bool is_done_ = false;
};

/// Loads the content server's manifest. Without it the start-up fails.
class ContentManagerStartupTask final : public StartupTask {
 public:
  explicit ContentManagerStartupTask(std::shared_ptr<const ContentAuthStartupTask> auth)
      : auth_(std::move(auth)) {}

  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  std::shared_ptr<const ContentAuthStartupTask> auth_;
  std::unique_ptr<ContentManager> manager_;
  Operation load_;
};

/// Applies the patches of the game's content in order. If one is missing, the start-up fails.
class PatchStartupTask final : public StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  void ApplyPatches();

  std::vector<AssetHandle> patches_;
  int arrived_ = 0;
  bool is_done_ = false;
};

}  // namespace Vantor
