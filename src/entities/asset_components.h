#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "assets/asset_manager.h"
#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Pellix {
class EntityAssetManager;
}

namespace Vantor {

/// An entity's object in the scene, such as a copy of an asset. Keeps the asset loaded, and
/// destroys the object in its destructor.
struct EntityAsset {
  EntityAsset() = default;
  EntityAsset(EntityAsset&& other) noexcept { *this = std::move(other); }
  EntityAsset& operator=(EntityAsset&& other) noexcept {
    Destroy(Object);
    Name = std::move(other.Name);
    Handle = std::move(other.Handle);
    Object = std::exchange(other.Object, nullptr);
    return *this;
  }
  ~EntityAsset() { Destroy(Object); }

  std::string Name;
  AssetHandle Handle;
  Ref<SceneObject> Object;
};

/// An entity's model.
class PrimaryAssetComponent final : public CustomComponent<PrimaryAssetComponent> {
 public:
  /// Null while the model loads, or if there is none.
  const Ref<SceneObject>& GetObject() const { return asset_.Object; }
  /// Null while the model loads, and for an entity without one.
  static Ref<SceneObject> FindObject(const Entity& entity) {
    const auto* asset = entity.Get<PrimaryAssetComponent>();
    return asset ? asset->GetObject() : nullptr;
  }
  const std::string& GetAssetName() const { return asset_.Name; }

  /// Removes and returns the model, so that another entity can use it. If the model is still
  /// loading, the result is empty, and the model is never created.
  EntityAsset TakeAsset() {
    EntityAsset taken = std::exchange(asset_, {});
    return taken.Object ? std::move(taken) : EntityAsset();
  }
  void SetAsset(EntityAsset asset) { asset_ = std::move(asset); }

 private:
  friend class Pellix::EntityAssetManager;

  void OnDetached(Entity&) override { asset_ = {}; }

  EntityAsset asset_;
};

/// An entity's further scene objects, by keys that the caller chooses.
class SecondaryAssetsComponent final : public CustomComponent<SecondaryAssetsComponent> {
 public:
  /// Null for an unknown key, or while the object loads.
  Ref<SceneObject> GetObject(std::string_view key) const {
    const auto asset = assets_.find(key);
    return asset == assets_.end() ? nullptr : asset->second.Object;
  }

 private:
  friend class Pellix::EntityAssetManager;

  void OnDetached(Entity&) override { assets_.clear(); }

  std::map<std::string, EntityAsset, std::less<>> assets_;
};

}  // namespace Vantor
