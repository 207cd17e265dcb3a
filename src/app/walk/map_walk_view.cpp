/*
 * Gives a running walk its models, camera, light and sound. The constructor asks for everything at
 * once and the answers come through callbacks, each of which lowers `loads_`; `TryShow` reveals
 * the scene when that count is zero and the art and light loaders are done as well. Bodies belong
 * to the simulation: the view attaches view components to them, lets its three systems move these,
 * and takes them off again in the destructor.
 */
#include "app/walk/map_walk_view.h"

#include "app/walk/map_walk.h"
#include "app/walk/sim_walk.h"
#include "app/walk/walk_camera.h"
#include "app/walk/walk_figure.h"
#include "assets/content_loading_utils.h"
#include "camera_input/camera_layer.h"
#include "content/configs/pref_constants.h"
#include "content/configs/settings.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/host/view.h"
#include "core/utils/engine_utils.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/system_manager.h"
#include "platform/audio/audio_events.h"
#include "platform/system/preferences.h"

namespace Vantor {

/// What the sound banks call a row of the sheet `Audio`.
static std::string GetSoundName(std::string_view uid) {
  // Empty if the row or its event name is missing.
  return std::string(
      Service::GetContentDatabase().GetString(uid, AudioColumnId::AudioMiddlewareEventName, ""));
}

MapWalkView::MapWalkView(const MapWalk& walk)
    : art_(walk.GetMap(), walk.GetMapUid()),
      lighting_(walk.GetMapUid()),
      dust_(Service::GetAssetManager().Load("fx_footstep")),
      camera_(SceneObject::Create("WalkCamera")) {
  // Registered while still empty; a body joins its system when its model has come.
  for (ViewSystem* system : GetSystems())
    Service::GetView().GetViewSystems().AddViewSystem(*system);
  if (Settings::GetInstance().EnableAudio) LoadSounds(walk.GetMapUid());

  const ContentDatabase& content = Service::GetContentDatabase();
  const std::vector<SimWalk::Hero>& heroes = walk.GetClient().GetHeroes();
  for (const SimWalk::Hero& hero : heroes) {
    Entity& body = *hero.Body.Get();
    const std::string& uid = body.Get<CharacterComponent>()->CharacterUid;
    AddBody(body, content.GetString(uid, CharactersColumnId::AssetName, ""), CameraLayer::CHARACTER,
            [this](Entity& shown) { SetUpHero(shown); });
  }
  for (const EntityHandle& object : walk.GetClient().GetObjects()) {
    const std::string& uid = object.Get()->Get<DynamicObjectComponent>()->DynamicObjectUid;
    AddBody(*object.Get(), content.GetString(uid, DynamicObjectsColumnId::AssetName, ""),
            CameraLayer::WORLD, [this](Entity& shown) {
              // Most of what `AddBody` does suits any object, but only those that levitate need a
              // system to move them.
              if (shown.Get<LevitationSimComponent>()) levitation_.AddEntity(shown);
            });
  }
  // The camera stays off until `TryShow`, so that no half-loaded map is seen.
  camera_->SetActive(false);
  // Follows the first hero, or nothing if no hero found a place on the map.
  camera_->Add<WalkCamera>(heroes.empty() ? EntityHandle() : heroes.front().Body);
}

MapWalkView::~MapWalkView() {
  for (ViewSystem* system : GetSystems()) {
    Service::GetView().GetViewSystems().RemoveViewSystem(*system);
  }
  for (const EntityHandle& handle : bodies_) {
    Entity* body = handle.Get();
    // A body may have left the world before the view does; its handle is then empty.
    if (!body) continue;
    body->Detach<PrimaryAssetComponent>();
    body->Detach<LocationViewComponent>();
    body->Detach<MovementViewComponent>();
    body->Detach<RotationViewComponent>();
  }
  Destroy(camera_);
  Destroy(bank_);
}

bool MapWalkView::TryShow() {
  // May be called each frame: until everything is there it changes nothing.
  if (loads_ > 0 || !art_.IsLoaded() || !lighting_.IsLoaded()) return false;
  art_.Show();
  lighting_.Apply(art_.GetMapRoot());
  camera_->SetActive(true);
  return true;
}

void MapWalkView::LoadSounds(std::string_view map_uid) {
  constexpr const char* kBank = "AudioMain";
  AudioEvents::Post("mus/vol", AudioAction::SetVolume,
                    Preferences::GetFloat(PrefConstants::PREF_MUSIC_VOLUME, 1));
  AudioEvents::Post("sfx/vol", AudioAction::SetVolume,
                    Preferences::GetFloat(PrefConstants::PREF_EFFECTS_VOLUME, 1));
  const std::string music =
      GetSoundName(Service::GetContentDatabase().GetString(map_uid, MapsColumnId::MusicUid, ""));
  AssetManager& assets = Service::GetAssetManager();
  assets.AddToManifest(kBank, ContentLoadingUtils::GetAudioPath(Constants::AUDIO_MAIN_FILE),
                       WebAssetType::BundledObject, WebAssetLocation::WebServer);
  // Counted before the request, so that the balance holds even if the callback comes within the
  // call.
  loads_++;
  bank_asset_ = assets.Load(kBank, [this, music](const Ref<EngineObject>& asset) {
    loads_--;
    // An asset that is no scene object leaves `bank_` empty, yet the load counts as done, so
    // missing sound cannot keep the map from being shown.
    if (const auto blueprint = As<SceneObject>(asset)) bank_ = SceneObject::Copy(blueprint);
    // Only now, since the bank that holds the sounds has to be in the scene first.
    AudioEvents::Post(music, AudioAction::Play);
  });
}

// Loads the model and, once it is there, places it by the state that the simulation has at that
// moment, not by that of the request. The body may have moved in between.
void MapWalkView::AddBody(Entity& body, std::string_view asset_name, int layer,
                          std::function<void(Entity&)> on_shown) {
  bodies_.emplace_back(&body);
  loads_++;
  Service::GetAssetManager().LoadAndInstantiatePrimaryAsset(
      body, asset_name, [this, layer, on_shown = std::move(on_shown)](bool, Entity& entity) {
        // Whether the load succeeded is not asked: a failed one counts as finished too, and the
        // object that is there in its place is set up alike.
        loads_--;
        const auto& place = *entity.Get<LocationSimComponent>();
        const Ref<SceneObject>& model = entity.Get<PrimaryAssetComponent>()->GetObject();
        EngineUtils::SetLayerRecursively(model, layer, CameraLayer::WHITELISTED_CHANGEABLE_LAYERS);
        model->SetRotation(place.GetSimObject()->GetRotation());
        auto& location = entity.Attach<LocationViewComponent>();
        location.SetHeightOffset(place.GetHeightOffset());
        location.MoveTo(place.GetGroundPosition());
        on_shown(entity);
      });
}

// Runs after `AddBody` has attached the `LocationViewComponent`, which it reads. Position and
// facing are taken from the body first, so that the hero does not start from a default pose; only
// then do the systems get it.
void MapWalkView::SetUpHero(Entity& hero) {
  hero.Attach<MovementViewComponent>().StopMoving(
      hero.Get<LocationViewComponent>()->GetGroundPosition());
  hero.Attach<RotationViewComponent>().SetFacing(
      hero.Get<RotationSimComponent>()->GetCurrentFacingDir());
  movement_.AddEntity(hero);
  rotation_.AddEntity(hero);
  // The figure sits on the model and keeps a pointer to the hero.
  hero.Get<PrimaryAssetComponent>()->GetObject()->Add<WalkFigure>(&hero, dust_,
                                                                  GetSoundName("audio_footstep"));
}

}  // namespace Vantor
