#pragma once

#include <cstdint>

namespace Vantor::inline Configs {

/// How outside services know this application. Whoever ships it puts in the ids of their accounts;
/// none is a secret.
struct AuthConstants {
  using Text = const char*;

  static constexpr Text ATTRIBUTION_APP_ID_IOS = "";
  static constexpr Text ATTRIBUTION_APP_ID_ANDROID = "";
  static constexpr Text MARKETING_ANALYTICS_API_KEY = "Rq7Lm2WzXp4Ny9Kb3Hvt";
  static constexpr int32_t MARKETING_ANALYTICS_API_ID = 0;
  static constexpr Text GOOGLE_MESSAGING_ID = "";
  static constexpr Text CRASH_REPORTER_APP_ID_IOS = "5b0f8c2e7a94d13f6c8e05b2d97a41c3e6f82d09";
  static constexpr Text CRASH_REPORTER_APP_ID_ANDROID = "a71e2d94c08b5f36e1d7290ab4c8e65f12d9b0e7";
  static constexpr Text SLUICEWAY_USER = "";
};

}  // namespace Vantor::inline Configs
