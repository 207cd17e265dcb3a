#include "services/host/battle_servers.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <system_error>
#include <utility>

#include "content/configs/settings.h"
#include "game/exit_code.h"
#include "platform/text/format.h"

namespace Vantor {

/// For how many seconds no server is started after one has failed to start or had a fatal error.
static constexpr int kPause = 60;

static int64_t GetSeconds() {
  using namespace std::chrono;
  return duration_cast<seconds>(steady_clock::now().time_since_epoch()).count();
}

BattleServers::BattleServers(BattleServersOptions options,
                             std::function<void(const std::string&, const std::string&)> on_end)
    : options_(std::move(options)),
      on_end_(std::move(on_end)),
      thread_(&BattleServers::Watch, this) {
  // The services may have been started with SIGCHLD ignored. Then `waitpid` wouldn't report how a
  // process has ended.
  std::signal(SIGCHLD, SIG_DFL);
}

void BattleServers::Stop() {
  // A battle server waits up to 2 seconds for the replies to its last messages.
  constexpr int kPatience = 4;
  {
    const std::lock_guard lock(mutex_);
    is_stopping_ = true;
    for (Server& server : servers_) {
      kill(server.Process, SIGTERM);
      server.End = std::min(server.End, GetSeconds() + kPatience);
    }
  }
  wake_.notify_all();
  if (thread_.joinable()) thread_.join();
}

std::vector<std::string> BattleServers::GetCommandLine(const BattleServerOrder& order,
                                                       const std::string& folder) const {
  const auto set = [](auto setting, const auto& value) {
    return Format("{0}={1}", Settings::GetName(setting), value);
  };
  std::vector<std::string> words = {options_.Program,
                                    "--server",
                                    "--data",
                                    folder,
                                    set(&Settings::HeadlessServerRoom, order.Room),
                                    set(&Settings::HeadlessServerPlayers, order.Players),
                                    set(&Settings::ArenaMapId, order.MapId),
                                    set(&Settings::IsBotMatch, order.IsBotMatch ? "true" : "false"),
                                    set(&Settings::BotLevel, order.BotLevel)};
  words.insert(words.end(), options_.Arguments.begin(), options_.Arguments.end());
  return words;
}

/// Starts a process and returns its id. Throws if that fails. `secrets`: an environment variable,
/// as "name=value".
static pid_t Spawn(std::vector<std::string> words, std::string secrets, const std::string& output) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  std::vector<char*> environment = {secrets.data()};
  for (char** entry = environ; *entry; entry++) environment.push_back(*entry);
  environment.push_back(nullptr);

  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  // Writes the console output of the new process, such as crash messages, to the file `output`.
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, output.c_str(),
                                   O_WRONLY | O_CREAT | O_TRUNC, 0600);
  posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
  // Closes the services' sockets in the new process. Otherwise their ports could stay in use after
  // the services have ended.
  posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  // The services block some signals. The new process must not inherit this.
  sigset_t none;
  sigemptyset(&none);
  posix_spawnattr_setsigmask(&attributes, &none);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK);
  pid_t process = 0;
  const int error = posix_spawn(&process, arguments[0], &actions, &attributes, arguments.data(),
                                environment.data());
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&actions);
  if (error != 0) {
    throw Exception(Format("Cannot start {0}, which writes to {1}: {2}", words[0], output,
                           std::generic_category().message(error)));
  }
  return process;
}

bool BattleServers::HasRoom() {
  const std::lock_guard lock(mutex_);
  return CanStart();
}

bool BattleServers::CanStart() const {
  return !options_.Program.empty() && servers_.size() < options_.MaxServers && !is_stopping_ &&
         GetSeconds() >= end_of_pause_;
}

bool BattleServers::Start(const BattleServerOrder& order) {
  const std::lock_guard lock(mutex_);
  if (!CanStart()) return false;
  end_of_pause_ = GetSeconds() + kPause;  // Reset below if the start succeeds.
  size_t slot = 1;
  while (std::ranges::count(servers_, slot, &Server::Slot) > 0) slot++;
  const std::string folder = Format("{0}/{1}", options_.Folder, slot);
  std::filesystem::create_directories(folder);
  const pid_t process = Spawn(GetCommandLine(order, folder),
                              "VANTOR_SECRETS=" + options_.SecretsFile, folder + "/output");
  end_of_pause_ = 0;
  servers_.push_back({process, order.Room, slot, GetSeconds() + options_.MaxSeconds});
  wake_.notify_all();
  return true;
}

std::string BattleServers::Look(const Server& server) {
  int status = 0;
  if (waitpid(server.Process, &status, WNOHANG) != server.Process) return "";
  if (WIFSIGNALED(status)) return Format("been killed by signal {0}", WTERMSIG(status));
  const auto code = static_cast<ExitCode>(WEXITSTATUS(status));
  // The server couldn't start or had a fatal error, and the next one would probably fail in the
  // same way. The other codes may be caused by players.
  if (code == ExitCode::BadArguments || code == ExitCode::CannotLoad || code >= ExitCode::Fatal) {
    end_of_pause_ = GetSeconds() + kPause;
  }
  return Format("ended with code {0}", WEXITSTATUS(status));
}

void BattleServers::Watch() {
  constexpr auto kInterval = std::chrono::milliseconds(50);
  std::unique_lock lock(mutex_);
  while (!is_stopping_ || !servers_.empty()) {
    if (servers_.empty()) {
      wake_.wait(lock);
    } else {
      wake_.wait_for(lock, kInterval);
    }
    std::vector<std::pair<std::string, std::string>> ended;
    std::erase_if(servers_, [&](const Server& server) {
      if (GetSeconds() >= server.End) kill(server.Process, SIGKILL);
      const std::string how = Look(server);
      if (!how.empty()) ended.emplace_back(server.Room, how);
      return !how.empty();
    });
    lock.unlock();
    for (const auto& [room, how] : ended) on_end_(room, how);
    lock.lock();
  }
}

}  // namespace Vantor
