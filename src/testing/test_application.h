#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/scenes/application.h"
#include "platform/system/console.h"
#include "testing/project_folders.h"

namespace Vantor {
class TestServices;
}

namespace Pellix {

/// A new folder, which the destructor deletes with all its contents.
class TemporaryFolder {
 public:
  TemporaryFolder();
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;
  ~TemporaryFolder();

  const std::string& GetPath() const { return path_; }

 private:
  std::string path_;
};

/// The shipped folder of this build, with the sample game.
const std::string& GetSampleContent();

/// The engine layer for one test: a manual clock, an empty scene, files of its own, and the
/// console's errors and warnings. A game that starts in it connects to local services, and by
/// default skips the tutorial.
class TestApplication {
 public:
  /// Options that are left out get values for tests. A second application on the same `DataFolder`
  /// has the files and the account of the first. `services`: for players who share services, or to
  /// keep the services running after the game; must outlive this.
  explicit TestApplication(ApplicationOptions options = {},
                           Vantor::TestServices* services = nullptr);
  ~TestApplication();

  /// The services given to the constructor, or else this application's own, started when needed.
  Vantor::TestServices& GetServices();

  void Step(double seconds = 0);
  /// Runs frames until `condition` holds; false if that takes more than a minute of real time.
  bool StepUntil(const std::function<bool()>& condition, double seconds_a_frame = 0.001);

  const std::vector<std::string>& GetErrors() const { return errors_; }
  const std::vector<std::string>& GetWarnings() const { return warnings_; }

 private:
  TemporaryFolder temporary_folder_;
  const ApplicationOptions options_;
  std::unique_ptr<Vantor::TestServices> own_services_;
  Vantor::TestServices* services_;
  std::vector<std::string> errors_;
  std::vector<std::string> warnings_;
  Subscription console_;
  Application application_;
};

}  // namespace Pellix
