#pragma once

#include <memory>
#include <string>
#include <vector>

#include "assets/asset_manager.h"
#include "core/startup/startup_task.h"

namespace Vantor {

/// Chooses the player's language and loads the texts that the program ships with, so that it can
/// speak before it has reached anybody. Without them the start goes no further.
class EmbeddedStringsStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  /// `locale` becomes the available one that was loaded.
  static bool LoadEmbeddedStrings(std::string& locale);
};

/// Finds out what the content server has. Without it the start goes no further.
class ContentManagerStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  std::unique_ptr<Pellix::ContentManager> manager_;
  Pellix::Operation load_;
};

/// Reads the game's content, one patch over the other. Without one of them the start goes no
/// further.
class PatchStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  void ApplyPatches();

  std::vector<Pellix::AssetHandle> patches_;
  bool is_done_ = false;
};

/// Registers the files of content that the program ships with, so that only newer ones are loaded
/// from the server.
class EmbeddedAssetsStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
};

/// Adds the texts that the program does not ship with. It runs without them.
class ExternalStringsStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;

 private:
  Pellix::AssetHandle strings_;
  bool is_done_ = false;
};

}  // namespace Vantor
