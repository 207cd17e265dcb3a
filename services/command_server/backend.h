#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "backend/results/director_result.h"
#include "backend/results/login_results.h"
#include "content/content_database.h"
#include "core/vantor.h"
#include "platform/realtime/room_client.h"
#include "platform/system/files.h"
#include "player_model/rules/swear_filter.h"
#include "services/command_server/backend_clock.h"
#include "services/command_server/database.h"
#include "services/command_server/hourly_counts.h"
#include "services/command_server/keys.h"
#include "services/command_server/latest_players.h"
#include "services/command_server/local_args.h"
#include "services/host/services_folder.h"

namespace Vantor {

struct BackendOptions {
  std::string DataFolder = {};
  /// The folder "content" in the content builder's output.
  std::string ContentFolder = {};
  // The URLs at which games find the services. `ContentUrl` must end with "/".
  std::string CommandsUrl = {};
  std::string ContentUrl = {};
  /// The address of the chat service, as "host:port". If it is empty, there is no chat.
  std::string ChatServer = {};
  /// The file that `BackendClock` reads; empty for the system time.
  std::string ClockFile = {};

  // These two options let clients on the same machine log in without a secret.
  /// If a local device sends an unknown player id, create a new account with this id.
  bool AdoptsUnknown = false;
  /// Accept a local device's player id in place of an auth token.
  bool TrustsIds = false;
};

/// A match for which a battle server must be started.
struct BattleServerOrder {
  std::string Room = {};
  std::string MapId = {};
  int32_t Players = 2;
  bool IsBotMatch = false;
  int32_t BotLevel = 0;
};

/// The state that all commands share. Only one command runs at a time.
///
/// Commands must store their changes in the database, or in a TEMP table if the changes may be lost
/// when the services end. Other changes, such as to limits, aren't undone if a command is refused.
struct Backend {
  /// Throws if the content or the accounts can't be read.
  explicit Backend(BackendOptions options);

  /// Reloads the content if it was rebuilt. If that fails, logs an error and keeps the old content.
  /// Call this between two commands.
  void RefreshContent();

  /// Whether the player's game was started with the current content. With older content, the game
  /// may show old prices, and the wrong heroes in matches on a battle server.
  bool IsUpToDate(std::string_view player_id);

  /// Whether the text contains a forbidden word of any language.
  bool IsRude(std::string_view text);

  /// Writes one line to the operators' log; line breaks in the text are replaced. With `player_id`
  /// or `address`, the line counts toward the daily limits of this player and of this client
  /// address. Once one of them is exceeded, further lines are dropped. Can be called on any thread.
  /// Never throws.
  void WriteLog(std::string_view text, std::string_view player_id = "",
                std::string_view address = "");
  /// Logs an internal error for the operators, at most once a minute for each `what`.
  void ReportError(const std::string& what, const std::string& where);
  /// Logs that invalid input was refused, at most once a minute.
  void ReportBadInput(const std::string& what, const std::string& where);

  const BackendOptions Options;
  const ServicesFolder Folder;
  const class Keys Keys;
  class Database Database;
  BackendClock Clock;
  /// The game's content data, such as characters and store offers. Games load the same files.
  ContentDatabase Content;
  int32_t ManifestVersion = 0;
  /// The relay's regions. Players are only matched within a region.
  RoomClient::Regions Regions = {{RoomClient::DEFAULT_REGION, ""}};
  /// Whether another battle server can be started now. If not, players usually get bots.
  std::function<bool()> HasBattleServer = [] { return false; };
  /// Starts a battle server. Returns false if `HasBattleServer` does. Throws if the start fails.
  std::function<bool(const BattleServerOrder&)> StartBattleServer = [](const auto&) {
    return false;
  };
  class LatestPlayers LatestPlayers;
  /// Whether there may be former alliance members whose chat passes must still be revoked.
  bool HasNewsForChat = true;
  /// Revokes the chat pass of a former member. May throw.
  std::function<void(const std::string& pass)> EndChatPass = [](const auto&) {};
  /// Deletes a former member's messages from a chat channel. May throw.
  std::function<void(const std::string& channel, const std::string& talker)> DeleteTalk =
      [](const auto&, const auto&) {};

  /// Lets newer versions of the game find players whom older versions have linked to game service
  /// accounts. This work continues in the background after the function returns.
  std::function<void()> AddSocialAliases = [] {};

  /// Counts how often each player joins an alliance.
  HourlyCounts Joins;
  /// Counts each client address's possible attempts to guess the password of a game service
  /// account.
  HourlyCounts Guesses;
  // These two count the bytes that are stored for each player and each client address. Actions are
  // commands that the game has already applied to its copy of the account. They are counted
  // separately, so that a player who has sent too many can still log in.
  HourlyCounts BytesOfActions;
  HourlyCounts BytesOfOtherCommands;

  // Testers' commands can change the following members.
  Tarvo::DirectorResult Director;
  TarvoShared::GetClientSettingsResult ClientSettings;
  std::optional<GrowArgs> NewAccounts;
  /// Simulated faults, by the name of the command.
  std::map<std::string, FailArgs, std::less<>> Faults;

 private:
  void ReportFaultsOfContent();
  void Report(const std::string& kind, const std::string& text);

  /// The modification time of the content's version file when it was last read.
  std::filesystem::file_time_type content_time_ = {};
  std::optional<SwearFilter> swear_filter_;
  std::mutex log_mutex_;
  std::optional<LogFile> log_;
  size_t log_bytes_ = 0;
  /// Whether writing the last line to the log has failed.
  std::atomic<bool> is_log_broken_ = false;
  /// How many bytes each player and each client address has logged today.
  std::map<std::string, size_t, std::less<>> log_shares_;
  int64_t log_day_ = 0;
  /// When each kind of error was last reported, in milliseconds of the steady clock.
  std::map<std::string, int64_t> errors_;
};

}  // namespace Vantor
