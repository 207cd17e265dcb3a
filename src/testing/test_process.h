#pragma once

#include <sys/types.h>

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Vantor {

/// Runs a test of this program in a process of its own, such as for a further player. The test
/// should be disabled, so that it only runs this way.
class TestProcess {
 public:
  /// `filter`: in GoogleTest's syntax. `environment`: variables for the test, as "NAME=VALUE".
  /// Throws if it cannot start.
  TestProcess(const std::string& filter, std::vector<std::string> environment);
  TestProcess(const TestProcess&) = delete;
  TestProcess& operator=(const TestProcess&) = delete;
  ~TestProcess() { Kill(); }

  /// Waits until the test has ended; false if it failed. Can be called only once.
  bool Wait();
  /// Does nothing if the process has ended.
  void Kill();
  /// Stops or resumes the whole process.
  void SetPaused(bool is_paused) const;

 private:
  pid_t process_ = 0;
};

/// All processes of the machine whose command lines contain all these texts.
std::vector<pid_t> FindProcesses(std::initializer_list<std::string_view> texts);

}  // namespace Vantor
