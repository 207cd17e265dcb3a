#include "content/configs/settings.h"

#include <cassert>

#include "assets/content_manager.h"
#include "content/configs/pref_constants.h"
#include "content/configs/secrets.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "platform/numbers.h"
#include "platform/preferences.h"
#include "platform/text.h"

namespace Vantor::inline Configs {

namespace {

using Pellix::ContentManagerMode;
using Pellix::Numbers;
using Pellix::Preferences;
using Pellix::StringUtils;

Settings* instance = nullptr;

void Parse(std::string_view text, bool& value) {
  value = StringUtils::ParseBool(Pellix::Text::Trim(text));
}
void Parse(std::string_view text, int32_t& value) {
  if (Numbers::ParseInt32(text, value) == Numbers::ParseResult::Ok) return;
  Debug::LogWarningFormat("Settings could not parse int {0}", text);
}
void Parse(std::string_view text, float& value) {
  if (Numbers::ParseFloat(text, value) == Numbers::ParseResult::Ok) return;
  Debug::LogWarningFormat("Settings could not parse float {0}", text);
}
void Parse(std::string_view text, std::string& value) { value = text; }
void Parse(std::string_view text, std::optional<std::string>& value) { value = text; }

}  // namespace

Settings::Settings() {
  instance = this;
  ClientGaeAuthHeader = Secrets::GetSecretValue(Secrets::CLIENT_GAE_AUTH_HEADER);
  TarvoSharedSecret2 = Secrets::GetSecretValue(Secrets::RELAY_SHARED_SECRET2);
}

Settings::~Settings() {
  if (instance == this) instance = nullptr;
}

Settings& Settings::GetInstance() {
  assert(instance && "there are no settings");
  return *instance;
}

void Settings::Set(std::string_view name, std::string_view value) {
  bool is_setting = false;
  VisitFields([&](std::string_view field_name, auto field) {
    if (field_name != name) return;
    is_setting = true;
    Parse(value, this->*field);
  });
  if (!is_setting) extras_.insert_or_assign(std::string(name), value);
}

std::string Settings::GetExtra(std::string_view key, std::string_view fallback) const {
  const auto found = extras_.find(key);
  return found == extras_.end() ? std::string(fallback) : found->second;
}

int32_t Settings::GetExtraInt(std::string_view key, int32_t fallback) const {
  const auto found = extras_.find(key);
  if (found != extras_.end()) Parse(found->second, fallback);
  return fallback;
}

void Settings::LoadPreferences() {
  struct Override {
    std::string Key;
    const char* Setting;
    bool IsUserDefined = false;
  };
  const Override overrides[] = {
      {PrefConstants::PREF_LOCAL_WEBSERVER_URL, "LocalWebHost"},
      {PrefConstants::PREF_SINGLE_PLAYER_ENABLE_NETWORK, "SinglePlayerEnableNetwork"},
      {PrefConstants::PREF_NETWORK_MODE, "NetworkMode", true},
      {PrefConstants::PREF_LOG_NETWORK, "LogNetwork"},
      {PrefConstants::PREF_LOG_TRANSPORT, "LogTransport"},
      {PrefConstants::PREF_LOG_SCRIPTS, "LogScripts"},
      {PrefConstants::PREF_LOG_LOADING, "LogLoading"},
      {PrefConstants::GetPlayerNamePref(), "PlayerName"},
      {PrefConstants::PREF_MAP, "ArenaMapId", true},
      {PrefConstants::PREF_SERVER_REGION, "RelaySelectedRegion", true},
      {PrefConstants::PREF_USE_WEBSOCKET, "RelayUseWebsocket", true},
  };
  for (const Override& override : overrides) {
    if (!Preferences::Has(override.Key)) continue;
    Set(override.Setting, Preferences::GetText(override.Key));
    if (override.IsUserDefined) SetUserDefined(override.Setting);
  }

  const std::string content_mode = Preferences::GetText(PrefConstants::PREF_CONTENT_MODE);
  if (!content_mode.empty()) {
    const auto mode = StringUtils::ParseEnum<ContentManagerMode>(content_mode);
    ContentMode = Pellix::EnumTable<ContentManagerMode>::GetName(mode);
  }
  if (Preferences::Has(PrefConstants::PREF_MATCH_ROOM_NAME)) {
    const std::string room = Preferences::GetText(PrefConstants::PREF_MATCH_ROOM_NAME);
    if (room == PrefConstants::PREF_NULL) {
      ClearUserDefined("MatchRoomName");
    } else {
      MatchRoomName = room;
      SetUserDefined("MatchRoomName");
    }
  }
  if (Preferences::Has(PrefConstants::PREF_MATCH_IMMEDIATE)) {
    MatchImmediate = Preferences::GetInt(PrefConstants::PREF_MATCH_IMMEDIATE) == 1;
    SetUserDefined("MatchImmediate");
  }
  if (Preferences::Has(PrefConstants::PREF_IS_BOT_MATCH)) {
    IsBotMatch = true;
    SetUserDefined("IsBotMatch");
  }
}

void Settings::LoadLaunchParameters(std::span<const std::string> arguments) {
  for (const std::string_view argument : arguments) {
    const size_t equals = argument.find('=');
    if (argument.starts_with('-') || equals == std::string_view::npos) continue;
    const std::string_view name = argument.substr(0, equals);
    if (name == "TarvoSharedSecret2" || name == "ClientGaeAuthHeader") {
      Debug::LogErrorFormat("{0} cannot be given as an argument: see Secrets", name);
      continue;
    }
    Set(name, argument.substr(equals + 1));
    SetUserDefined(name);
  }
  if (IsHeadlessServer && TarvoSharedSecret2.empty()) {
    Debug::LogError("This server cannot sign its commands: VANTOR_RELAY_SHARED_SECRET2 is not set");
  }
}

}  // namespace Vantor::inline Configs
