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

  /// The object of exactly this name, an `Asset` or a `SceneObject` outside the scene; null if
  /// there is none or its data is damaged. Reading it again gives the same object.
  Ref<EngineObject> ReadNow(std::string_view name);
  /// The same, with the data checked in the background.
  Pending<Ref<EngineObject>> Read(std::string_view name);

  /// The name of the first object, for log texts.
  std::string_view GetMainName() const;
  std::vector<std::string_view> GetNames() const;

  /// Closes the bundle and ends its objects; reads that are under way end with null. While the
  /// scene shows something of it, its meshes, materials and the like live on.
  void Destroy() override;

 private:
  friend class Application;
  struct Memory;

  explicit Bundle(std::shared_ptr<const Memory> memory);

  static Ref<Bundle> Keep(std::shared_ptr<const Memory> memory);
  /// Frees closed bundles of which nothing is shown any more.
  static void FinishFrame();
  static void Stop();

  int Find(std::string_view name) const;
  BundleEntry GetEntry(int index) const;
  std::string_view GetName(const BundleEntry& entry) const;
  ByteView GetData(const BundleEntry& entry) const;
  /// `picture`: a texture's, if it has been decoded already.
  Ref<EngineObject> Create(int index, const Picture* picture = nullptr);
  /// An object that another one of this bundle names; it may lie in any open bundle.
  Ref<EngineObject> FindForOthers(std::string_view name);
  bool IsShown() const;

  std::shared_ptr<const Memory> memory_;
  std::vector<std::unique_ptr<EngineObject>> assets_;  // By entry, once read.
  std::vector<int> being_read_;  // From the outermost on: objects may name each other in a circle.
};

}  // namespace Pellix::inline Platform
