#pragma once

#include "app/startup/abstract_manifest_startup_task.h"
#include "app/startup/startup_step.h"
#include "content/schema.h"
#include "game/game_service.h"

namespace Vantor {

// Load the dependencies between the shipped bundles, and between those of the server.
void LoadUIManifest(const OnStepDone& done);
void LoadWebServerManifest(const OnStepDone& done);

/// Registers the content's maps, and the pictures for its events, offers and news.
void PopulateManifest();

/// Tells the asset manager in which bundle each piece of art lies.
class AssetManifestStartupTask final : public AbstractManifestStartupTask {
 public:
  bool OnStart() override;

 private:
  bool OnLoaded(std::optional<Bytes> bytes) override;
};

/// Reads the colliders of the art, for the simulations, while later tasks run.
class AssetSimDataStartupTask final : public AbstractManifestStartupTask {
 public:
  bool OnStart() override;

 private:
  bool OnLoaded(std::optional<Bytes> bytes) override;
};

/// Reads which assets maps, scripts or behaviour trees need in a battle, while later tasks run. If
/// the file is missing, its database is empty.
class ContentsManifestStartupTask final
    : public AbstractManifestStartupTask,
      public std::enable_shared_from_this<ContentsManifestStartupTask> {
 public:
  struct Kind {
    const char* TaskName;
    const char* FileName;
    ContentLoadingUtils::DataFile (*GetPath)(std::string_view file_name);
    Schema (*GetSchema)();
    Owned<ContentDatabase> GameService::*Database;
  };
  static const Kind MAPS;
  static const Kind SCRIPTS;
  static const Kind BEHAVIORS;

  explicit ContentsManifestStartupTask(const Kind& kind) : kind_(kind) {}

  std::string GetName() const override { return kind_.TaskName; }
  bool OnStart() override;

 private:
  bool OnLoaded(std::optional<Bytes> bytes) override;

  Kind kind_;
};

}  // namespace Vantor
