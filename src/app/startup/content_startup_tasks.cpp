/*
 * Takes the start from an unknown content source to a patched content database. The first task
 * settles the addresses and versions, the second loads the `ContentManager` with them and hands it
 * to the asset manager, and the third loads the patches and applies them. The order matters,
 * because each task uses what the one before it left behind. Content that can't be had is fatal:
 * the failing task reports it and never becomes done.
 */
#include "app/startup/content_startup_tasks.h"

#include "analytics/analytics.h"
#include "assets/content_loading_utils.h"
#include "backend/client/connection/tarvo_client.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/device_sheets.h"
#include "content/sheet_writer.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "game/fatal_error.h"
#include "platform/system/folders.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

static ContentManagerOptions FindContentSource() {
  const Settings& settings = Settings::GetInstance();
  // An address in the settings wins over the backend's, and then the manifest names come from the
  // constants. Otherwise the client must already know both the manifest path and the address, or
  // this throws.
  if (!settings.ContentBaseUrl.empty()) {
    return {.Mode = ContentManagerMode::Remote,
            .ContentBaseUrl = settings.ContentBaseUrl,
            .ManifestVersion = settings.ContentManifestVersion,
            .ManifestPath = Constants::CONTENT_MANIFEST,
            .PlatformManifestPath = Constants::PLATFORM_CONTENT_MANIFEST};
  }
  const TarvoClient* client = TarvoClient::GetInstance();
  if (!client || client->GetManifestPath().empty() || client->GetContentBaseUrl().empty()) {
    throw ArgumentException("TarvoClient is not initialized");
  }
  return {.Mode = ContentManagerMode::Remote,
          .ContentBaseUrl = client->GetContentBaseUrl(),
          .ManifestVersion = client->GetManifestVersion(),
          .ManifestPath = client->GetManifestPath(),
          .PlatformManifestPath = client->GetPlatformManifestPath()};
}

bool ContentAuthStartupTask::OnStart() {
  Analytics::BeginRegion(ProfilerRegionId::DevAuth);
  options_ = FindContentSource();
  // No request is made here; the success path is called directly, so the options are complete and
  // `is_done_` is set before this returns.
  OnTokenRequestSuccess("");
  return false;
}

void ContentAuthStartupTask::OnTokenRequestSuccess(std::string token) {
  options_.AccessToken = std::move(token);
  is_done_ = true;
  Analytics::EndRegion(ProfilerRegionId::DevAuth);
}

void ContentAuthStartupTask::OnTokenRequestFailure(std::string_view message) {
  // `is_done_` stays false, so the content manager isn't started with these options.
  FailFatally(FatalErrorEnum::SluicewayAuth, message);
  Analytics::EndRegion(ProfilerRegionId::DevAuth);
}

bool ContentManagerStartupTask::OnStart() {
  // The options are read here, so the authorisation task must be done by now.
  manager_ = std::make_unique<ContentManager>(auth_->GetOptions());
  load_ = manager_->Load(*Service::GetWebManager());
  return false;
}

bool ContentManagerStartupTask::OnProgress(float) {
  if (!manager_ || !load_.IsDone()) return false;
  if (load_.HasFailed()) {
    // With the manager gone, the check at the top returns early in later frames, and the failure
    // is reported only once.
    manager_ = nullptr;
    Debug::LogError("Content manager failed to initialize.");
    FailFatally(FatalErrorEnum::ContentManagerStartup,
                Service::GetLang().Get(StringId::FMS_LOAD_ERROR_DESC));
    return false;
  }
  // Handed over only after a successful load, so the asset manager never gets one that is half
  // ready. This also empties `manager_`.
  Service::GetAssets().SetContentManager(std::move(manager_));
  return true;
}

void FailOnContent(std::string_view reason) {
  // The log gets the exact reason, while the player sees a general translated message.
  Debug::LogError(reason);
  FailFatally(FatalErrorEnum::PatchFileLoad,
              Service::GetLang().Get(StringId::PATCH_LOAD_ERROR_DESC));
}

/// The patches that the backend has named. If there are none, a server uses the default ones.
static std::vector<std::string> ListPatches() {
  const TarvoClient* client = TarvoClient::GetInstance();
  if (client && !client->GetPatches().empty()) return client->GetPatches();
  // A device with a client but no patches gets an empty list, which `OnStart` treats as fatal.
  // Without a client, the defaults apply on a device too.
  if (client && !Settings::GetInstance().IsHeadlessServer) return {};
  return {Constants::DEFAULT_PATCHES.begin(), Constants::DEFAULT_PATCHES.end()};
}

/// `name`: as the backend lists it, such as "base.json" or "patches/abtests/cheap.json".
static ContentLoadingUtils::DataFile GetPatchFile(std::string name) {
  std::string folder = Constants::PATCHES_SUBDIR;
  // Both prefixes are optional. "patches/abtests/cheap.json" loses first "patches/" and then
  // "abtests/", leaving "cheap.json" in the folder "patches/abtests"; "base.json" is left as it
  // is, in "patches".
  StringUtils::RemovePrefix(name, folder + "/");
  if (StringUtils::RemovePrefix(name, std::string(Constants::ABTESTS_SUBDIR) + "/")) {
    folder = folder + "/" + Constants::ABTESTS_SUBDIR;
  }
  return ContentLoadingUtils::GetDataFile(folder, name + Constants::QVY_EXT);
}

bool PatchStartupTask::OnStart() {
  std::vector<AssetManager::Order> orders;
  for (const std::string& patch : ListPatches()) {
    const ContentLoadingUtils::DataFile file = GetPatchFile(patch);
    ContentLoadingUtils::AddBinaryToManifest(file);
    // Counts arrivals for the progress display only. The contents are read later, when all the
    // patches are there.
    orders.push_back({file.Name, [this](const Ref<EngineObject>&) { arrived_++; }});
  }
  if (orders.empty()) {
    FailOnContent("TarvoClient was not initialized properly");
  } else {
    patches_ = Service::GetAssets().MultiLoad(std::move(orders), [this] { ApplyPatches(); });
  }
  return false;
}

bool PatchStartupTask::OnProgress(float dt) {
  const int count = static_cast<int>(patches_.size());
  // With one of four patches here, the bar creeps on from the first quarter. Once all have
  // arrived, or the list has been cleared, it is left alone.
  if (arrived_ < count) CreepOn(dt, arrived_, count);
  return is_done_;
}

/// For shorter matches; server and devices need the same setting.
static bool ApplyTimeLimit(ContentDatabase& content) {
  const int32_t seconds = Settings::GetInstance().PvpTimeLimit;
  // Zero or less keeps the limit from the content and counts as success. A setting of 120 becomes
  // a sheet with one row, which sets PVP_TIME_LIMIT to "120" and is applied like any other patch.
  return seconds <= 0 ||
         content.ApplyPatch(WriteSheetFile(std::vector<SheetSource>{
             {.Name = "GameConstants",
              .Columns = {{"Uid"}, {"Value"}},
              .Rows = {{std::string("PVP_TIME_LIMIT"), std::to_string(seconds)}}}}));
}

void PatchStartupTask::ApplyPatches() {
  ContentDatabase& content = Service::GetContentDatabase();
  // Patches are applied in the order of the list, whatever order they arrived in. The first bad
  // one ends the loop, and those before it stay applied.
  for (const AssetHandle& patch : patches_) {
    const Ref<TextAsset> file = As<TextAsset>(patch.Get());
    if (!file || !content.ApplyPatch(file->CopyBytes())) {
      return FailOnContent("Patch failed to load.");
    }
  }
  patches_.clear();
  // Applied after the listed patches, so that none of them can replace the limit from the
  // settings.
  if (!ApplyTimeLimit(content)) return FailOnContent("The time limit of matches does not fit.");
  // Faulty constants are logged one by one, but don't stop the start.
  for (const std::string& fault : TarvoShared::GameConstants::FindFaults(content)) {
    Debug::LogError(fault);
  }
  const auto get_constant = [&](std::string_view name) {
    return content.GetString(name, GameConstantsColumnId::Value);
  };
  // The locales come from constants that the patches may change, so they are read only now.
  Service::GetLang().InitializeAvailableLocales(get_constant("SETTINGS_ALL_LOCALES"),
                                                get_constant("SETTINGS_ALL_LANGUAGES"));
  is_done_ = true;
}

}  // namespace Vantor
