/*
 * Starts the local services as a child process, or joins ones that already run on the folder, and
 * lets a test control them. The child prints the URL of its director on its first line of output,
 * from which the base address for all commands is cut. Time passes through a file that the child
 * gets as `--clock`: tests advance the number in it. Faults, growth and account queries go through
 * `Send`, which signs each command with the folder's shared secret. On destruction the child is
 * killed before its log is searched for errors.
 */
#include "testing/test_services.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <csignal>
#include <sstream>
#include <string_view>
#include <utility>

#include "backend/client/connection/tarvo_context.h"
#include "backend/xrq_json_adapter.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "game/game_service.h"
#include "services/host/local_services.h"
#include "services/host/services_client.h"
#include "testing/test_application.h"

namespace Vantor {

TestServices::TestServices(const std::string& folder, Options options)
    : folder_(folder), options_(std::move(options)), use_(folder_.GetUsersLock()) {
  use_.LockShared();
  if (options_.IsRunningElsewhere) {
    address_ = AsText(Files::ReadAll(folder_.GetAddress()));
    return;
  }
  if (!options_.HasTrueClock) {
    // The file isn't truncated, so a used folder continues at its old time. Only a new file, from
    // which fewer than eight bytes can be read, gets `START_TIME`.
    clock_file_ = open((folder + "/clock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    int64_t time = 0;
    if (read(clock_file_, &time, sizeof time) != sizeof time) SetClock(START_TIME);
  }
  Start("0");
}

TestServices::~TestServices() {
  Kill();
  if (clock_file_ >= 0) close(clock_file_);
  if (!options_.IsRunningElsewhere) ReportComplaints();
}

void TestServices::ReportComplaints() const {
  // Skips lines from games, in which the player's id follows the date.
  constexpr size_t kDateLength = std::string_view("2026-06-22 12:00:00 ").size();
  std::istringstream log(GetLog());
  for (std::string line; std::getline(log, line);) {
    // The date and its space take 20 characters, so a line counts only if its first "ERROR "
    // begins at index 20. `ADD_FAILURE` doesn't end the function, so each such line is reported.
    if (line.find("ERROR ") != kDateLength) continue;
    ADD_FAILURE() << "The services have complained: " << line;
  }
}

void TestServices::Start(const std::string& port) {
  const std::string& shipped =
      options_.ShippedFolder.empty() ? GetSampleContent() : options_.ShippedFolder;
  std::vector<std::string> words = {GetBuildFolder() + "/vantor_services",
                                    folder_.GetPath(),
                                    "--while-used",
                                    "--port",
                                    port,
                                    "--relay-port",
                                    "0",
                                    "--content",
                                    shipped + "/content"};
  if (!options_.HasTrueClock) words.insert(words.end(), {"--clock", folder_.GetPath() + "/clock"});
  words.insert(words.end(), options_.Arguments.begin(), options_.Arguments.end());
  std::vector<char*> arguments;
  // The pointers lead into the strings of `words`, which must not change from here until the
  // process has been spawned.
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  int output[2];
  // Both ends close in the child when it executes the program; only the copy that `adddup2` makes
  // as its standard output stays open.
  if (pipe2(output, O_CLOEXEC) != 0) throw Exception("Cannot make a pipe");
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
  const int error =
      posix_spawn(&process_, arguments[0], &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  // The parent must give up its writing end, or the loop below would wait forever for a child that
  // exits without printing a line.
  close(output[1]);
  std::string director;
  for (char c = 0; read(output[0], &c, 1) == 1 && c != '\n';) director += c;
  close(output[0]);
  // After a failed spawn the id has no defined value; 0 means that there is no process, so `Kill`
  // sends no signal.
  if (error != 0) process_ = 0;
  // A child that has died or printed something else leaves a line without this ending, and counts
  // as not started.
  if (!director.ends_with(LocalServices::DIRECTOR_PATH)) {
    Kill();
    throw Exception("Cannot start " + words[0]);
  }
  address_ = director.substr(0, director.rfind(LocalServices::DIRECTOR_PATH));
}

void TestServices::Kill() {
  if (process_ == 0) return;
  kill(process_, SIGKILL);
  // Waiting reaps the process, so it is gone before `Restart` starts its successor on the same
  // port. Clearing the id makes a second call harmless.
  waitpid(std::exchange(process_, 0), nullptr, 0);
}

void TestServices::Restart() {
  Kill();
  Start(std::to_string(std::stoi(address_.substr(address_.rfind(':') + 1))));
}

bool TestServices::IsRunning() {
  // With `WNOHANG`, `waitpid` returns 0 while the child runs. Once it has ended, this call reaps
  // it, and the id must be forgotten because the system may reuse it.
  if (process_ != 0 && waitpid(process_, nullptr, WNOHANG) != 0) process_ = 0;
  return process_ != 0;
}

bool TestServices::AreWantedByGame() {
  // Becomes false once `ConnectGame` has replaced the default address in the settings.
  return GameService::HasInstance() && GameService::Get().TarvoClient &&
         Settings::GetInstance().TarvoServer == EnvironmentConstants::SERVER_REMOTE;
}

bool TestServices::HasGameStarted() {
  const auto& account = GameService::Get().TarvoContext;
  // Cleared on each call, because the context may not exist yet during the first ones.
  if (account) account->IsNewPlayer = false;
  return Service::GetUserInput().IsEnabled();
}

void TestServices::ConnectGame() const {
  Settings& settings = Settings::GetInstance();
  settings.TarvoServer = address_ + LocalServices::DIRECTOR_PATH;
  settings.ClientGaeAuthHeader = "local";
  settings.TarvoSharedSecret2 = Keys(folder_).GetSharedSecret();
}

void TestServices::SetClock(int64_t time) const {
  // Overwrites the same eight bytes at the start of the file, in milliseconds.
  if (pwrite(clock_file_, &time, sizeof time, 0) != sizeof time) {
    throw Exception("Cannot set the clock of the services");
  }
}

void TestServices::PassTime(double seconds) {
  if (options_.HasTrueClock) return;
  passed_ += seconds * 1000;
  // Only whole milliseconds go to the file, and the rest waits for the next call. Steps of 1/60 s,
  // for example, add 16 ms and keep 0.67, then add 17 ms and keep 0.33, so that short frames don't
  // lose time.
  const double whole = std::floor(passed_);
  passed_ -= whole;
  // Another process may move the clock as well.
  flock(clock_file_, LOCK_EX);
  // The time is read anew under the lock, which is held until the sum is written; otherwise two
  // processes that advance the clock at once could lose one of the steps.
  int64_t time = 0;
  if (pread(clock_file_, &time, sizeof time, 0) != sizeof time) {
    throw Exception("Cannot read the clock of the services");
  }
  SetClock(time + static_cast<int64_t>(whole));
  flock(clock_file_, LOCK_UN);
}

void TestServices::Fail(const std::string& action, FaultKind kind, int32_t count) const {
  const std::string name(EnumTable<FaultKind>::GetName(kind));
  Send("local.fail", FailArgs{.Action = action, .Kind = name, .Count = count});
}

void TestServices::FailWithStatus(const std::string& action, int32_t status, int32_t count) const {
  Send("local.fail", FailArgs{.Action = action, .Status = status, .Count = count});
}

TarvoShared::PlayerModel TestServices::GetAccount(const std::string& player_id) const {
  return Tarvo::XRQJsonAdapter::FromInternalRep<TarvoShared::PlayerModel>(
      Send("local.getAccount", TarvoShared::PlayerIdArgs{player_id}));
}

std::string TestServices::GetLog() const {
  if (!Files::Exists(folder_.GetLog())) return "";
  return std::string(AsText(Files::ReadAll(folder_.GetLog())));
}

Corvane::Tarvo::JsonText TestServices::Send(const std::string& action,
                                            Corvane::Tarvo::AnyRecord args) const {
  Corvane::Tarvo::JsonCommand command;
  command.Action = action;
  command.Secret = Keys(folder_).GetSharedSecret();
  command.Args = std::move(args);
  auto response = ServicesClient(address_).Send(std::move(command));
  // A reply with a reason is a refusal; the exception names the action, as in "local.fail: " and
  // the reason.
  if (response.Reason) throw Exception(action + ": " + *response.Reason);
  return std::move(response.Result);
}

}  // namespace Vantor
