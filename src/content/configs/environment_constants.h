#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string_view>

#include "content/configs/named_constants.h"

namespace Vantor::inline Configs {

/// The backend environment for which this program is built. The addresses are for
/// development; whoever ships the game puts in their own.
struct EnvironmentConstants {
  using Text = const char*;
  template <size_t count>
  using Texts = std::array<Text, count>;

  // clang-format off
  VANTOR_NAMED_CONSTANTS(
      (Text, ENVIRONMENT_NAME, "PROD"),
      (bool, IS_STAGING_ENV, false),
      (bool, IS_OVERRIDE_ALLOWED, false),
      (bool, REAL_AUTH, true),
      // The director, which names the other servers at the start.
      (Text, SERVER_REMOTE, "http://localhost:1080/config/v1/getClientConfig"),
      (Text, CONTENT_HOST_LOCAL, "localhost"),
      (int32_t, CONTENT_PORT_LOCAL, 1080),
      (Text, CONTENT_BASE_URL_REMOTE_GCS, "https://localhost/content/"),
      (Text, RELAY_MASTER_SERVER_DNPC, "10.0.0.1"),
      (Text, RELAY_APP_ID_PEC, "a3d90e72-5c18-4b6f-8e2d-7f05c4b19a63"),
      (Text, RELAY_APP_ID_CHAT, "5e2c7a90-3b41-4f8d-9c06-d18a2f4e6b37"),
      (Text, ENVIRONMENT_USER_SELECT, "DEVXX"),
      (Text, ENVIRONMENT_DEFAULT_SELECTION, "DEV01"),
      (Texts<17>, ENVIRONMENT_NAMES_NONPROD,
       {"DEV01", "DEV02", "DEV03", "DEV04", "DEV05", "DEV06", "DEV09", "DEV10", "DEV11", "DEV12",
        "DEV13", "DEV14", "DEV15", "STAGE01", "STAGE02", "STAGE03", "STAGE04"}),
      (Texts<1>, ENVIRONMENT_NAMES_PROD, {"PROD"}))
  // clang-format on

  /// Finds a constant by its name, ignoring case.
  template <class T>
  static std::optional<T> GetValue(std::string_view name) {
    return FindConstant<T, EnvironmentConstants>(name);
  }

  // Constants of another environment, which end in its name: "remote" finds `SERVER_REMOTE`.
  static std::optional<Text> GetServerByName(std::string_view name);
  static std::optional<Text> GetRelayChatAppIdByName(std::string_view name);
  static bool GetRealAuthByName(std::string_view name);
  static bool IsStagingEnvByName(std::string_view name);
};

}  // namespace Vantor::inline Configs
