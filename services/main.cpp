#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/system/files.h"
#include "services/host/local_services.h"
#include "services/host/services_client.h"

namespace {

using namespace Vantor;

constexpr const char* kUsage =
    "usage: vantor_services DATA_FOLDER [OPTION ...]\n"
    "       vantor_services DATA_FOLDER --send COMMAND JSON\n"
    "Prints the director's address once it listens. If services run on the folder already, it\n"
    "prints theirs and ends.\n"
    "  --port PORT        1080 by default; 0 takes a free one\n"
    "  --listen ADDRESS   by which players reach this machine; 127.0.0.1 by default\n"
    "  --content FOLDER   the built content; that beside this program by default\n"
    "  --while-used       end when nobody holds a lock on DATA_FOLDER/users\n"
    "  --clock FILE       the time is what stands there: milliseconds since 1970, in 8 bytes\n"
    "  --adopt-unknown    make an account for a device of this machine whose own is lost\n"
    "  --trust-ids        let games of this machine in that run with TarvoRealAuth=false\n"
    "  --send             to the services that run; see services/README.md\n";

struct Arguments {
  BackendOptions Backend;
  std::string Host = WebServer::LOOPBACK;
  int32_t Port = 1080;
  bool EndsUnused = false;
  std::string Command;
  std::string CommandArgs;
};

/// None when they make no sense.
std::optional<Arguments> ReadArguments(const std::vector<std::string>& words) {
  if (words.empty() || words[0].starts_with('-')) return std::nullopt;
  Arguments arguments;
  BackendOptions& backend = arguments.Backend;
  backend.DataFolder = words[0];
  backend.ContentFolder =
      std::filesystem::read_symlink("/proc/self/exe").parent_path() / "shipped" / "content";
  std::string port = std::to_string(arguments.Port);
  const std::pair<const char*, std::vector<std::string*>> with_values[] = {
      {"--port", {&port}},
      {"--listen", {&arguments.Host}},
      {"--content", {&backend.ContentFolder}},
      {"--clock", {&backend.ClockFile}},
      {"--send", {&arguments.Command, &arguments.CommandArgs}}};
  const std::pair<const char*, bool*> switches[] = {{"--while-used", &arguments.EndsUnused},
                                                    {"--adopt-unknown", &backend.AdoptsUnknown},
                                                    {"--trust-ids", &backend.TrustsIds}};
  for (size_t i = 1; i < words.size(); i++) {
    const auto is_named = [&](const auto& option) { return words[i] == option.first; };
    if (const auto* flag = std::ranges::find_if(switches, is_named); flag != std::end(switches)) {
      *flag->second = true;
      continue;
    }
    const auto* option = std::ranges::find_if(with_values, is_named);
    if (option == std::end(with_values) || i + option->second.size() >= words.size()) return {};
    for (std::string* value : option->second) *value = words[++i];
  }
  const bool is_port = Numbers::ParseInt32(port, arguments.Port) == Numbers::ParseResult::Ok &&
                       arguments.Port >= 0 && arguments.Port <= 65535;
  return is_port ? std::optional(arguments) : std::nullopt;
}

std::string ReadAddress(const ServicesFolder& folder) {
  return std::string(AsText(Files::ReadAll(folder.GetAddress())));
}

void TellDirector(const std::string& address) {
  std::puts((address + LocalServices::DIRECTOR_PATH).c_str());
  std::fflush(stdout);
}

int SendCommand(const Arguments& arguments) {
  const ServicesFolder folder(arguments.Backend.DataFolder);
  Corvane::Tarvo::JsonCommand command;
  command.Action = arguments.Command;
  command.Secret = Keys(folder).GetSharedSecret();
  command.Args = Corvane::Tarvo::JsonText{arguments.CommandArgs};
  const auto response = ServicesClient(ReadAddress(folder)).Send(std::move(command));
  std::puts(response.Reason.value_or(response.Result.Text).c_str());
  return response.Status == 0 ? 0 : 1;
}

int Serve(const Arguments& arguments) {
  // Blocked in all threads, so that only the wait below sees them.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  sigprocmask(SIG_BLOCK, &ends, nullptr);

  const ServicesFolder folder(arguments.Backend.DataFolder);
  std::optional<FileLock> starting(folder.GetStartingLock());
  starting->LockAlone();
  FileLock running(folder.GetRunningLock());
  if (!running.TryLockAlone()) {
    TellDirector(ReadAddress(folder));
    return 0;
  }
  const LocalServices services(arguments.Backend, arguments.Host, arguments.Port);
  Files::WriteAll(folder.GetAddress(), AsBytes(services.GetAddress()));
  starting.reset();
  TellDirector(services.GetAddress());

  if (arguments.EndsUnused) {
    // The lock is kept to the very end: a new user waits for that, and then starts new services.
    std::thread([path = folder.GetUsersLock()] {
      FileLock users(path);
      users.LockAlone();
      kill(getpid(), SIGTERM);
      while (true) pause();
    }).detach();
  }
  int signal = 0;
  sigwait(&ends, &signal);
  return 0;
}

}  // namespace

int main(int count, char** words) {
  const std::optional<Arguments> arguments = ReadArguments({words + 1, words + count});
  if (!arguments) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    return arguments->Command.empty() ? Serve(*arguments) : SendCommand(*arguments);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
