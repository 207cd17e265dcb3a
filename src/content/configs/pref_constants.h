#pragma once

#include <string>

namespace Vantor::inline Configs {

/// The keys under which the device keeps values for the player.
struct PrefConstants {
  using Text = const char*;

  // These override settings. The texts "1", "true", "on" and "t" mean true.
  static constexpr Text PREF_CONTENT_MODE = "contentMode";
  static constexpr Text PREF_LOCAL_WEBSERVER_URL = "localWebserverUrl";
  static constexpr Text PREF_SELECTED_ENV = "selectedEnv";        // Never read.
  static constexpr Text PREF_MATCH_ROOM_NAME = "matchRoomName";   // "null" means none.
  static constexpr Text PREF_MATCH_IMMEDIATE = "matchImmediate";  // The number 1 means yes.
  static constexpr Text PREF_NETWORK_MODE = "networkMode";
  static constexpr Text PREF_MAP = "map";
  static constexpr Text PREF_SINGLE_PLAYER_ENABLE_NETWORK = "singlePlayerEnableNetwork";
  static constexpr Text PREF_LOG_NETWORK = "logNetwork";
  static constexpr Text PREF_LOG_TRANSPORT = "logTransport";
  static constexpr Text PREF_LOG_SCRIPTS = "logScripts";
  static constexpr Text PREF_LOG_LOADING = "logLoading";
  static constexpr Text PREF_IS_BOT_MATCH = "isBotMatch";  // Any value means yes.
  static constexpr Text PREF_USE_WEBSOCKET = "useWebsocket";
  static constexpr Text PREF_SERVER_REGION = "prefServerRegion";

  // The player's choices, and other things that the device stores.
  static constexpr Text PREF_MUSIC_VOLUME = "musicVolume";  // 0 to 1, like `PREF_EFFECTS_VOLUME`.
  static constexpr Text PREF_EFFECTS_VOLUME = "effectsVolume";
  static constexpr Text PREF_AIM_SENSITIVITY = "aimSensitivityXY";
  static constexpr Text PREF_AIM_INVERT_Y = "aimInvertY";
  static constexpr Text PREF_AIM_ASSIST = "aimAssist";
  static constexpr Text PREF_LOCALE = "locale";
  static constexpr Text PREF_RENDER_QUALITY_TIER = "renderQualitySettingsTier";
  static constexpr Text HAPTIC_BATTLE = "hapticBattle";
  static constexpr Text HAPTIC_BATTLE_DEFAULT = "true";
  static constexpr Text HAPTIC_MATCHMAKING = "hapticMatchmaking";
  static constexpr Text HAPTIC_MATCHMAKING_DEFAULT = "true";
  static constexpr Text PREF_RESET_QUALITY_SETTINGS = "resetQualitySettings";
  static constexpr Text PREF_IGNORE_QUALITY_SETTINGS_RESET = "ignoreQualitySettingsReset";
  static constexpr Text PREF_TIME_SINCE_QUALITY_SETTINGS_RESET = "timeSinceQualitySettingsReset";
  static constexpr Text PREF_RESET_PERFORMANCE_BENCHMARK_CHECK = "resetPerformanceBenchmarkCheck";
  static constexpr Text PREF_SHOULD_SKIP_ON_TUTORIAL_FAILURE = "shouldSkipOnTutorialFailure";

  // The backend. The first three only begin a key: see `GetPlayerIdPref`.
  static constexpr Text PREF_PLAYER_ID = "tarvoPlayerId";
  static constexpr Text PREF_PLAYER_SECRET = "tarvoPlayerSecret";
  static constexpr Text PREF_PLAYER_NAME = "playerName";
  static constexpr Text PREF_LAST_SERVER_URL = "lastServerUrl";
  static constexpr Text PREF_LAST_LOGGER_URL = "lastLoggerUrl";
  static constexpr Text PREF_LAST_DIRECTOR_VERSION = "lastDirectorVer";
  /// Seconds since 1970, in local time.
  static constexpr Text PREF_LAST_DIRECTOR_UPDATE = "lastDirectorUpdate";

  // Values, not keys.
  static constexpr Text PREF_NULL = "null";
  static constexpr Text PREF_TRUE = "true";
  static constexpr Text PREF_FALSE = "false";

  // The game reads none of these.
  static constexpr Text PREF_RUN_TESTS = "runTests";
  static constexpr Text PREF_OPEN_URL = "openURL";
  static constexpr Text PREF_START_ITEM_SET = "startItems";
  static constexpr Text PREF_AUTOPLAY = "autoplay";
  static constexpr Text PREF_DEBUG_ALERT_LOG_LEVEL = "debugAlertLogLevel";
  static constexpr Text PREF_LOG_STARTUP_TASK_TIMES = "logStartupTaskTimes";
  static constexpr Text PREVIOUS_ENV_PREF = "prev_env_pref";
  static constexpr Text PREF_FUE_START_SET = "sis_fue_v2";

  static const std::string& GetSelectedEnv();
  // A player has an identity for each device id and backend environment.
  static std::string GetPlayerIdPref();
  static std::string GetPlayerSecretPref();
  static std::string GetPlayerNamePref();
};

}  // namespace Vantor::inline Configs
