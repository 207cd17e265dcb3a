/*
 * Supplies configuration values that are computed or come from outside the code: preference keys,
 * lookups by environment name, secrets, and version strings from the build's macros. Keys and
 * secrets aren't cached, so each call reads their source again.
 */
#include <algorithm>
#include <cstdlib>

#include "content/configs/environment_constants.h"
#include "content/configs/pref_constants.h"
#include "content/configs/revision_info.h"
#include "content/configs/secrets.h"
#include "content/configs/settings.h"
#include "core/utils/string_utils.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "platform/text.h"

namespace Vantor::inline Configs {

// The parts are joined in this order without a separator. Another order, device or environment
// gives another key, under which values stored earlier aren't found.
static std::string GetPlayerKey(std::string_view begin) {
  const Settings& settings = Settings::GetInstance();
  return std::string(begin) + settings.DeviceId + settings.SelectedEnv;
}
std::string PrefConstants::GetPlayerIdPref() { return GetPlayerKey(PREF_PLAYER_ID); }
std::string PrefConstants::GetPlayerSecretPref() { return GetPlayerKey(PREF_PLAYER_SECRET); }
std::string PrefConstants::GetPlayerNamePref() { return GetPlayerKey(PREF_PLAYER_NAME); }

std::optional<std::string_view> EnvironmentConstants::GetServerByName(std::string_view name) {
  if (!Pellix::Text::EqualsIgnoreCase(name, "remote")) return std::nullopt;
  return SERVER_REMOTE;
}
std::optional<std::string_view> EnvironmentConstants::GetRelayChatAppIdByName(std::string_view) {
  return std::nullopt;
}
bool EnvironmentConstants::GetRealAuthByName(std::string_view) { return false; }
bool EnvironmentConstants::IsStagingEnvByName(std::string_view) { return false; }

// The variable wins over the file, even if it is set but empty. For "api_key" that is
// `VANTOR_API_KEY`, then the first line starting with `API_KEY=`, in upper case. If
// `VANTOR_SECRETS` names a missing file, the shipped one isn't tried and the result is empty.
std::string Secrets::GetSecretValue(std::string_view name) {
  const std::string upper_name = Pellix::Text::ToUpper(name);
  if (const char* value = std::getenv(("VANTOR_" + upper_name).c_str())) return value;
  const char* path = std::getenv("VANTOR_SECRETS");
  const std::string file = path ? path : Pellix::Folders::GetShipped() + "/secrets";
  if (!Pellix::Files::Exists(file)) return "";
  const Pellix::Bytes content = Pellix::Files::ReadAll(file);
  for (std::string line : Pellix::StringUtils::StringToList(Pellix::AsText(content), "\n")) {
    if (Pellix::StringUtils::RemovePrefix(line, upper_name + "="))
      return std::string(Pellix::Text::Trim(line));
  }
  return "";
}

#define VERSION_SHORT VANTOR_MAJOR "." VANTOR_MINOR "." VANTOR_PATCH
const char* const RevisionInfo::MAJOR = VANTOR_MAJOR;
const char* const RevisionInfo::MINOR = VANTOR_MINOR;
const char* const RevisionInfo::PATCH = VANTOR_PATCH;
const char* const RevisionInfo::BUILD_NUMBER = "000000001";
const char* const RevisionInfo::BUILD_PHASE = "RC";
// Only literals can be joined like this, so the build number and phase are repeated and must match
// the constants above.
const char* const RevisionInfo::APP_VERSION = VERSION_SHORT "-000000001_RC";
const char* const RevisionInfo::APP_VERSION_SHORT = VERSION_SHORT;
const char* const RevisionInfo::SCM_REVISION = VANTOR_REVISION;

}  // namespace Vantor::inline Configs
