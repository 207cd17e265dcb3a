#include "app/content_startup_tasks.h"

#include "assets/content_loading_utils.h"
#include "assets/embedded_assets_manifest.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/qvy_file.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "game/event_id.h"
#include "platform/scenes/resources.h"
#include "platform/system/folders.h"
#include "platform/system/preferences.h"
#include "platform/text/culture.h"

namespace Vantor {

using Pellix::AssetHandle;
using Pellix::AssetManager;
using Pellix::Bytes;
using Pellix::Lang;
using Pellix::Service;
using Pellix::WebAssetLocation;

/// A battle server shows nothing, and an automated run is not read by anybody.
static bool HasReader() {
  const Settings& settings = Settings::GetInstance();
  return !settings.IsHeadlessServer && !settings.EnableAutomation;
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
  const std::string file =
      Constants::EMBEDDED_STRINGS_FILE_PREFIX + locale + Constants::JSON_EXT + Constants::QVY_EXT;
  std::optional<Bytes> content = Pellix::Resources::LoadBytes("strings/" + file);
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

/// Without a server, the content that was built with the program is read from its folder.
static Pellix::ContentManagerOptions GetContentOptions() {
  const Settings& settings = Settings::GetInstance();
  const std::string server = settings.GetExtra("ContentBaseUrl", "");
  if (server.empty()) return {.ContentBaseUrl = Pellix::Folders::GetShipped() + "/content"};
  return {.Mode = Pellix::ContentManagerMode::Remote,
          .ContentBaseUrl = server,
          .ManifestVersion = settings.GetExtraInt("ContentManifestVersion", 0),
          .ManifestPath = Constants::CONTENT_MANIFEST,
          .PlatformManifestPath = Constants::PLATFORM_CONTENT_MANIFEST};
}

bool ContentManagerStartupTask::OnStart() {
  manager_ = std::make_unique<Pellix::ContentManager>(GetContentOptions());
  load_ = manager_->Load(*Service::GetWebManager());
  return false;
}

bool ContentManagerStartupTask::OnProgress(float) {
  if (!manager_ || !load_.IsDone()) return false;
  if (load_.HasFailed()) {
    Debug::LogError("Content manager failed to initialize.");
    manager_ = nullptr;
    return false;
  }
  Service::GetAssetManager().SetContentManager(std::move(manager_));
  return true;
}

/// Registers a sheet file of the content server; its name.
static std::string AddDataFile(const char* kind, const std::string& name) {
  const auto file = ContentLoadingUtils::GetDataFile(kind, name + Constants::QVY_EXT);
  ContentLoadingUtils::AddBinaryToManifest(file);
  return file.Name;
}

static std::optional<Bytes> GetBytes(const AssetHandle& handle) {
  const auto asset = Pellix::As<Pellix::TextAsset>(handle.Get());
  if (!asset) return std::nullopt;
  return Bytes(asset->GetBytes().begin(), asset->GetBytes().end());
}

bool PatchStartupTask::OnStart() {
  std::vector<AssetManager::Order> orders;
  for (const char* patch : Constants::DEFAULT_PATCHES) {
    orders.push_back({AddDataFile(Constants::PATCHES_SUBDIR, patch)});
  }
  patches_ = Service::GetAssetManager().MultiLoad(std::move(orders), [this] { ApplyPatches(); });
  return false;
}

bool PatchStartupTask::OnProgress(float) { return is_done_; }

void PatchStartupTask::ApplyPatches() {
  Pellix::ContentDatabase& content = Service::GetContentDatabase();
  for (const AssetHandle& patch : patches_) {
    std::optional<Bytes> bytes = GetBytes(patch);
    if (!bytes || !content.ApplyPatch(std::move(*bytes))) {
      Debug::LogError("Patch failed to load.");
      return;
    }
  }
  patches_.clear();
  const auto get_constant = [&](std::string_view name) {
    return content.GetString(name, GameConstantsColumnId::Value);
  };
  Service::GetLang().InitializeAvailableLocales(get_constant("SETTINGS_ALL_LOCALES"),
                                                get_constant("SETTINGS_ALL_LANGUAGES"));
  is_done_ = true;
}

/// False if the server has another version, which then counts.
static bool Reclassify(const std::string& bundle, const std::string& crc) {
  if (Service::GetAssetManager().ReclassifyAsEmbedded(bundle, crc)) return true;
  Debug::LogWarningFormat(
      "Did not reclassify asset as embedded: {0}.\nA newer external version may be available.",
      bundle);
  return false;
}

bool EmbeddedAssetsStartupTask::OnStart() {
  AssetManager& assets = Service::GetAssetManager();
  if (!HasReader() ||
      assets.GetContentManager()->GetOptions().Mode == Pellix::ContentManagerMode::Local) {
    assets.SetCrcValidationEnabled(false);
    return true;
  }
  const EmbeddedAssetsManifest embedded = EmbeddedAssetsManifest::Load();
  Pellix::Boxed<int32_t> skipped;
  for (const auto& [bundle, crc] : embedded.ArtAssets) {
    if (!Reclassify(bundle, crc)) skipped.Value++;
  }
  for (const auto* files :
       {&embedded.BehaviorAssets, &embedded.MapAssets, &embedded.ScriptAssets}) {
    for (const auto& [bundle, crc] : *files) {
      const std::string name =
          ContentLoadingUtils::GetQvyFileWithExtension(bundle.substr(0, bundle.find('.')));
      ContentLoadingUtils::AddBinaryToManifest({name, bundle}, WebAssetLocation::StreamingAssets)
          ->Crc = crc;
      if (!Reclassify(bundle, crc)) skipped.Value++;
    }
  }
  if (skipped.Value > 0) {
    Debug::LogInfoFormat(
        "{0} embedded assets are being skipped, since different external versions are available",
        skipped.Value);
  }
  Service::GetClientEventManager().SendEvent(EventId::EmbeddedAssetsNotReclassified, &skipped);
  return true;
}

bool ExternalStringsStartupTask::OnStart() {
  if (!HasReader()) return true;
  Lang& lang = Service::GetLang();
  const std::string file = Constants::STRINGS_FILE_PREFIX + lang.GetLocale() + Constants::JSON_EXT;
  strings_ =
      Service::GetAssetManager().Load(AddDataFile(Constants::STRINGS_SUBDIR, file),
                                      [this, &lang](const Pellix::Ref<Pellix::EngineObject>&) {
                                        if (std::optional<Bytes> bytes = GetBytes(strings_)) {
                                          lang.AddStrings(Pellix::QvyFile(std::move(*bytes)));
                                        }
                                        is_done_ = true;
                                      });
  return false;
}

bool ExternalStringsStartupTask::OnProgress(float) { return is_done_; }

}  // namespace Vantor
