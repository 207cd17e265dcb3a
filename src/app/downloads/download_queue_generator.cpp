#include "app/downloads/download_queue_generator.h"

#include <algorithm>

#include "app/downloads/download_lookup.h"
#include "assets/background_downloader.h"
#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "game/game_service.h"
#include "teams/character_utils.h"

namespace Vantor {

namespace {

/// A column with names of downloads, as texts or lists of texts.
struct Source {
  Column Names;
  ContentType Type;
  bool IsGated;
};

constexpr Source kSources[] = {
    {DynamicObjectsColumnId::AssetName, ContentType::LevelAsset, true},
    {UiVfxColumnId::AssetName, ContentType::UiVfx, false},
    {ActionVFXColumnId::Vfx, ContentType::LevelVfx, true},
    {EnvironmentObjectMappingColumnId::AssetName, ContentType::LevelVfx, true},
    {ProjectilesColumnId::ProjectileAssetName, ContentType::LevelVfx, true},
    {ProjectilesColumnId::ProjectileAttachment, ContentType::LevelVfx, true},
    {EventsColumnId::FeaturedCharBundleName, ContentType::UiFeaturedCharacter, false},
    {StoreBundlesColumnId::LargeAssetBundleName, ContentType::UiFeaturedCharacter, false},
    {NewspaperColumnId::FeaturedCharBundleName, ContentType::UiFeaturedCharacter, false},
};

constexpr std::pair<std::string_view, ContentType> kLights[] = {
    {"ui", ContentType::UiLightpack},
    {"level", ContentType::LevelLightpack},
    {"cinematic", ContentType::CinematicLightpack},
};

const auto& GetRows(SheetId sheet) { return Service::GetContentDatabase().GetRows(sheet); }

void AddSource(IBackgroundDownloader& downloader, const Source& source) {
  const auto add = [&](std::string_view name) {
    source.IsGated ? downloader.GateItem(name, source.Type)
                   : downloader.QueueItem(name, source.Type);
  };
  const ContentDatabase& content = Service::GetContentDatabase();
  const bool is_list = GetSpec(content.GetSchema(), source.Names).Type.IsList;
  for (const Row& row : content.GetRows(source.Names.Sheet)) {
    if (is_list) {
      std::ranges::for_each(row.GetStringArray(source.Names), add);
    } else {
      add(row.GetString(source.Names, ""));
    }
  }
}

void AddCharacters(IBackgroundDownloader& downloader) {
  for (const Row& row : GetRows(SheetId::Characters)) {
    const bool is_for_players = CharacterUtils::IsPlayerCharacterUid(row.GetUid());
    for (const auto& [name, type] : CharacterLookupUtils::GetAssets(row.GetUid())) {
      is_for_players ? downloader.QueueItem(name, type) : downloader.GateItem(name, type);
    }
  }
}

void AddLights(IBackgroundDownloader& downloader) {
  for (const Row& row : GetRows(SheetId::LightPacks)) {
    const std::string_view name = row.GetString(LightPacksColumnId::AssetName, "");
    for (const auto& [word, type] : kLights) {
      if (row.GetString(LightPacksColumnId::Type) != word) continue;
      type == ContentType::UiLightpack ? downloader.QueueItem(name, type)
                                       : downloader.GateItem(name, type);
    }
  }
}

void AddMaps(IBackgroundDownloader& downloader) {
  for (const Row& row : GetRows(SheetId::Maps)) {
    const std::string_view name = row.GetString(MapsColumnId::AssetName, "");
    if (name.empty()) continue;
    downloader.GateItem(ContentLoadingUtils::GetMapAssetPath(name).Name, ContentType::LevelMap);
  }
  for (const Row& row :
       GameService::Get().MapContentDatabase->GetRows(MapContentsManifestSheetId::MapsManifest)) {
    for (const std::string_view art : row.GetStringArray(MapsManifestColumnId::ArtAssets)) {
      downloader.GateItem(art, ContentType::LevelAsset);
    }
  }
}

void AddFile(IBackgroundDownloader& downloader, const ContentLoadingUtils::DataFile& file,
             ContentType type) {
  ContentLoadingUtils::AddBinaryToManifest(file);
  downloader.GateItem(file.Name, type);
}

void AddScriptsAndBehaviors(IBackgroundDownloader& downloader) {
  const GameService& game = GameService::Get();
  for (const Row& row :
       game.ScriptContentDatabase->GetRows(ScriptContentsManifestSheetId::ScriptsManifest)) {
    AddFile(downloader, ContentLoadingUtils::GetScriptPath(row.GetUid()), ContentType::Script);
  }
  for (const Row& row :
       game.BehaviorContentDatabase->GetRows(BehaviorContentsManifestSheetId::BehaviorsManifest)) {
    AddFile(downloader, ContentLoadingUtils::GetBehaviorTreePath(row.GetUid()),
            ContentType::Behavior);
  }
}

void AddCinematics(IBackgroundDownloader& downloader) {
  for (const Row& row : GetRows(SheetId::Cinematics)) {
    if (row.GetBool(CinematicsColumnId::IsUiCinematic)) continue;
    downloader.GateItem(row.GetString(CinematicsColumnId::AssetName, ""), ContentType::Cinematic);
  }
}

}  // namespace

void DownloadQueueGenerator::Populate(IBackgroundDownloader& downloader) {
  ContentLoadingUtils::AddAudioToManifest(Constants::AUDIO_MAIN_FILE);
  downloader.QueueItem(Constants::AUDIO_MAIN_FILE, ContentType::Audio);
  AddCharacters(downloader);
  AddLights(downloader);
  AddMaps(downloader);
  AddScriptsAndBehaviors(downloader);
  AddCinematics(downloader);
  for (const Source& source : kSources) AddSource(downloader, source);
}

}  // namespace Vantor
