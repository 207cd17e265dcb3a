#pragma once

#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Registers the content files shipped with the program, so that devices only download those that
/// differ on the server.
void ReclassifyEmbeddedAssets();

/// Starts loading the assets that stay in memory as long as the game.
void LoadPersistentAssets();

/// Creates the background downloader, once the contents of maps, scripts and behaviour trees are
/// known. While the downloader is disabled, the game loads everything on demand.
class BackgroundContentDownloaderStartupTask final : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnStart() override { return true; }
  bool IsDone() const override;
  void Complete() override;
};

}  // namespace Vantor
