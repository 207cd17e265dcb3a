#pragma once

#include <cstdint>
#include <string>

#include "content/configs/named_constants.h"

namespace Vantor::inline Configs {

/// This application's ids at outside services. Whoever ships it enters the ids of their own
/// accounts; none is secret.
struct AuthConstants {
  using Text = const char*;

  VANTOR_NAMED_CONSTANTS(
      (Text, ATTRIBUTION_APP_ID_IOS, ""),
      (Text, ATTRIBUTION_APP_ID_ANDROID, ""),
      (Text, MARKETING_ANALYTICS_API_KEY, "Rq7Lm2WzXp4Ny9Kb3Hvt"),
      (int32_t, MARKETING_ANALYTICS_API_ID, 1000),
      (Text, GOOGLE_MESSAGING_ID, ""),
      (Text, CRASH_REPORTER_APP_ID_IOS, "5b0f8c2e7a94d13f6c8e05b2d97a41c3e6f82d09"),
      (Text, CRASH_REPORTER_APP_ID_ANDROID, "a71e2d94c08b5f36e1d7290ab4c8e65f12d9b0e7"),
      (Text, SLUICEWAY_USER, ""))

  /// The content pipeline's user in the environment of this name; empty if there is none.
  static Text GetSluicewayUserByName(const std::string& name) {
    return FindConstant<Text, AuthConstants>("SLUICEWAY_USER_" + name).value_or("");
  }
};

}  // namespace Vantor::inline Configs
