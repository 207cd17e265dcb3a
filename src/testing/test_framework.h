#pragma once

#include "core/host/engine.h"
#include "testing/test_application.h"

namespace Pellix {

/// The real `Engine` and `Service`, in a scene of their own and with a manual clock. Tests that
/// only need `Service` just create this object.
class TestFramework {
 public:
  /// `configure` may change the settings of the `Engine` before it starts. With a `data_folder`, a
  /// second `TestFramework` can use the files of the first.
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
