/*
 * Starts the running program again with a filter for one test, and follows the new process by its
 * id. `process_` holds that id until `Wait` collects the exit status and sets it to 0, which tells
 * `Kill`, and so the destructor, that nothing is left to do. `FindProcesses` is independent of
 * this and searches `/proc`.
 */
#include "testing/test_process.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <utility>

#include "core/vantor.h"
#include "platform/system/exception.h"

namespace Vantor {

TestProcess::TestProcess(const std::string& filter, std::vector<std::string> environment) {
  std::string words[] = {"/proc/self/exe", "--gtest_brief=1", "--gtest_also_run_disabled_tests",
                         "--gtest_filter=" + filter};
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  std::vector<char*> variables;
  for (std::string& variable : environment) variables.push_back(variable.data());
  // The inherited variables come last, because a lookup finds the first entry of a name: those of
  // the caller win.
  for (char** variable = environ; *variable; variable++) variables.push_back(*variable);
  variables.push_back(nullptr);
  if (posix_spawn(&process_, arguments[0], nullptr, nullptr, arguments.data(), variables.data()) !=
      0) {
    throw Exception("Cannot start the test " + filter);
  }
}

bool TestProcess::Wait() {
  int status = 0;
  // The status is 0 only after a normal exit with code 0, so a test ended by a signal counts as
  // failed.
  return waitpid(std::exchange(process_, 0), &status, 0) > 0 && status == 0;
}

void TestProcess::Kill() {
  // With 0, `kill` would signal this process's own group.
  if (process_ == 0) return;
  kill(process_, SIGKILL);
  Wait();
}

void TestProcess::SetPaused(bool is_paused) const { kill(process_, is_paused ? SIGSTOP : SIGCONT); }

std::vector<pid_t> FindProcesses(std::initializer_list<std::string_view> texts) {
  std::vector<pid_t> found;
  for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
    // Names that are not numbers, such as "self", give 0 and are skipped below.
    const pid_t process = std::atoi(entry.path().filename().c_str());
    // Not read by iterators, which would throw if the process ends meanwhile.
    std::ostringstream cmdline;
    // The arguments are separated by null bytes, so a text with a space does not match across two
    // of them.
    cmdline << std::ifstream(entry.path() / "cmdline").rdbuf();
    const std::string words = cmdline.str();
    const auto is_there = [&](std::string_view text) {
      return words.find(text) != std::string::npos;
    };
    if (process > 0 && std::ranges::all_of(texts, is_there)) found.push_back(process);
  }
  return found;
}

}  // namespace Vantor
