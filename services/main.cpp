/*
 * Runs the services on a data folder, or sends one command to services that already run there.
 * `main` turns its words into `Arguments`, and a non-empty `Command` chooses `SendCommand` over
 * `Serve`. Separate processes meet through files of the data folder: whoever serves holds the
 * running lock and writes its address, from which later starts and `--send` learn where to
 * connect. `Serve` has to block the ending signals before it starts any thread, and then sleeps
 * until one of them arrives.
 */
#include <arpa/inet.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/realtime/host_lookup.h"
#include "platform/system/files.h"
#include "platform/system/memory.h"
#include "platform/system/standard_streams.h"
#include "platform/text/plain_text.h"
#include "services/host/local_services.h"
#include "services/host/services_client.h"

namespace {

using namespace Vantor;

// States default ports as plain text, so it has to change along with `Arguments::Port` and the
// relay's default.
constexpr const char* kUsage =
    "usage: vantor_services DATA_FOLDER [OPTION ...]\n"
    "       vantor_services DATA_FOLDER --send COMMAND JSON\n"
    "Prints the director's address once it listens. If services run on the folder already, it\n"
    "prints theirs and ends.\n"
    "  --port PORT        1080 by default; 0 takes a free one\n"
    "  --listen ADDRESS   by which players reach this machine; 127.0.0.1 by default\n"
    "  --relay-port PORT  5055 by default; 0 takes a free one\n"
    "  --regions LIST     of the relay, as \"us=HOST:PORT,eu=HOST:PORT\"; only itself by default.\n"
    "                     Other machines are asked by games whose players name RelayNameServer\n"
    "  --bad-network LIST how the relay's datagrams suffer, as \"10,150,50,1\": percent that are "
    "lost,\n"
    "                     milliseconds of delay, by how many that differs, and a seed\n"
    "  --game PROGRAM     referees the matches of two players; that beside this program by "
    "default\n"
    "  --content FOLDER   the built content; that beside this program by default\n"
    "  --while-used       end when nobody holds a lock on DATA_FOLDER/users\n"
    "  --clock FILE       the time is what stands there: milliseconds since 1970, in 8 bytes\n"
    "  --adopt-unknown    make an account for a device of this machine whose own is lost\n"
    "  --trust-ids        let games of this machine in that run with TarvoRealAuth=false\n"
    "  --send             to the services that run; see services/README.md\n";

struct Arguments {
  BackendOptions Backend;
  RelayOptions Relay;
  // Empty if no program is named and none lies beside this one.
  std::string Game;
  // `ReadArguments` replaces a host name by its IPv4 address if it can be resolved.
  std::string Host = WebServer::LOOPBACK;
  int32_t Port = 1080;
  bool EndsUnused = false;
  // Empty means to serve.
  std::string Command;
  std::string CommandArgs;
};

// Port 0 passes, because it asks for a free port; 65536 parses as a number but is refused.
bool ReadPort(const std::string& text, int32_t& port) {
  return Numbers::ParseInt32(text, port) == Numbers::ParseResult::Ok && port >= 0 && port <= 65535;
}

/// Splits a list at its commas.
std::vector<std::string> Split(const std::string& list) {
  std::vector<std::string> parts;
  std::istringstream text(list);
  // An empty list gives no parts at all, so an option that wasn't given passes the checks below.
  // "a,,b" gives an empty part in the middle, while a comma at the end adds none.
  for (std::string part; std::getline(text, part, ',');) parts.push_back(part);
  return parts;
}

bool ReadRegions(const std::string& list, RoomClient::Regions& regions) {
  for (const std::string& part : Split(list)) {
    // Without a "=", this is `npos`, which the upper bound below refuses too. For "eu=HOST:5055"
    // it is 2, which gives the name "eu" and the address "HOST:5055".
    const size_t equals = part.find('=');
    // Region names have at most 4 letters.
    if (equals == 0 || equals > 4) return false;
    regions.emplace_back(part.substr(0, equals), part.substr(equals + 1));
  }
  return true;
}

// Numbers left out at the end keep their defaults: "10,150" sets only the loss and the delay, and
// the seed is 1.
bool ReadDisturbance(const std::string& list, Disturbance& disturbance) {
  const std::vector<std::string> parts = Split(list);
  int32_t seed = 1;
  // The order here is the order of the numbers in the list.
  int32_t* const numbers[] = {&disturbance.LossPercent, &disturbance.DelayMs, &disturbance.JitterMs,
                              &seed};
  if (parts.size() > std::size(numbers)) return false;
  for (size_t i = 0; i < parts.size(); i++) {
    if (Numbers::ParseInt32(parts[i], *numbers[i]) != Numbers::ParseResult::Ok || *numbers[i] < 0) {
      return false;
    }
  }
  // Negative numbers were refused above, so the cast keeps the value.
  disturbance.Seed = static_cast<uint32_t>(seed);
  return true;
}

/// Resolves a host name to an IP address. Returns the name itself if it can't be resolved.
std::string FindNumber(const std::string& host) {
  // The lookup takes a port, but only the IP address of its result is used.
  constexpr int kAnyPort = 1;
  const HostLookup lookup(host, kAnyPort);
  while (!lookup.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  const std::optional<sockaddr_in> address = lookup.GetAddress();
  char number[INET_ADDRSTRLEN] = "";
  // Both branches become a `std::string`, so the text is copied before the buffer goes out of
  // scope.
  return address && inet_ntop(AF_INET, &address->sin_addr, number, sizeof number) ? number : host;
}

/// Parses the program's arguments. Returns an empty value if they are invalid.
std::optional<Arguments> ReadArguments(const std::vector<std::string>& words) {
  // The folder must come first, so an option in its place means that it was forgotten.
  if (words.empty() || words[0].starts_with('-')) return std::nullopt;
  Arguments arguments;
  BackendOptions& backend = arguments.Backend;
  backend.DataFolder = words[0];
  // The link leads to the running program, so the defaults are found from any working directory.
  // They are set before the options are read, which may then replace them.
  const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  backend.ContentFolder = folder / "shipped" / "content";
  if (std::filesystem::exists(folder / "vantor")) arguments.Game = folder / "vantor";
  // The ports stay text until the end, so that defaults and given values pass the same check.
  std::string port = std::to_string(arguments.Port);
  std::string relay_port = std::to_string(arguments.Relay.Port);
  std::string regions;
  std::string bad_network;
  // The number of targets is the number of words that an option takes.
  const std::pair<const char*, std::vector<std::string*>> with_values[] = {
      {"--port", {&port}},
      {"--listen", {&arguments.Host}},
      {"--relay-port", {&relay_port}},
      {"--regions", {&regions}},
      {"--bad-network", {&bad_network}},
      {"--game", {&arguments.Game}},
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
    // Refuses unknown options and missing values. With `--send` at index 1, words 2 and 3 must
    // exist: for three words, 1 + 2 >= 3 fails the parse.
    if (option == std::end(with_values) || i + option->second.size() >= words.size()) return {};
    for (std::string* value : option->second) *value = words[++i];
  }
  // Must follow the loop, which may change the host. `Serve` later compares this text with the
  // loopback address and with the address of running services, so it needs the number and not a
  // name.
  arguments.Relay.Host = arguments.Host = FindNumber(arguments.Host);
  const bool is_sound = ReadPort(port, arguments.Port) &&
                        ReadPort(relay_port, arguments.Relay.Port) &&
                        ReadRegions(regions, arguments.Relay.Regions) &&
                        ReadDisturbance(bad_network, arguments.Relay.Network);
  return is_sound ? std::optional(arguments) : std::nullopt;
}

// Reads what `Serve` has written once its services were listening.
std::string ReadAddress(const ServicesFolder& folder) {
  return std::string(AsText(Files::ReadAll(folder.GetAddress())));
}

void PrintDirectorUrl(const std::string& address) {
  std::puts((address + LocalServices::DIRECTOR_PATH).c_str());
  // Output to a pipe is buffered, and `Serve` goes on to wait for a signal. Without the flush, a
  // program that reads the address would wait too.
  std::fflush(stdout);
}

int SendCommand(const Arguments& arguments) {
  const ServicesFolder folder(arguments.Backend.DataFolder);
  Corvane::Tarvo::JsonCommand command;
  command.Action = arguments.Command;
  // The secret comes from the data folder, so commands must be sent from where that folder can be
  // read.
  command.Secret = Keys(folder).GetSharedSecret();
  command.Args = Corvane::Tarvo::JsonText{arguments.CommandArgs};
  const auto response = ServicesClient(ReadAddress(folder)).Send(std::move(command));
  std::puts(MakePlain(response.Reason.value_or(response.Result.Text)).c_str());
  // A reply with a reason is an error, even if its status is 0. Unknown commands get such a reply.
  return response.Status == 0 && !response.Reason ? 0 : 1;
}

/// Sets a limit of open files that allows for many connections of untrusted clients. If that fails,
/// warns the operator, unless `host` is the loopback address.
void AllowManyFiles(const std::string& host) {
  constexpr rlim_t kWanted = 8192;
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  // Never lowers the limit. From 1024, a hard limit of 4096 gives 4096 and the warning below,
  // while a higher hard limit gives 8192.
  files.rlim_cur = std::max(files.rlim_cur, std::min(files.rlim_max, kWanted));
  setrlimit(RLIMIT_NOFILE, &files);
  if (files.rlim_cur >= kWanted || host == WebServer::LOOPBACK) return;
  std::fprintf(stderr,
               "Only %ju files can be open. Once the players' connections use them up, nobody else "
               "gets in. \"ulimit -Hn\" should say %ju\n",
               uintmax_t{files.rlim_cur}, uintmax_t{kWanted});
}

int Serve(const Arguments& arguments) {
  AllowManyFiles(arguments.Host);
  // Blocks the signals that end the program, so that only `sigwait` below receives them. New
  // threads inherit this.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  // Closing the terminal also ends the services, unless "nohup" has started them.
  struct sigaction on_hangup {};
  // Passing no new action only queries the current one.
  sigaction(SIGHUP, nullptr, &on_hangup);
  if (on_hangup.sa_handler != SIG_IGN) sigaddset(&ends, SIGHUP);
  sigprocmask(SIG_BLOCK, &ends, nullptr);

  const ServicesFolder folder(arguments.Backend.DataFolder);
  // Held until the address is written. A second start waits here, so if it then finds the services
  // running, it can read their address.
  std::optional<FileLock> starting(folder.GetStartingLock());
  starting->LockAlone();
  // Declared before `services` and therefore destroyed after them, so no other start can take over
  // the folder while they shut down.
  FileLock running(folder.GetRunningLock());
  if (!running.TryLockAlone()) {
    // The comparison below includes the colon after the host, so that a host ending in ".1"
    // doesn't match one ending in ".12".
    const std::string address = ReadAddress(folder);
    // Fails if the running services have another IP address than the operator wants to give
    // players.
    if (arguments.Host != WebServer::LOOPBACK &&
        !address.starts_with("http://" + arguments.Host + ":")) {
      throw Exception(
          Format("Services run on {0} already, at {1}. End them first, to listen on {2}",
                 folder.GetPath(), address, arguments.Host));
    }
    PrintDirectorUrl(address);
    return 0;
  }
  const LocalServices services(arguments.Backend, arguments.Relay, arguments.Game, arguments.Host,
                               arguments.Port);
  // Asks the services for the address, because port 0 is only replaced by a real one when they
  // listen.
  Files::WriteAll(folder.GetAddress(), AsBytes(services.GetAddress()));
  starting.reset();
  PrintDirectorUrl(services.GetAddress());

  if (arguments.EndsUnused) {
    // Programs that use the services hold a lock. This thread waits until all of them have released
    // it, and then ends the services.
    std::thread([path = folder.GetUsersLock()] {
      // If nobody holds the lock by now, the services end at once, so whoever starts them with
      // this option should already hold it. The thread has its own copy of the path, because it is
      // detached from `Serve`.
      FileLock users(path);
      users.LockAlone();
      // The signal is blocked in all threads, so it stays pending until `sigwait` takes it, even
      // if that is called later. Pausing afterwards keeps the lock until the process ends.
      kill(getpid(), SIGTERM);
      while (true) pause();
    }).detach();
  }
  int signal = 0;
  // Returning destroys the services first and then releases the running lock.
  sigwait(&ends, &signal);
  return 0;
}

}  // namespace

int main(int count, char** words) {
  OutliveReaders();
  Memory::AbortWhenUsedUp();
  // Skips the program's own name, so that the first word is the data folder.
  const std::optional<Arguments> arguments = ReadArguments({words + 1, words + count});
  if (!arguments) {
    std::fputs(kUsage, stderr);
    // Tells wrong usage apart from failures, which return 1.
    return 2;
  }
  try {
    return arguments->Command.empty() ? Serve(*arguments) : SendCommand(*arguments);
  } catch (const std::exception& e) {
    std::fprintf(stderr, "%s\n", e.what());
    return 1;
  }
}
