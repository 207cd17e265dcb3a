/*
 * Loads each kind of character once and hands out its models, making new ones when none are idle.
 * `Preload` creates the pool that `Take` and `Return` look up without a check, so it has to come
 * first. A failed load also ends as loaded, so that callers waiting for it go on.
 */
#include "presentation/bodies/character_pools.h"

#include <utility>

#include "camera_input/camera_layer.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/entity_ref.h"
#include "platform/animation/animator.h"
#include "teams/character_utils.h"

namespace Vantor {

CharacterPools::~CharacterPools() {
  // Destroys the idle models only; one that was taken and not returned is left to its holder.
  for (const auto& [uid, pool] : pools_) {
    for (const Ref<SceneObject>& model : pool.Idle) Destroy(model);
  }
}

void CharacterPools::Preload(std::string_view character_uid, int copies,
                             std::function<void()> on_done) {
  const auto [entry, is_new] = pools_.try_emplace(std::string(character_uid));
  Pool& pool = entry->second;
  // Tops the pool up instead of adding to it: with 3 idle, `copies` of 5 makes 2 more. The
  // reference to the pool stays valid because map nodes don't move.
  const auto fill = [&pool, copies, on_done = std::move(on_done)] {
    while (std::ssize(pool.Idle) < copies) pool.Idle.push_back(MakeModel(pool));
    if (on_done) on_done();
  };
  if (pool.IsLoaded) return fill();
  pool.Waiting.emplace_back(fill);
  if (!is_new) return;

  std::vector<AssetManager::Order> orders = {
      {std::string(CharacterUtils::GetAssetName(character_uid))}};
  const std::string_view controller = CharacterUtils::GetAnimationNameForBattle(character_uid);
  if (!controller.empty()) orders.push_back({std::string(controller)});
  const auto on_loaded = [&pool] {
    pool.IsLoaded = true;
    // The list is emptied before the calls, so a callback may call `Preload` again.
    Debug::GuardEach(std::exchange(pool.Waiting, {}));
  };
  const bool is_loading = Debug::Guard(
      [&] { pool.Assets = Service::GetAssets().MultiLoad(std::move(orders), on_loaded); });
  if (is_loading) return;
  // The load has failed. The battle still waits for the character, which is shown as a cube.
  pool.Assets.resize(1);
  on_loaded();
}

bool CharacterPools::IsLoaded(std::string_view character_uid) const {
  const auto entry = pools_.find(character_uid);
  return entry != pools_.end() && entry->second.IsLoaded;
}

Ref<SceneObject> CharacterPools::MakeModel(const Pool& pool) {
  const Ref<SceneObject> blueprint = As<SceneObject>(pool.Assets.front().Get());
  const Ref<SceneObject> model =
      blueprint ? EngineUtils::InstantiateSceneObject(blueprint) : SceneObject::CreateCube();
  model->SetActive(false);
  model->Add<EntityRef>();
  EngineUtils::SetLayerRecursively(model, CameraLayer::CHARACTER);
  const Ref<Animator> animator = model->Get<Animator>();
  // Without a controller the last asset is the model itself; the cast then gives null and the
  // animator is left as it is.
  const Ref<AnimatorController> controller = As<AnimatorController>(pool.Assets.back().Get());
  if (animator && controller) animator->SetController(controller);
  return model;
}

Ref<SceneObject> CharacterPools::Take(std::string_view character_uid) {
  Pool& pool = pools_.find(character_uid)->second;
  if (pool.Idle.empty()) return MakeModel(pool);
  const Ref<SceneObject> model = pool.Idle.back();
  pool.Idle.pop_back();
  return model;
}

void CharacterPools::Return(std::string_view character_uid, const Ref<SceneObject>& model) {
  model->SetActive(false);
  pools_.find(character_uid)->second.Idle.push_back(model);
}

}  // namespace Vantor
