/*
 * Lends pooled scene objects under handles and takes them back. The first request for an asset
 * creates its `Pool` and starts the load; requests wait in `Waiting` until that load settles, and
 * later ones are served at once. An instance moves from `Idle` to `live_` in `Lend`, and back in
 * `Remove`, which is reached from `ReturnVFX` or when its time runs out in `OnViewFrameTime`.
 * Entries of `live_` and waiting callbacks point to their `Pool`, which relies on `std::map` not
 * moving its elements when others are added.
 */
#include "presentation/vfx_manager.h"

#include <algorithm>
#include <utility>

#include "camera_input/camera_layer.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/time/view_time_engine.h"
#include "core/utils/engine_utils.h"
#include "game/game_service.h"
#include "platform/animation/particle_system.h"
#include "presentation/timelines/action_factory.h"

namespace Vantor {
namespace {

constexpr int32_t kPreloadCount = 10;
constexpr int32_t kMostPreloaded = 100;

// Picks the sheet by the kind of action, since both have such a column. A count of 1000 is logged
// and cut to 100.
int32_t ReadPreloadCount(std::string_view action_id) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const Column column = ActionFactory::IsVfxAction(action_id)
                            ? ActionVFXColumnId::VfxPreloadCount
                            : ProjectilesColumnId::VfxPreloadCount;
  const int32_t count = content.GetInt(action_id, column, kPreloadCount);
  if (count <= kMostPreloaded) return count;
  Debug::LogErrorFormat("VfxPreloadCount of {0} in {1}: {2} is more than {3}", action_id,
                        GetSpec(content.GetSchema(), column.Sheet).Name, count, kMostPreloaded);
  return kMostPreloaded;
}

// Goes through the whole hierarchy, since an effect can have particle systems on nested objects.
void SetEmission(const SceneObject& object, bool is_on) {
  if (const auto particles = object.Get<ParticleSystem>()) particles->SetEmissionEnabled(is_on);
  for (int i = 0; i < object.GetChildCount(); i++) SetEmission(*object.GetChild(i), is_on);
}

}  // namespace

VFXManager::VFXManager() : root_(SceneObject::Create("VFXPools")) {
  Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
}

VFXManager::~VFXManager() {
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
  ClearAllVFX();
  Destroy(root_);
}

void VFXManager::ApplyQualitySettings(const Ref<SceneObject>& root) {
  const RenderingManager* rendering = GameService::GetView().RenderingManager.Get();
  if (rendering && root) rendering->GetVFXQualityManager().ApplyQualitySettings(root);
}

VFXManager::Pool& VFXManager::GetPoolOrLoad(std::string_view vfx_id) {
  if (const auto found = pools_.find(vfx_id); found != pools_.end()) return found->second;
  // The entry has to exist before the load starts, because the callback writes to it through this
  // iterator.
  const auto entry = pools_.emplace(vfx_id, Pool()).first;
  entry->second.Asset =
      Service::GetAssets().Load(vfx_id, [this, entry](const Ref<EngineObject>& asset) {
        OnLoaded(entry->second, entry->first, As<SceneObject>(asset));
      });
  return entry->second;
}

void VFXManager::OnLoaded(Pool& pool, std::string_view vfx_id, const Ref<SceneObject>& blueprint) {
  // Also set when the load failed. Otherwise later requests would wait for a load that is already
  // over.
  pool.IsSettled = true;
  pool.Blueprint = blueprint;
  if (blueprint) {
    // Done once on the blueprint, so that the instances copied from it have these settings from
    // the start.
    ApplyQualitySettings(blueprint);
    EngineUtils::SetLayerRecursively(blueprint, CameraLayer::WORLD,
                                     CameraLayer::WHITELISTED_CHANGEABLE_LAYERS);
  } else {
    Debug::LogErrorFormat("VFX failed to load {0}", vfx_id);
  }
  // Any callback may clear all effects, and the pool with them.
  const std::string id(vfx_id);
  for (const auto& go_on : std::exchange(pool.Waiting, {})) {
    // Finding the id isn't enough: a callback may clear the effects and request the same one
    // again, which makes a new pool that is still loading. The id is a copy because `vfx_id` views
    // the key of the entry that may be gone.
    if (const auto found = pools_.find(id); found == pools_.end() || !found->second.IsSettled) {
      return;
    }
    Debug::Guard(go_on);
  }
}

Ref<SceneObject> VFXManager::MakeInstance(const Pool& pool) {
  const Ref<SceneObject> instance = EngineUtils::InstantiateSceneObject(pool.Blueprint, root_);
  instance->SetActive(false);
  return instance;
}

// The handle is given out before the load ends, so that the caller can cancel with it. If the load
// fails, the handle never gets an instance, and `ReturnVFX` ignores it.
int32_t VFXManager::Lend(std::string_view vfx_id, auto use) {
  Pool& pool = GetPoolOrLoad(vfx_id);
  const int32_t handle = ++last_handle_;
  auto lend = [this, &pool, handle, use = std::move(use)] {
    if (!pool.Blueprint) return;
    if (pool.Idle.empty()) pool.Idle.push_back(MakeInstance(pool));
    live_.push_back({handle, &pool, pool.Idle.back()});
    pool.Idle.pop_back();
    use(live_.back());
  };
  if (pool.IsSettled) {
    lend();
  } else {
    pending_.push_back(handle);
    pool.Waiting.emplace_back([this, handle, lend = std::move(lend)] {
      // `ReturnVFX` takes a cancelled handle out of `pending_`, so nothing is erased here and
      // nothing is lent.
      if (std::erase(pending_, handle) > 0) lend();
    });
  }
  return handle;
}

int32_t VFXManager::Show(std::string_view vfx_id, const Vector3& position,
                         const Quaternion& rotation, float time) {
  return Lend(vfx_id, [position, rotation, time](Live& live) {
    live.TimeLeft = time;
    live.Object->SetPosition(position);
    live.Object->SetRotation(rotation);
    // Comes after placing it, so that a reused instance isn't active at its previous position.
    live.Object->SetActive(true);
  });
}

int32_t VFXManager::ShowVFXAt(std::string_view vfx_id, const Vector3& position, float time) {
  return Show(vfx_id, position, {}, time);
}

int32_t VFXManager::ShowVFXAtAndFacing(std::string_view vfx_id, const Vector3& position,
                                       const Vector3& facing_position, float time) {
  return Show(vfx_id, position, Quaternion::Look(facing_position - position), time);
}

int32_t VFXManager::ShowVFXAt(std::string_view vfx_id, const SceneObject& anchor, float time) {
  return Show(vfx_id, anchor.GetPosition(), anchor.GetRotation(), time);
}

int32_t VFXManager::GetVFX(std::string_view vfx_id,
                           std::function<void(const VFXObject&)> on_ready) {
  return Lend(vfx_id, [on_ready = std::move(on_ready)](const Live& live) {
    // Passes a copy instead of the `Live` entry. `on_ready` may request another effect, which can
    // reallocate `live_`. If the effect is already loaded, this runs before `GetVFX` returns.
    on_ready({live.Object, live.Handle});
  });
}

void VFXManager::ReturnVFX(int32_t vfx_handle, float removal_time) {
  if (std::erase(pending_, vfx_handle) > 0) return;
  const auto live = std::find_if(live_.begin(), live_.end(),
                                 [&](const Live& other) { return other.Handle == vfx_handle; });
  // Handles count up and aren't reused, so an old one finds nothing here even if its instance has
  // been lent again.
  if (live == live_.end()) return;
  if (removal_time <= 0 || !live->Object) return Remove(live - live_.begin());
  SetEmission(*live->Object, false);
  // Tells `Remove` to switch the emission on again for the next use.
  live->IsShutOff = true;
  live->TimeLeft = removal_time;
}

void VFXManager::OnViewFrameTime(float dt) {
  // Runs backwards because `Remove` fills the gap with the last entry. With three entries,
  // removing index 1 moves index 2 there, which has already had its turn in this frame.
  for (size_t i = live_.size(); i-- > 0;) {
    float& left = live_[i].TimeLeft;
    if (left < 0) continue;
    left -= dt;
    if (left <= 0) Remove(i);
  }
}

void VFXManager::Remove(size_t index) {
  const Live live = std::exchange(live_[index], live_.back());
  live_.pop_back();
  // An instance that was destroyed along with its parent just leaves `live_`; `Lend` makes a new
  // one when `Idle` is empty.
  if (!live.Object || !root_) return;
  live.Object->SetActive(false);
  // Takes it off the model it may hang on, so that it doesn't get destroyed with that model.
  live.Object->SetParent(root_, Keep::Local);
  if (live.IsShutOff) SetEmission(*live.Object, true);
  live.From->Idle.push_back(live.Object);
}

void VFXManager::PreloadVFX(std::string_view action_id, std::string_view vfx_id,
                            std::function<void(bool)> on_loaded) {
  Pool& pool = GetPoolOrLoad(vfx_id);
  if (pool.IsSettled) return on_loaded(pool.Blueprint != nullptr);
  const int32_t count = ReadPreloadCount(action_id);
  pool.Waiting.emplace_back([this, &pool, count, on_loaded = std::move(on_loaded)] {
    while (pool.Blueprint && std::ssize(pool.Idle) < count) pool.Idle.push_back(MakeInstance(pool));
    on_loaded(pool.Blueprint != nullptr);
  });
}

void VFXManager::ClearAllVFX() {
  // Goes before `pools_`, since the entries point into it. `last_handle_` keeps its value, so
  // handles from before can't match effects lent later.
  for (const Live& live : std::exchange(live_, {})) Destroy(live.Object);
  for (const auto& [id, pool] : pools_) {
    for (const Ref<SceneObject>& instance : pool.Idle) Destroy(instance);
  }
  pools_.clear();
  pending_.clear();
}

void VFXManager::ReapplyVFXQualitySettings() {
  // The blueprint is null while a pool is loading, which is ignored; `OnLoaded` applies the
  // settings then.
  for (const auto& [id, pool] : pools_) ApplyQualitySettings(pool.Blueprint);
}

}  // namespace Vantor
