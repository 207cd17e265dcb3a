#pragma once

#include <sys/types.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "backend/json/any_record.h"
#include "backend/json/json_text.h"
#include "services/command_server/local_args.h"
#include "services/host/services_folder.h"

namespace Vantor {

namespace TarvoShared {
struct PlayerModel;
}

/// The real local services, in a process that ends with this object or with the test. A
/// `TestApplication` starts them when its game needs them: `application.GetServices()`.
///
/// By default, their clock begins at noon UTC on Monday, 22 June 2026, and only advances by
/// `PassTime`, which a `TestApplication` calls in each frame. Failed calls throw. Errors that the
/// started services log, such as an unknown command, fail the test when this object is destroyed.
class TestServices {
 public:
  struct Options {
    /// The shipped folder of this build unless another is given.
    std::string ShippedFolder = {};
    /// Uses the machine's clock, for games that run as processes.
    bool HasTrueClock = false;
    /// Another process has started the services in this folder; they outlive this object.
    bool IsRunningElsewhere = false;
    /// Additional arguments for the program.
    std::vector<std::string> Arguments = {};
  };

  /// A used folder still has its accounts and the services' time. With `IsRunningElsewhere`,
  /// connects to the services that run on the folder.
  TestServices(const std::string& folder, Options options);
  explicit TestServices(const std::string& folder) : TestServices(folder, {}) {}
  TestServices(const TestServices&) = delete;
  TestServices& operator=(const TestServices&) = delete;
  ~TestServices();

  /// Whether a game in this process has a `TarvoClient`, but still the default server address.
  static bool AreWantedByGame();
  /// Whether the player can act now. Also suppresses the message to new players, which would hold
  /// up the start until it is closed.
  static bool HasGameStarted();
  /// Gives the game the address and the secrets of the services.
  void ConnectGame() const;
  /// The URL of the services; ends with "/".
  const std::string& GetAddress() const { return address_; }

  /// Advances only the clock of the services; a game learns the new time from the next reply.
  /// `TestApplication::Step` advances both clocks.
  void PassTime(double seconds);
  void Grow(GrowArgs growth) const { Send("local.grow", std::move(growth)); }
  /// Makes the next `count` commands named `action` fail; "director" is a game's first request.
  void Fail(const std::string& action, FaultKind kind, int32_t count = 1) const;
  void FailWithStatus(const std::string& action, int32_t status, int32_t count = 1) const;
  TarvoShared::PlayerModel GetAccount(const std::string& player_id) const;
  /// The services' log, which includes messages from games.
  std::string GetLog() const;
  /// Sends a command that only testers or battle servers may send, and returns its result.
  Corvane::Tarvo::JsonText Send(const std::string& action, Corvane::Tarvo::AnyRecord args) const;

  /// Kills the process of the services, without an orderly shutdown.
  void Kill();
  /// Restarts the services at the same address. They forget `Fail`, and `Grow` for new accounts.
  void Restart();
  /// Whether the process that this object has started is still running.
  bool IsRunning();

 private:
  static constexpr int64_t START_TIME = 1'782'129'600'000;

  void Start(const std::string& port);
  void ReportComplaints() const;
  void SetClock(int64_t time) const;

  const ServicesFolder folder_;
  const Options options_;
  FileLock use_;
  int clock_file_ = -1;
  /// The part of a millisecond by which the clock is late.
  double passed_ = 0;
  pid_t process_ = 0;
  std::string address_;
};

}  // namespace Vantor
