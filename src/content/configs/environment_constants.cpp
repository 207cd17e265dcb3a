#include "content/configs/environment_constants.h"

#include "platform/text/format.h"

namespace Vantor::inline Configs {

using Pellix::Format;

std::optional<const char*> EnvironmentConstants::GetServerByName(std::string_view name) {
  return GetValue<Text>(Format("SERVER_{0}", name));
}

std::optional<const char*> EnvironmentConstants::GetRelayChatAppIdByName(std::string_view name) {
  return GetValue<Text>(Format("RELAY_APP_ID_CHAT_{0}", name));
}

bool EnvironmentConstants::GetRealAuthByName(std::string_view name) {
  return GetValue<bool>(Format("REAL_AUTH_{0}", name)).value_or(false);
}

bool EnvironmentConstants::IsStagingEnvByName(std::string_view name) {
  return GetValue<bool>(Format("IS_STAGING_ENV_{0}", name)).value_or(false);
}

}  // namespace Vantor::inline Configs
