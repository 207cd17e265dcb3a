#pragma once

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
#include "platform/system/files.h"
#include "player_model/rules/swear_filter.h"
#include "services/command_server/backend_clock.h"
#include "services/command_server/database.h"
#include "services/command_server/hourly_counts.h"
#include "services/command_server/keys.h"
#include "services/command_server/latest_players.h"
#include "services/command_server/local_args.h"
#include "services/command_server/waiting_servers.h"
#include "services/host/services_folder.h"

namespace Vantor {

struct BackendOptions {
  std::string DataFolder = {};
  /// The output of the content builder.
  std::string ContentFolder = {};
  // The addresses that games get. The second ends with "/".
  std::string CommandsUrl = {};
  std::string ContentUrl = {};
  /// "host:port"; without one, games do not chat.
  std::string ChatServer = {};
  /// See `BackendClock`.
  std::string ClockFile = {};

  // These two admit local clients without proof.
  /// A device never gives up its identity: if its account is lost, it gets a new one of that id.
  bool AdoptsUnknown = false;
  /// A player's id counts as an auth token.
  bool TrustsIds = false;
};

/// A match that needs a referee.
struct BattleServerOrder {
  std::string Room = {};
  std::string MapId = {};
  int32_t Players = 2;
  bool IsBotMatch = false;
  int32_t BotLevel = 0;
};

struct ArenaBattle {
  BattleServerOrder Order = {};
  int64_t Time = 0;
  /// It starts when the first player is there.
  bool HasServer = false;
  /// All its players are beginners.
  bool IsOfBeginners = false;
  /// Address of the player who was called last.
  std::string Address = {};
};

/// All that commands work with. One command at a time has it.
struct Backend {
  /// Throws if content or accounts cannot be read.
  explicit Backend(BackendOptions options);

  /// Between two commands: goes by the shipped content again if that has been built anew. One that
  /// cannot be read is an error in the log, and the old one stays.
  void RefreshContent();

  /// Whether it has a word that the content forbids in some language.
  bool IsRude(std::string_view text);

  /// One line for operators, whatever the text holds. What a player says counts as his, and is
  /// left out once he has said too much that day. From any thread; it never throws.
  void WriteLog(std::string_view text, std::string_view player_id = "");
  /// Reports an internal error to the operators, each kind once a minute.
  void ReportError(const std::string& what, const std::string& where);
  /// The same for refused input that only a modified game can send.
  void ReportBadInput(const std::string& what, const std::string& where);

  const BackendOptions Options;
  const ServicesFolder Folder;
  const class Keys Keys;
  class Database Database;
  BackendClock Clock;
  /// The content with the patches that games are told to load.
  ContentDatabase Content;
  int32_t ManifestVersion = 0;
  /// Whether another battle server can be started now. Without any, players meet only bots.
  std::function<bool()> HasBattleServer = [] { return false; };
  /// False if it fails.
  std::function<bool(const BattleServerOrder&)> StartBattleServer = [](const auto&) {
    return false;
  };
  /// By room; those of the last minutes.
  std::map<std::string, ArenaBattle, std::less<>> Battles;
  class WaitingServers WaitingServers;
  class LatestPlayers LatestPlayers;
  /// Whether a player may have left an alliance who is still in its chat.
  bool HasNewsForChat = true;
  /// Shuts a member who has left out of the chat. It may throw.
  std::function<void(const std::string& pass)> EndChatPass = [](const auto&) {};

  /// Queues calls of `SocialLinks::AddAlias` until all links have an alias; commands run in
  /// between.
  std::function<void()> AddSocialAliases = [] {};

  /// Accounts that were made, by address.
  HourlyCounts AccountsMade;
  /// How often each player has joined an alliance.
  HourlyCounts Joins;
  /// Passwords of game services that have not led to the sender's own game, by address.
  HourlyCounts Guesses;

  // As testers have set them.
  Tarvo::DirectorResult Director;
  TarvoShared::GetClientSettingsResult ClientSettings;
  std::optional<GrowArgs> NewAccounts;
  /// By action.
  std::map<std::string, FailArgs, std::less<>> Faults;

 private:
  void Report(const std::string& kind, const std::string& text);

  /// When the content's version was written, as it was seen last.
  std::filesystem::file_time_type content_time_ = {};
  std::optional<SwearFilter> swear_filter_;
  std::mutex log_mutex_;
  std::optional<LogFile> log_;
  size_t log_bytes_ = 0;
  /// Bytes by player, on the day `log_day_` since 1970.
  std::map<std::string, size_t> log_shares_;
  int64_t log_day_ = 0;
  /// Time of each kind's last report.
  std::map<std::string, int64_t> errors_;
};

}  // namespace Vantor
