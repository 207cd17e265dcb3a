#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/asset.h"
#include "platform/bytes.h"
#include "platform/operation.h"
#include "platform/ref.h"

namespace Pellix::inline Platform {

struct BundleEntry;
struct Picture;

/// A file of named objects, open for reading. It stays open until it is unloaded; the same file may
/// be open more than once.
class Bundle final : public EngineObject {
 public:
  /// Opens a file in the background. The operation fails, with a line on the console, if the file
  /// is missing or damaged.
  static Pending<Ref<Bundle>> OpenFile(const std::string& path);
  /// Opens what has been received. Null, with a line on the console that names `source`, if it is
  /// no sound bundle.
  static Ref<Bundle> OpenBytes(Bytes bytes, std::string_view source);
  /// Whether the bytes begin with a sound index and are complete. Any thread.
  static bool IsSound(ByteView bytes);

  /// The object of exactly this name; null if there is none or its data is damaged. Reading it
  /// again gives the same object.
  Ref<Asset> ReadNow(std::string_view name);
  /// The same, with the data checked in the background.
  Pending<Ref<Asset>> Read(std::string_view name);

  /// The name of the first object, for log texts.
  std::string_view GetMainName() const;
  std::vector<std::string_view> GetNames() const;

  /// Closes the bundle and ends its objects; reads that are under way end with null.
  void Destroy() override;

 private:
  friend class Application;
  struct Memory;

  explicit Bundle(std::shared_ptr<const Memory> memory);

  static Ref<Bundle> Keep(std::shared_ptr<const Memory> memory);
  static void Stop();

  int Find(std::string_view name) const;
  BundleEntry GetEntry(int index) const;
  std::string_view GetName(const BundleEntry& entry) const;
  ByteView GetData(const BundleEntry& entry) const;
  /// `picture`: a texture's, if it has been decoded already.
  Ref<Asset> Create(int index, const Picture* picture = nullptr);

  std::shared_ptr<const Memory> memory_;
  std::vector<std::unique_ptr<Asset>> assets_;  // By entry, once read.
};

}  // namespace Pellix::inline Platform
