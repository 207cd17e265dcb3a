#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/asset.h"
#include "platform/scenes/operation.h"
#include "platform/scenes/ref.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

class BundleFile;
struct Picture;

/// A file of named objects, open for reading. It stays open until it is destroyed; the same file
/// may be open more than once. `BundleRequest` opens local and downloaded files in the background.
class Bundle final : public EngineObject {
 public:
  static Ref<Bundle> Open(std::shared_ptr<const BundleFile> file);
  /// Checks the bytes at once. Null, with a line on the console that names `source`, if they aren't
  /// a valid bundle.
  static Ref<Bundle> OpenBytes(Bytes bytes, std::string_view source);

  /// The object of exactly this name, an `Asset` or a `SceneObject` outside the scene; null if it
  /// is missing or damaged, but a damaged texture becomes a magenta one. Reading it again returns
  /// the same object. Objects to which it refers are searched in this bundle, then in all other
  /// open ones.
  Ref<EngineObject> ReadNow(std::string_view name);
  /// Like `ReadNow`, but finishes in a later frame. A texture is decoded in the background.
  Pending<Ref<EngineObject>> Read(std::string_view name);
  /// Every object of that kind that can be read, by ascending name.
  std::vector<Ref<EngineObject>> ReadAll(AssetKind kind);

  /// The name of the first object, for log texts.
  std::string_view GetMainName() const;
  std::vector<std::string_view> GetNames() const;

  /// Closes the bundle and destroys its objects; pending reads finish with null. Meshes, materials
  /// and the like are kept until the scene shows none of them any more.
  void Destroy() override;

 private:
  friend class Application;

  struct Slot {
    /// Set when the reading begins, since objects may refer to each other in a circle.
    bool IsTried = false;
    std::unique_ptr<EngineObject> Object;
  };

  explicit Bundle(std::shared_ptr<const BundleFile> file);

  /// Frees closed bundles whose assets aren't shown any more.
  static void FinishFrame();
  static void Stop();

  /// `picture`: the texture's decoded picture; null for other objects, or to take it from `file_`.
  Ref<EngineObject> Create(size_t index, const Picture* picture = nullptr);
  std::unique_ptr<EngineObject> Make(size_t index, const Picture* picture);
  Ref<EngineObject> FindReferenced(std::string_view name);
  bool IsShown() const;

  std::shared_ptr<const BundleFile> file_;
  std::vector<Slot> slots_;  // One for each entry of `file_`.
};

}  // namespace Pellix::inline Platform
