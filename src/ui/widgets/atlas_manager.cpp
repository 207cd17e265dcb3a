/*
 * Shares sprite bundles between their users and finds sprites in them by name. The manager keeps
 * weak references, while an `AtlasHold` owns a share, so an atlas goes away with its last hold.
 * `LoadAtlas` joins an existing atlas or starts a new one, whose `Read` fills the sprite table and
 * then notifies the waiting holds. `SpriteHelper` builds on this: it holds the character atlas and
 * remembers what the images showed before.
 */
#include "ui/widgets/atlas_manager.h"

#include <algorithm>
#include <string>

#include "assets/asset_manager.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/bundles/bundle.h"
#include "platform/ui/callback_list.h"
#include "platform/ui/sprite.h"

namespace Vantor {

/// One bundle of sprites, loaded or loading.
class UIAtlas {
 public:
  // The load callback captures `this`, so the atlas must stay at one address; `LoadAtlas` creates
  // it in a `shared_ptr`.
  UIAtlas(std::string_view name, WebAssetLocation location) : Name(name) {
    AssetManager& assets = Service::GetAssets();
    assets.AddToManifest(name, name, WebAssetType::Bundle, location);
    Handle = assets.Load(name, [this](const Ref<EngineObject>& asset) { Read(As<Bundle>(asset)); });
  }

  const std::string Name;
  AssetHandle Handle;
  TextMap<Ref<Sprite>> Sprites;
  bool IsLoaded = false;
  Event<> OnLoaded;

 private:
  void Read(const Ref<Bundle>& bundle) {
    // Set before `OnLoaded` is sent, so that listeners who ask `AtlasHold::IsLoaded` get true.
    IsLoaded = true;
    if (bundle) {
      for (const Ref<EngineObject>& asset : bundle->ReadAll(AssetKind::Sprite)) {
        if (const Ref<Sprite> sprite = As<Sprite>(asset)) Sprites[sprite->GetName()] = sprite;
      }
    } else {
      Debug::LogErrorFormat("The atlas {0} could not be loaded", Name);
    }
    OnLoaded.Send();
  }
};

bool AtlasHold::IsLoaded() const { return atlas_ && atlas_->IsLoaded; }

AtlasHold AtlasManager::LoadAtlas(std::string_view name, const std::function<void()>& on_loaded,
                                  WebAssetLocation location) {
  // Forgets atlases that failed to load, so that they are tried again.
  std::erase_if(atlases_, [](const auto& entry) {
    const std::shared_ptr<UIAtlas> atlas = entry.lock();
    return !atlas || (atlas->IsLoaded && !atlas->Handle.Get());
  });
  // The entries can be locked and dereferenced here, since the expired ones were just erased. For
  // a known atlas, `location` has no effect.
  const auto known =
      std::ranges::find_if(atlases_, [&](const auto& atlas) { return atlas.lock()->Name == name; });
  AtlasHold hold;
  if (known != atlases_.end()) {
    hold.atlas_ = known->lock();
  } else {
    hold.atlas_ = std::make_shared<UIAtlas>(name, location);
    atlases_.push_back(hold.atlas_);
  }
  if (!on_loaded) return hold;
  if (hold.IsLoaded()) {
    on_loaded();
  } else {
    hold.on_loaded_ = hold.atlas_->OnLoaded.Subscribe(on_loaded);
  }
  return hold;
}

void AtlasManager::UnloadAllAtlases() {
  // Empties the list first, so a later `LoadAtlas` creates new atlases. Existing holds keep their
  // old, now empty ones, which report that they aren't loaded.
  for (const auto& entry : std::exchange(atlases_, {})) {
    const std::shared_ptr<UIAtlas> atlas = entry.lock();
    if (!atlas) continue;
    atlas->Handle = {};
    atlas->Sprites.clear();
    atlas->IsLoaded = false;
  }
}

Ref<Sprite> AtlasManager::GetSprite(std::string_view name) const {
  for (const auto& entry : atlases_) {
    const std::shared_ptr<UIAtlas> atlas = entry.lock();
    if (!atlas) continue;
    const auto found = atlas->Sprites.find(name);
    if (found != atlas->Sprites.end()) return found->second;
  }
  Debug::LogWarningFormat("Sprite {0} not found in any loaded atlases.", name);
  return nullptr;
}

SpriteHelper::SpriteHelper(std::function<void()> on_ready) {
  atlas_ = GameService::Get().AtlasManager->LoadAtlas(AtlasName::CHARACTERS, [this] {
    if (const auto callback = std::exchange(on_ready_, nullptr)) callback();
  });
  // If the atlas was loaded already, the callback above ran inside `LoadAtlas` and found
  // `on_ready_` empty. It isn't stored afterwards either, as nothing would call it.
  if (!IsReady()) on_ready_ = std::move(on_ready);
}

Ref<Sprite> SpriteHelper::GetCharacterSprite(std::string_view character_uid) const {
  return GameService::Get().AtlasManager->GetSprite(character_uid);
}

void SpriteHelper::SetSprite(ISpriteImage& image, const Ref<Sprite>& sprite) {
  if (!sprite) return;
  const Ref<Sprite> before = image.SetSprite(sprite);
  const bool is_known = std::ranges::any_of(
      original_sprites_, [&](const auto& entry) { return entry.first.Get() == &image; });
  // Remembers just the first sprite that was replaced. If an image shows A and gets B, then C, the
  // second call finds the image known, and a reset restores A.
  if (!is_known) original_sprites_.emplace_back(&image, before);
}

void SpriteHelper::ResetSprites() {
  for (const auto& [image, sprite] : std::exchange(original_sprites_, {})) {
    if (image) image->SetSprite(sprite);
  }
  atlas_ = {};
}

}  // namespace Vantor
