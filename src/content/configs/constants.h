#pragma once

#include <array>
#include <cstdint>

namespace Vantor::inline Configs {

/// Names and numbers that many parts of the game share.
struct Constants {
  using Text = const char*;

  // Files and folders of content.
  static constexpr Text JSON_EXT = ".json";
  static constexpr Text QVY_EXT = ".qvy";  // Sheet files end in ".json.qvy".
  static constexpr Text ASSETBUNDLE_EXT = ".assetbundle";
  static constexpr Text QUALITY_LEVEL_HD_EXT = ".hd";
  static constexpr Text ASSETS_SUBDIR = "assets";
  static constexpr Text AUDIO_SUBDIR = "audio";
  static constexpr Text PATCHES_SUBDIR = "patches";
  static constexpr Text STRINGS_SUBDIR = "strings";
  static constexpr Text ABTESTS_SUBDIR = "abtests";
  static constexpr Text MAPS_SUBDIR = "maps";
  static constexpr Text SCRIPTS_SUBDIR = "scripts";
  static constexpr Text BEHAVIORS_SUBDIR = "behaviors";
  static constexpr Text UI_SUBDIR = "ui";
  static constexpr Text ASSETBUNDLES_SUBDIR = "assetbundles";
  static constexpr Text ASSETBUNDLE_TARGET = "android";
  static constexpr Text ASSETS_TARGET_SUBDIR = "assets/assetbundles/android";
  static constexpr Text STRINGS_FILE_PREFIX = "strings_";  // Followed by the locale.
  static constexpr Text EMBEDDED_STRINGS_FILE_PREFIX = "embedded_strings_";
  static constexpr Text ASSET_MANIFEST_FILE = "asset_manifest";
  static constexpr Text ASSET_SIM_DATA_FILE = "asset_sim_data";
  static constexpr Text AUDIO_MAIN_FILE = "audio_main";
  static constexpr Text UI_MANIFEST = "ui_manifest";
  static constexpr Text MAP_CONTENTS_MANIFEST = "map_contents_manifest";
  static constexpr Text SCRIPT_CONTENTS_MANIFEST = "script_contents_manifest";
  static constexpr Text BEHAVIOR_CONTENTS_MANIFEST = "behavior_contents_manifest";
  static constexpr Text CONTENT_MANIFEST = "manifest.json";
  static constexpr Text PLATFORM_CONTENT_MANIFEST = "manifest.android";  // The binary manifest.
  static constexpr Text EMBEDDED_ASSETS_MANIFEST = "embedded_assets.json";
  /// The patches that a battle server loads when the backend names none.
  static constexpr std::array<Text, 2> DEFAULT_PATCHES = {"base.json", "loot.json"};

  static constexpr Text PLAYER_ONE_CHARACTER_ID = "charRook";
  static constexpr Text PLAYER_TWO_CHARACTER_ID = "charVesper";
  static constexpr Text PLAYER_THREE_CHARACTER_ID = "charEmber";
  static constexpr Text PLAYER_FOUR_CHARACTER_ID = "charMarrow";
  /// The first heroes. Later ones are only defined by the content.
  static constexpr std::array<Text, 6> PLAYER_CHARACTERS = {PLAYER_ONE_CHARACTER_ID,
                                                            PLAYER_TWO_CHARACTER_ID,
                                                            PLAYER_THREE_CHARACTER_ID,
                                                            PLAYER_FOUR_CHARACTER_ID,
                                                            "charTansy",
                                                            "charOsric"};

  // Prefixes of text ids. The uid of what the text describes follows.
  static constexpr Text STRINGS_NAME_PREFIX = "name_";
  static constexpr Text STRINGS_DESCRIPTION_PREFIX = "description_";
  static constexpr Text STRINGS_LORE_PREFIX = "lore_";
  static constexpr Text STRINGS_APPREARANCE_PREFIX = "appearance_";
  static constexpr std::array<Text, 11> AVAILABLE_LOCALES = {"en-US", "es-LA", "fr-FR", "de-DE",
                                                             "it-IT", "pt-BR", "zh-CN", "zh-TW",
                                                             "ja-JP", "ko-KR", "ru-RU"};

  // Matches and teams.
  static constexpr int32_t MATCH_PLAYER_COUNT_DEFAULT = 2;
  static constexpr int32_t MAX_RANK = 5;
  static constexpr char TEAM_A = 'a';
  static constexpr char TEAM_B = 'b';
  static constexpr char DRAW_TEAM = '=';
  static constexpr char LOSS_TEAM = '!';  // Every side lost.
  static constexpr char CANCEL_TEAM = '-';
  static constexpr char TEAM_INVALID = 'x';
  // Followed by a team's letter. "group_a" is the `GroupComponentData` row for members of "team_a".
  static constexpr Text TEAM_PREFIX = "team_";
  static constexpr Text GROUP_PREFIX = "group_";
  static constexpr Text DRAW_TEAM_ID = "draw";
  static constexpr Text ALL_LOSS_TEAM_ID = "all_loss";
  static constexpr Text SERVER_DEFAULT_ARENA_MAP = "vexpvp1";
  static constexpr float LINEAR_WIPE_TIME = 1;  // Seconds.

  // Prefixes of backend commands, which say who may send them.
  static constexpr Text TARVO_AUTH_PREFIX = "player.";
  static constexpr Text SHARED_KEY_AUTH_PREFIX2 = "external2.";  // Battle servers.
  static constexpr Text GUILD_PREFIX = "guild.";

  // The realtime service.
  static constexpr Text RELAY_SERVER_PORT = "5055";
  static constexpr Text RELAY_APP_VERSION = "1.0";
  static constexpr Text RELAY_GAME_NICKNAME = "Mossgrove";
  static constexpr Text TRANSPORT_RELAY = "RELAY";
  static constexpr Text TRANSPORT_NULL = "NULL";  // Within the process.
  static constexpr Text TRANSPORT_SERVER = "SERVER";
  static constexpr Text TRANSPORT_SOCKET = "SOCKET";
  static constexpr Text NETWORK_MODE_CLIENT = "client";
  static constexpr Text NETWORK_MODE_SERVER = "server";
  static constexpr Text NETWORK_MODE_HOST = "host";

  // Names of objects in formulas.
  static constexpr Text VARIABLE_CONST = "const";
  static constexpr Text VARIABLE_CHARACTER = "character";
  static constexpr Text VARIABLE_ENTITY = "entity";

  static constexpr Text LOG_CONFIG = "logConfig";  // A preference: which appender logs what.
  static constexpr Text CAMERA_CONTROL_KEY = "CameraControl";
  static constexpr Text CAM_FOLLOW_DISTANCE = "CAM_FOLLOW_DISTANCE";
  static constexpr Text MINIMUM_MEMORY_FOR_UI_CACHING = "MINIMUM_MEMORY_FOR_UI_CACHING";
  static constexpr Text LOAD_SCREEN_NAME = "ui_title";
  static constexpr Text SCENE_LOADER_NAME = "SceneLoader";
  static constexpr Text GOOGLE_PLAY_URL = "market://details?id=";  // The application's id follows.

  // The game reads none of these.
  static constexpr Text UI_BUNDLE_EXT = ".assetbundle";
  static constexpr Text DEV_SUBDIR = "dev";
  static constexpr Text AUDIO_TARGET_SUBDIR = "audio/assetbundles/android";
  static constexpr Text APP_STORE = "g";
  static constexpr Text STRINGS_MISSION_TITLE_PREFIX = "msg_mission_start_title_";
  static constexpr Text STRINGS_MISSION_DESC_PREFIX = "msg_mission_start_desc_";
  static constexpr int32_t MATCH_PLAYER_COUNT_MAX = 6;
  static constexpr int32_t MATCH_CHARACTERS_COUNT = 2;
  static constexpr int32_t MAX_TEAM_SIZE = 3;
  static constexpr Text DEFAULT_LEVEL_ID = "level_1";
  static constexpr Text CHEATS_PREFIX = "cheats.";
  static constexpr Text LAUNCH_COMMAND = "launchvantor";
  static constexpr Text LAUNCH_COMMAND_RUN_TEST = "RunTest";
  static constexpr Text LAUNCH_COMMAND_USE_GAME_SERVER = "UseGameServer";
  static constexpr Text APP_STORE_URL = "http://localhost/vantor";
};

}  // namespace Vantor::inline Configs
