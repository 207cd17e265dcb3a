#include "content/configs/settings.h"

#include <algorithm>
#include <cassert>
#include <utility>
#include <vector>

#include "assets/content_manager.h"
#include "content/configs/pref_constants.h"
#include "content/configs/secrets.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/system/preferences.h"
#include "platform/text/text.h"

namespace Vantor::inline Configs {

namespace {

using Pellix::ContentManagerMode;
using Pellix::Numbers;
using Pellix::Preferences;
using Pellix::StringUtils;

Settings* instance = nullptr;

/// Not allowed as arguments, which other users of the machine can read.
constexpr std::pair<Settings::Text Settings::*, const char*> kSecrets[] = {
    {&Settings::ClientGaeAuthHeader, Secrets::CLIENT_GAE_AUTH_HEADER},
    {&Settings::TarvoSharedSecret2, Secrets::RELAY_SHARED_SECRET2},
    {&Settings::GameServicesPassword, Secrets::GAME_SERVICES_PASSWORD}};

// These functions return null if the text is valid, otherwise a description of valid texts.

const char* Parse(std::string_view text, bool& value) {
  const std::string_view word = Pellix::Text::Trim(text);
  value = StringUtils::ParseBool(word);
  const auto is = [&](std::string_view no) { return Pellix::Text::EqualsIgnoreCase(word, no); };
  return value || is("false") || is("off") || is("f") || is("0") ? nullptr : "true or false";
}
const char* Parse(std::string_view text, int32_t& value) {
  return Numbers::ParseInt32(text, value) == Numbers::ParseResult::Ok ? nullptr : "a whole number";
}
const char* Parse(std::string_view text, float& value) {
  return Numbers::ParseFloat(text, value) == Numbers::ParseResult::Ok ? nullptr : "a number";
}
const char* Parse(std::string_view text, auto& value) {
  value = text;
  return nullptr;
}

/// Returns a message if the text is invalid.
std::optional<std::string> TryRead(std::string_view name, std::string_view text, auto& value) {
  const char* expected = Parse(text, value);
  if (!expected) return std::nullopt;
  return Pellix::Format("{0} takes {1}, not \"{2}\"", name, expected, text);
}

void Read(std::string_view name, std::string_view text, auto& value) {
  if (const auto mistake = TryRead(name, text, value)) Debug::LogWarning(*mistake);
}

}  // namespace

Settings::Settings() {
  instance = this;
  for (const auto& [setting, name] : kSecrets) this->*setting = Secrets::GetSecretValue(name);
}

Settings::~Settings() {
  if (instance == this) instance = nullptr;
}

Settings& Settings::GetInstance() {
  assert(instance && "there are no settings");
  return *instance;
}

void Settings::Set(std::string_view name, std::string_view value) {
  if (name.empty()) {
    Debug::LogWarning("Settings got a value without a name");
    return;
  }
  bool is_setting = false;
  VisitFields([&](std::string_view field_name, auto field) {
    if (field_name != name) return;
    is_setting = true;
    Read(name, value, this->*field);
  });
  if (!is_setting) extras_.insert_or_assign(std::string(name), value);
}

std::string Settings::GetExtra(std::string_view key, std::string_view fallback) const {
  const auto found = extras_.find(key);
  return found == extras_.end() ? std::string(fallback) : found->second;
}

int32_t Settings::GetExtraInt(std::string_view key, int32_t fallback) const {
  const auto found = extras_.find(key);
  if (found != extras_.end()) Read(key, found->second, fallback);
  return fallback;
}

void Settings::LoadPreferences() {
  using Keys = PrefConstants;
  const auto take = [this](const std::string& key, auto setting) {
    if (Preferences::Has(key)) Read(key, Preferences::GetText(key), this->*setting);
  };
  take(Keys::PREF_SINGLE_PLAYER_ENABLE_NETWORK, &Settings::SinglePlayerEnableNetwork);
  take(Keys::PREF_LOG_NETWORK, &Settings::LogNetwork);
  take(Keys::PREF_LOG_TRANSPORT, &Settings::LogTransport);
  take(Keys::PREF_LOG_SCRIPTS, &Settings::LogScripts);
  take(Keys::PREF_LOG_LOADING, &Settings::LogLoading);
  take(Keys::GetPlayerNamePref(), &Settings::PlayerName);
  if (const Text host = Preferences::GetText(Keys::PREF_LOCAL_WEBSERVER_URL); !host.empty()) {
    LocalWebHost = host;
  }
  if (const Text mode = Preferences::GetText(Keys::PREF_CONTENT_MODE); !mode.empty()) {
    ContentMode = Pellix::EnumTable<ContentManagerMode>::GetName(
        StringUtils::ParseEnum<ContentManagerMode>(mode));
  }

  // These are the player's own choices, which the backend leaves alone.
  const auto choose = [this](const char* key, auto setting, const auto& value) {
    if (!Preferences::Has(key)) return;
    this->*setting = value;
    SetUserDefined(GetName(setting));
  };
  const auto choose_text = [&](const char* key, Text Settings::*setting) {
    choose(key, setting, Preferences::GetText(key));
  };
  choose_text(Keys::PREF_NETWORK_MODE, &Settings::NetworkMode);
  choose_text(Keys::PREF_MAP, &Settings::ArenaMapId);
  choose_text(Keys::PREF_SERVER_REGION, &Settings::RelaySelectedRegion);
  if (Preferences::GetText(Keys::PREF_MATCH_ROOM_NAME) == Keys::PREF_NULL) {
    ClearUserDefined(GetName(&Settings::MatchRoomName));
  } else {
    choose_text(Keys::PREF_MATCH_ROOM_NAME, &Settings::MatchRoomName);
  }
  choose(Keys::PREF_MATCH_IMMEDIATE, &Settings::MatchImmediate,
         Preferences::GetInt(Keys::PREF_MATCH_IMMEDIATE) == 1);
  choose(Keys::PREF_IS_BOT_MATCH, &Settings::IsBotMatch, true);
  choose(Keys::PREF_USE_WEBSOCKET, &Settings::RelayUseWebsocket,
         StringUtils::ParseBool(Preferences::GetText(Keys::PREF_USE_WEBSOCKET)));
}

/// False for settings that can be set, but that no code reads.
static bool HasEffect(std::string_view name) {
  const auto is_any_of = [name](auto... settings) {
    return ((Settings::GetName(settings) == name) || ...);
  };
  return !is_any_of(&Settings::AutomationScript, &Settings::AutomationCompleteFile,
                    &Settings::AutomationBattleLength, &Settings::AutomationCharacterPreselection,
                    &Settings::RelayFrameSpikeSeconds, &Settings::IsStagingEnv,
                    &Settings::ContentMode, &Settings::LocalWebHost, &Settings::LocalWebPort,
                    &Settings::SluicewayUser, &Settings::MatchRoomName, &Settings::MatchImmediate,
                    &Settings::SinglePlayerEnableNetwork, &Settings::PvpScoreLimit,
                    &Settings::MinBattleConnectTime, &Settings::MinBattleLoadTime,
                    &Settings::TarvoLogLevel, &Settings::IsConsoleWrappingEnabled,
                    &Settings::ConsoleMaxLineWidth);
}

std::optional<std::string> Settings::RefuseArgument(std::string_view name, std::string_view value) {
  for (const auto& [setting, variable] : kSecrets) {
    if (name != GetName(setting)) continue;
    return Pellix::Format("{0} cannot be given as an argument, but as the variable VANTOR_{1}",
                          name, variable);
  }
  std::vector<std::string_view> names;
  std::optional<std::string> mistake;
  VisitFields([&](std::string_view field_name, auto field) {
    names.push_back(field_name);
    std::remove_cvref_t<decltype(std::declval<Settings&>().*field)> parsed{};
    if (field_name == name) mistake = TryRead(name, value, parsed);
  });
  if (std::ranges::find(names, name) != names.end()) return mistake;
  return Pellix::Format("There is no setting \"{0}\"; the nearest is \"{1}\"", name,
                        StringUtils::FindNearest(name, names));
}

void Settings::LoadLaunchParameters(std::span<const std::string> arguments) {
  for (const std::string_view argument : arguments) {
    const size_t equals = argument.find('=');
    if (argument.starts_with('-') || equals == std::string_view::npos) continue;
    const std::string_view name = argument.substr(0, equals);
    const std::string_view value = argument.substr(equals + 1);
    if (const auto refusal = RefuseArgument(name, value)) {
      Debug::LogError(*refusal);
      continue;
    }
    Set(name, value);
    SetUserDefined(name);
    if (!HasEffect(name)) Debug::LogWarningFormat("{0} does nothing: no part reads it", name);
  }
  if (IsHeadlessServer && TarvoSharedSecret2.empty()) {
    Debug::LogError("This server cannot sign its commands: VANTOR_RELAY_SHARED_SECRET2 is not set");
  }
}

}  // namespace Vantor::inline Configs
