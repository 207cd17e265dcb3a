#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

namespace Vantor::inline Configs {

/// The backend environment for which this program is built.
struct EnvironmentConstants {
  using Text = const char*;

  static constexpr Text ENVIRONMENT_NAME = "PROD";
  static constexpr bool IS_STAGING_ENV = false;
  static constexpr bool IS_OVERRIDE_ALLOWED = false;
  static constexpr bool REAL_AUTH = true;
  /// The director, which names all other servers.
  static constexpr Text SERVER_REMOTE = "http://localhost:1080/config/v1/getClientConfig";
  static constexpr Text CONTENT_HOST_LOCAL = "localhost";
  static constexpr int32_t CONTENT_PORT_LOCAL = 1080;
  static constexpr Text CONTENT_BASE_URL_REMOTE_GCS = "https://localhost/content/";
  static constexpr Text RELAY_MASTER_SERVER_DNPC = "10.0.0.1";
  static constexpr Text RELAY_APP_ID_PEC = "a3d90e72-5c18-4b6f-8e2d-7f05c4b19a63";
  static constexpr Text RELAY_APP_ID_CHAT = "5e2c7a90-3b41-4f8d-9c06-d18a2f4e6b37";
  static constexpr Text ENVIRONMENT_USER_SELECT = "DEVXX";
  static constexpr Text ENVIRONMENT_DEFAULT_SELECTION = "DEV01";
  static constexpr std::array<Text, 17> ENVIRONMENT_NAMES_NONPROD = {
      "DEV01", "DEV02", "DEV03", "DEV04", "DEV05",   "DEV06",   "DEV09",   "DEV10",  "DEV11",
      "DEV12", "DEV13", "DEV14", "DEV15", "STAGE01", "STAGE02", "STAGE03", "STAGE04"};
  static constexpr std::array<Text, 1> ENVIRONMENT_NAMES_PROD = {"PROD"};

  // What another environment would use, by its name in any case. This build knows only "remote".
  static std::optional<std::string_view> GetServerByName(std::string_view name);
  static std::optional<std::string_view> GetRelayChatAppIdByName(std::string_view name);
  static bool GetRealAuthByName(std::string_view name);
  static bool IsStagingEnvByName(std::string_view name);
};

}  // namespace Vantor::inline Configs
