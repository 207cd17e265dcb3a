/*
 * Loads the game's texts in two stages. LoadEmbeddedStrings tries the saved locale, the device's
 * locale and the default in this order, and the first one whose file loads becomes the locale of
 * Lang. ExternalStringsStartupTask builds its file name from that locale, so it has to run later.
 * Both finish at once when the settings say that there is no reader.
 */
#include "app/startup/string_startup_tasks.h"

#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/qvy_file.h"
#include "core/logging/debug.h"
#include "device/platform_controller.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "platform/scenes/resources.h"
#include "platform/system/preferences.h"

namespace Vantor {

/// False if no texts are loaded. Sets `locale` to the available locale that it has tried.
static bool LoadEmbeddedStringsOf(std::string& locale) {
  static const std::vector<std::string> kAvailable(Constants::AVAILABLE_LOCALES.begin(),
                                                   Constants::AVAILABLE_LOCALES.end());
  // The conversion may rewrite `locale`, and the caller then remembers the rewritten name.
  if (locale.empty() || !Lang::ConvertToAvailableLocale(locale, kAvailable)) return false;
  const std::string file = ContentLoadingUtils::GetQvyFileWithExtension(
      Constants::EMBEDDED_STRINGS_FILE_PREFIX + locale);
  std::optional<Bytes> content = Resources::LoadBytes("strings/" + file);
  if (!content && locale == Lang::DEFAULT_LOCALE) {
    Debug::LogError("Unable to load default embedded strings file: " + file);
  } else if (!content) {
    Debug::LogInfo("Unable to load embedded strings file: " + file);
  }
  if (!content) return false;
  Debug::LogInfo("Using locale: " + locale);
  Service::GetLang().SetLocale(locale);
  Service::GetLang().AddStrings(QvyFile(std::move(*content)));
  return true;
}

void LoadEmbeddedStrings(const OnStepDone& done) {
  if (!Settings::GetInstance().HasReader()) return done();
  const PlatformController& platform = *GameService::Get().DevicePlatformController;
  std::vector<std::string> tried;
  for (std::string locale :
       {Preferences::GetText(PrefConstants::PREF_LOCALE), platform.GetDeviceLocale().value_or(""),
        std::string(Lang::DEFAULT_LOCALE)}) {
    // `tried` holds names after conversion. If the device's locale was converted to the default
    // and its file was missing, the default is not tried a second time.
    if (std::ranges::find(tried, locale) != tried.end()) continue;
    if (LoadEmbeddedStringsOf(locale)) {
      platform.CheckForLowDiskSpace();
      return done();
    }
    tried.push_back(locale);
  }
  // `done` is not called on this path, so an awaited step doesn't let the next task start.
  FailFatally(FatalErrorEnum::EmbeddedStringsStartup, "Unable to load embedded strings", "Reload");
}

bool ExternalStringsStartupTask::OnStart() {
  if (!Settings::GetInstance().HasReader()) return true;
  const std::string name = Constants::STRINGS_FILE_PREFIX + Service::GetLang().GetLocale();
  Load(ContentLoadingUtils::GetDataFile(Constants::STRINGS_SUBDIR,
                                        ContentLoadingUtils::GetQvyFileWithExtension(name)));
  return false;
}

bool ExternalStringsStartupTask::OnLoaded(std::optional<Bytes> bytes) {
  if (!bytes) return false;
  const QvyFile texts(std::move(*bytes));
  Service::GetLang().AddStrings(texts);
  // The texts are added before this check, and a file without sheets gives the same false as
  // missing bytes.
  return texts.HasSheets();
}

}  // namespace Vantor
