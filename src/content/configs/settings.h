#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "content/configs/constants.h"
#include "content/configs/environment_constants.h"
#include "platform/system/for_each.h"

namespace Vantor::inline Configs {

/// Declares fields of `Class` as (type, name, default), and `VisitFields`, which calls
/// `visit(name, &Class::Field)` for each.
#define VANTOR_SETTINGS(Class, ...)                    \
  PELLIX_FOR_EACH(VANTOR_SETTING_FIELD, __VA_ARGS__)   \
  static void VisitFields(auto&& visit) {              \
    using Fields = Class;                              \
    PELLIX_FOR_EACH(VANTOR_SETTING_VISIT, __VA_ARGS__) \
  }
#define VANTOR_SETTING_FIELD(setting) VANTOR_SETTING_FIELD_OF setting
#define VANTOR_SETTING_FIELD_OF(Type, name, ...) Type name = __VA_ARGS__;
#define VANTOR_SETTING_VISIT(setting) VANTOR_SETTING_VISIT_OF setting
#define VANTOR_SETTING_VISIT_OF(Type, name, ...) visit(#name, &Fields::name);

/// How this run of the program behaves, apart from game balance. Every setting can be set by its
/// name. The player's preferences override the defaults, and launch arguments override both. The
/// backend may then change some settings: its own addresses, and others that aren't user-defined.
class Settings {
 public:
  using Text = std::string;
  using Extras = std::map<std::string, std::string, std::less<>>;

  /// Becomes the global instance, until it is destroyed or another one is created.
  Settings();
  Settings(const Settings&) = delete;
  Settings& operator=(const Settings&) = delete;
  ~Settings();
  static Settings& GetInstance();

  VANTOR_SETTINGS(
      Settings,
      // For automated runs, which load no texts. Delays are in seconds.
      (bool, EnableAutomation, false),
      (Text, AutomationScript, "LoadTest"),
      (Text, AutomationCompleteFile, ""),
      (int32_t, UserNumber, 0),
      (int32_t, AutomationPreConnectDelay, 0),
      (int32_t, AutomationMapLoadDelay, 0),
      (int32_t, AutomationAssetLoadDelay, 0),
      (int32_t, AutomationBattleStartDelay, 0),
      (int32_t, AutomationBattleLength, std::numeric_limits<int32_t>::max()),
      (Text, AutomationCharacterPreselection, ""),

      (bool, EnableAudio, true),

      // The realtime service. `RelayRegionOrMasterServer` is "nameserver", a region of up to 4
      // letters or the address of a master server. The director sends `RelayNameServer`.
      (Text, RelayNameServer, ""),
      (bool, RelayUseAuth, true),
      (bool, RelayUseWebsocket, false),
      (Text, RelaySelectedRegion, ""),
      (Text, RelayRegionOrMasterServer, ""),
      (Text, ApplicationId, "com.corvane.vantor"),
      (Text, RelayAppId, ""),
      (Text, RelayChatAppId, EnvironmentConstants::RELAY_APP_ID_CHAT),
      // "host:port"; without one there is no chat.
      (Text, RelayChatServer, ""),
      (float, RelayFrameSpikeSeconds, 0),

      // The backend. `TarvoServer` is the director until it has named the command server.
      (Text, SelectedEnv, EnvironmentConstants::ENVIRONMENT_NAME),
      (bool, IsStagingEnv, EnvironmentConstants::IS_STAGING_ENV),
      (bool, TarvoRealAuth, EnvironmentConstants::REAL_AUTH),
      (Text, TarvoServer, EnvironmentConstants::SERVER_REMOTE),
      (Text, TarvoLogger, ""),
      (Text, ClientGaeAuthHeader, ""),
      (Text, TarvoSharedSecret2, ""),

      // Content. If `ContentBaseUrl` is set, it and `ContentManifestVersion` replace the backend's.
      (Text, ContentBaseUrl, ""),
      (int32_t, ContentManifestVersion, 0),
      (Text, ContentMode, ""),
      (Text, LocalWebHost, EnvironmentConstants::CONTENT_HOST_LOCAL),
      (int32_t, LocalWebPort, EnvironmentConstants::CONTENT_PORT_LOCAL),
      (Text, SluicewayUser, ""),
      (int32_t, ContentCacheMegabytes, 2048),

      // Battles. `NetworkMode` is "client", "server" or "host"; if empty, the game decides.
      (Text, MatchRoomName, ""),
      (bool, MatchImmediate, false),
      (bool, SinglePlayerEnableNetwork, false),
      (Text, NetworkMode, ""),
      (Text, AlternateTransport, ""),
      (bool, IsBotMatch, false),
      (int32_t, BotLevel, 0),
      (Text, ArenaMapId, Constants::SERVER_DEFAULT_ARENA_MAP),
      (int32_t, PvpScoreLimit, 0),
      (int32_t, PvpTimeLimit, 0),
      (int32_t, MinBattleConnectTime, 0),
      (int32_t, MinBattleLoadTime, 0),
      (Text, GameServerScmRevision, "0"),
      (bool, IsViewDisabled, false),
      (bool, IsTutorialDisabled, false),

      // For a process that is the server of one match.
      (bool, IsHeadlessServer, false),
      (Text, HeadlessServerRoom, ""),
      (int32_t, HeadlessServerPlayers, 0),

      // The log: channels, then appenders.
      (bool, LogNetwork, false),
      (bool, LogTransport, false),
      (bool, LogLoading, true),
      (bool, LogPersistence, false),
      (bool, LogScripts, false),
      (bool, LogBandwidth, false),
      (bool, LogSplunk, true),
      // Writes the marketing analytics' events to "analytics.log" in the data folder.
      (bool, LogAnalytics, false),
      // Reports the frame rate and the memory in use to the backend, every few seconds.
      (bool, LogPerformance, false),
      // The phone that this machine simulates. `GameServicesPassword` enables game services with
      // that password's account, and logs achievements in "game_services.log".
      // `KeepsNotifications` stores reminders between runs in "notifications".
      (Text, GameServicesPassword, ""),
      (bool, KeepsNotifications, false),
      (bool, ShowFps, false),
      (bool, ShowWatermark, false),
      (bool, LogFile, true),
      (bool, LogEngine, true),
      (Text, TarvoLogLevel, ""),
      (Text, SplunkLogLevel, ""),
      (bool, IsConsoleWrappingEnabled, false),
      (int32_t, ConsoleMaxLineWidth, 105),

      // The player. `DeviceId` keeps the identities of several players on one machine apart.
      (Text, DeviceId, ""),
      (std::optional<Text>, PlayerId, std::nullopt),
      (std::optional<Text>, PlayerSecret, std::nullopt),
      (std::optional<Text>, PlayerName, std::nullopt))

  /// Whether somebody reads the screen: not on a battle server, nor in an automated run.
  bool HasReader() const { return !IsHeadlessServer && !EnableAutomation; }

  /// Changes the setting `name`. If there is none, keeps the value as an extra. An empty name or an
  /// invalid value only causes a warning, except that a bool becomes false.
  void Set(std::string_view name, std::string_view value);
  std::string GetExtra(std::string_view key, std::string_view fallback) const;
  int32_t GetExtraInt(std::string_view key, int32_t fallback) const;
  const Extras& GetExtras() const { return extras_; }

  /// Use `GetName(&Settings::RelayAppId)` instead of a literal, which could be misspelt.
  template <class T>
  static std::string_view GetName(T Settings::*setting) {
    std::string_view found;
    VisitFields([&]<class Field>(std::string_view name, Field Settings::*field) {
      if constexpr (std::is_same_v<Field, T>) {
        if (field == setting) found = name;
      }
    });
    return found;
  }

  void SetUserDefined(std::string_view name) { user_defined_.emplace(name); }
  void ClearUserDefined(std::string_view name) { user_defined_.erase(std::string(name)); }
  bool IsUserDefined(std::string_view name) const { return user_defined_.contains(name); }

  /// Loads the settings that the device stores for the player.
  void LoadPreferences();
  /// Why a launch argument may not have this name or value; empty if it may. Secrets are refused,
  /// since other users of the machine can read arguments.
  static std::optional<std::string> RefuseArgument(std::string_view name, std::string_view value);
  /// Takes every argument of the form "Name=value". Refused ones are logged as errors.
  void LoadLaunchParameters(std::span<const std::string> arguments);

 private:
  Extras extras_;
  std::set<std::string, std::less<>> user_defined_;
};

}  // namespace Vantor::inline Configs
