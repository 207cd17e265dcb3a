#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/scenes/ref.h"
#include "platform/system/bytes.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

template <class T>
class ShownAsset;

/// The kind of an object in a bundle; the numbers are stored in the files. Textures of all kinds
/// are PNG files, with layers one above the other. `Bytes` may have any format; the others are
/// encoded by `ToRecordBytes`.
PELLIX_ENUM(AssetKind, Bytes = 1, Texture = 2, Mesh = 3, Material = 4, Blueprint = 5,
            AnimationClip = 6, AnimatorController = 7, AudioClip = 8, Sprite = 9, Cubemap = 10,
            Texture3D = 11);

/// A named object that was loaded from a file or created by the program.
class Asset : public EngineObject {
 public:
  /// No component shows the copy yet.
  Asset(const Asset& other) : EngineObject(other), name_(other.name_) {}

  const std::string& GetName() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  /// Whether a `ShownAsset` refers to this asset.
  bool IsShown() const { return users_ > 0; }

 protected:
  explicit Asset(std::string_view name) : name_(name) {}

 private:
  template <class T>
  friend class ShownAsset;

  std::string name_;
  int users_ = 0;             // How many `ShownAsset`s refer to this asset.
  bool is_own_copy_ = false;  // Destroyed with its last `ShownAsset`.
  /// For a component's own copy: counts as a user of the original, whose textures the copy needs.
  std::shared_ptr<const void> origin_;
};

/// Bytes from a bundle or another file, used in place instead of copied.
class TextAsset final : public Asset {
 public:
  /// `memory` owns what `bytes` points to.
  TextAsset(std::string_view name, ByteView bytes, std::shared_ptr<const void> memory)
      : Asset(name), bytes_(bytes), memory_(std::move(memory)) {}

  ByteView GetBytes() const { return bytes_; }
  /// For code that needs the bytes for longer than the asset exists.
  Bytes CopyBytes() const { return {bytes_.begin(), bytes_.end()}; }
  /// None unless `asset` is a `TextAsset`.
  static std::optional<Bytes> CopyBytes(const Ref<EngineObject>& asset) {
    const Ref<TextAsset> text = As<TextAsset>(asset);
    return text ? std::optional(text->CopyBytes()) : std::nullopt;
  }
  std::string_view GetText() const { return AsText(bytes_); }

 private:
  ByteView bytes_;
  std::shared_ptr<const void> memory_;
};

}  // namespace Pellix::inline Platform
