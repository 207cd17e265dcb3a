#pragma once

#include <string>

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

/// Reads the game's content, one patch over the other. Without one of them the start goes no
/// further.
class PatchStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
};

/// Adds the texts that the program has learnt since it was shipped. It runs without them.
class ExternalStringsStartupTask final : public Pellix::StartupTask {
 public:
  bool OnStart() override;
};

}  // namespace Vantor
