#pragma once

#include "app/startup/abstract_manifest_startup_task.h"
#include "app/startup/startup_step.h"

namespace Vantor {

/// Chooses the player's language and loads the texts that the program ships with, for messages
/// before any server is reached. Without them the start fails.
void LoadEmbeddedStrings(const OnStepDone& done);

/// Adds the texts that the program does not ship with.
class ExternalStringsStartupTask final : public AbstractManifestStartupTask {
 public:
  bool OnStart() override;

 private:
  bool OnLoaded(std::optional<Bytes> bytes) override;
};

}  // namespace Vantor
