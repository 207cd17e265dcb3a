#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/bytes.h"
#include "platform/enum_table.h"
#include "platform/ref.h"

namespace Pellix::inline Platform {

/// What an object of a bundle is; the numbers stand in the files. A texture is a PNG file.
PELLIX_ENUM(AssetKind, Bytes = 1, Texture = 2);

/// Something that was read from a bundle.
class Asset : public EngineObject {
 public:
  const std::string& GetName() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }

 protected:
  explicit Asset(std::string_view name) : name_(name) {}

 private:
  std::string name_;
};

/// Bytes as they stand in the bundle, without a copy.
class TextAsset final : public Asset {
 public:
  /// `memory` keeps what `bytes` point at.
  TextAsset(std::string_view name, ByteView bytes, std::shared_ptr<const void> memory)
      : Asset(name), bytes_(bytes), memory_(std::move(memory)) {}

  ByteView GetBytes() const { return bytes_; }
  std::string_view GetText() const { return AsText(bytes_); }

 private:
  ByteView bytes_;
  std::shared_ptr<const void> memory_;
};

}  // namespace Pellix::inline Platform
