#pragma once

#include "core/host/engine.h"
#include "testing/test_application.h"

namespace Pellix {

/// The framework under its real host, in a scene of its own and with a manual clock. Tests that
/// only need `Service` create it and never call it.
class TestFramework {
 public:
  /// `configure` may change the host's settings before it wakes. With a `data_folder` a test can
  /// start twice on the same files.
  explicit TestFramework(const std::function<void(Engine&)>& configure = {},
                         const std::string& data_folder = "")
      : TestFramework(ApplicationOptions{.DataFolder = data_folder}, configure) {}
  TestFramework(ApplicationOptions options, const std::function<void(Engine&)>& configure);

  /// Runs a frame, `seconds` after the last.
  void Step(double seconds = 0) { application_.Step(seconds); }
  bool StepUntil(const std::function<bool()>& condition, double seconds_a_frame = 0.001) {
    return application_.StepUntil(condition, seconds_a_frame);
  }
  const std::vector<std::string>& GetErrors() const { return application_.GetErrors(); }
  const std::vector<std::string>& GetWarnings() const { return application_.GetWarnings(); }
  const Ref<Engine>& GetHost() const { return host_; }

 private:
  TestApplication application_;
  Ref<Engine> host_;
};

}  // namespace Pellix
