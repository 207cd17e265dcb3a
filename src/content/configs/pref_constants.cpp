#include "content/configs/pref_constants.h"

#include "content/configs/settings.h"

namespace Vantor::inline Configs {

static std::string GetPlayerKey(const char* begin) {
  return begin + Settings::GetInstance().DeviceId + PrefConstants::GetSelectedEnv();
}

const std::string& PrefConstants::GetSelectedEnv() { return Settings::GetInstance().SelectedEnv; }
std::string PrefConstants::GetPlayerIdPref() { return GetPlayerKey(PREF_PLAYER_ID); }
std::string PrefConstants::GetPlayerSecretPref() { return GetPlayerKey(PREF_PLAYER_SECRET); }
std::string PrefConstants::GetPlayerNamePref() { return GetPlayerKey(PREF_PLAYER_NAME); }

}  // namespace Vantor::inline Configs
