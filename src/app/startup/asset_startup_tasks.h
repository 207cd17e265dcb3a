#pragma once

#include "core/startup/startup_task.h"
#include "core/vantor.h"

namespace Vantor {

/// Registers the files of content that the program ships with, so that only newer ones are loaded
/// from the server.
void ReclassifyEmbeddedAssets();

/// Begins to load what stays in memory for the whole run.
void LoadPersistentAssets();

/// Makes the downloader of what will be needed next, once it is known what maps, scripts and
/// behaviour trees bring into battles. Without it the game loads everything when it needs it.
class BackgroundContentDownloaderStartupTask final : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnStart() override { return true; }
  bool IsDone() const override;
  void Complete() override;
};

}  // namespace Vantor
