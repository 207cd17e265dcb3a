#pragma once

#include <cstdint>
#include <memory>
#include <utility>

#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

/// A back end's data for an asset, such as its copy in the graphics memory.
class DeviceCopy {
 public:
  virtual ~DeviceCopy() = default;

  /// The version of the asset when it was copied.
  uint32_t Version = 0;
};

/// A mesh, texture, sprite, shader or material. A bundle's assets live until the bundle is closed
/// and no component shows any of them; the program can create others with `CreateAsset`.
class GraphicsAsset : public Asset {
 public:
  GraphicsAsset(const GraphicsAsset& other) : Asset(other) {}

  void Destroy() override;

  /// Rises when the back end must copy the contents again.
  uint32_t GetVersion() const { return version_; }
  /// Counted from 1, and unique within a run.
  uint32_t GetNumber() const { return number_; }

  /// Only used by the back end. Destroyed with the asset.
  mutable std::unique_ptr<DeviceCopy> Copy;

 protected:
  using Asset::Asset;

  void MarkChanged() { version_++; }

 private:
  static inline uint32_t last_number_ = 0;

  uint32_t version_ = 1;
  uint32_t number_ = ++last_number_;
};

/// Owns the assets that `CreateAsset` makes.
class CreatedAssets {
 public:
  static void Keep(std::unique_ptr<GraphicsAsset> asset);

 private:
  friend class Application;
  static void Stop();
};

/// The new asset lives until `Destroy` is called, or until the application ends.
template <class T, class... Arguments>
Ref<T> CreateAsset(Arguments&&... arguments) {
  auto asset = std::make_unique<T>(std::forward<Arguments>(arguments)...);
  const Ref<T> created = asset.get();
  CreatedAssets::Keep(std::move(asset));
  return created;
}

}  // namespace Pellix::inline Platform
