#include "app/content_startup_tasks.h"

#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/qvy_file.h"
#include "content/schema/device_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "platform/culture.h"
#include "platform/preferences.h"
#include "platform/resources.h"

namespace Vantor {

using Pellix::Bytes;
using Pellix::Lang;
using Pellix::Service;

/// A battle server shows nothing, and an automated run is not read by anybody.
static bool HasReader() {
  const Settings& settings = Settings::GetInstance();
  return !settings.IsHeadlessServer && !settings.EnableAutomation;
}

static std::optional<Bytes> LoadSheetFile(const std::string& path) {
  return Pellix::Resources::LoadBytes(path + Constants::QVY_EXT);
}

bool EmbeddedStringsStartupTask::OnStart() {
  if (!HasReader()) return true;
  std::string chosen = Pellix::Preferences::GetText(PrefConstants::PREF_LOCALE);
  if (LoadEmbeddedStrings(chosen)) return true;
  std::string device = Pellix::Culture::GetDeviceLocale();
  if (device != chosen && LoadEmbeddedStrings(device)) return true;
  std::string fallback = Lang::DEFAULT_LOCALE;
  if (chosen != fallback && device != fallback && LoadEmbeddedStrings(fallback)) return true;
  Debug::LogError("Unable to load embedded strings");
  return false;
}

bool EmbeddedStringsStartupTask::OnProgress(float) { return false; }

bool EmbeddedStringsStartupTask::LoadEmbeddedStrings(std::string& locale) {
  static const std::vector<std::string> kAvailable(Constants::AVAILABLE_LOCALES.begin(),
                                                   Constants::AVAILABLE_LOCALES.end());
  if (locale.empty() || !Lang::ConvertToAvailableLocale(locale, kAvailable)) return false;
  const std::string file = Constants::EMBEDDED_STRINGS_FILE_PREFIX + locale + Constants::JSON_EXT;
  std::optional<Bytes> content = LoadSheetFile("strings/" + file);
  if (!content && locale == Lang::DEFAULT_LOCALE) {
    Debug::LogError("Unable to load default embedded strings file: " + file);
  } else if (!content) {
    Debug::LogInfo("Unable to load embedded strings file: " + file);
  }
  if (!content) return false;
  Debug::LogInfo("Using locale: " + locale);
  Service::GetLang().SetLocale(locale);
  Service::GetLang().AddStrings(Pellix::QvyFile(std::move(*content)));
  return true;
}

bool PatchStartupTask::OnStart() {
  Pellix::ContentDatabase& content = Service::GetContentDatabase();
  for (const char* patch : Constants::DEFAULT_PATCHES) {
    std::optional<Bytes> bytes = LoadSheetFile(std::string("patches/") + patch);
    if (!bytes || !content.ApplyPatch(std::move(*bytes))) {
      Debug::LogErrorFormat("Patch failed to load: {0}", patch);
      return false;
    }
  }
  const auto get_constant = [&](std::string_view name) {
    return content.GetString(name, GameConstantsColumnId::Value, "");
  };
  Service::GetLang().InitializeAvailableLocales(get_constant("SETTINGS_ALL_LOCALES"),
                                                get_constant("SETTINGS_ALL_LANGUAGES"));
  return true;
}

bool PatchStartupTask::OnProgress(float) { return false; }

bool ExternalStringsStartupTask::OnStart() {
  if (!HasReader()) return true;
  Lang& lang = Service::GetLang();
  std::optional<Bytes> bytes = LoadSheetFile(
      "strings/" + (Constants::STRINGS_FILE_PREFIX + lang.GetLocale() + Constants::JSON_EXT));
  if (bytes) lang.AddStrings(Pellix::QvyFile(std::move(*bytes)));
  return true;
}

}  // namespace Vantor
