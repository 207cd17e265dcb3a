#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "content/content_database.h"
#include "core/collections/pool.h"
#include "core/collections/text_map.h"
#include "core/vantor.h"

namespace Pellix {
class BehaviorTree;
}

namespace Vantor {

/// Provides the behaviour trees of one simulation. Loaded files and built trees are kept; each
/// caller gets a copy of the tree.
class BehaviorTreeLoader {
 public:
  /// The tree belongs to the caller, and may outlive the loader. Releasing the last pointer returns
  /// it to its pool. Null, with the reason in the log, if the tree can't be loaded.
  using OnLoaded = std::function<void(std::shared_ptr<BehaviorTree>)>;

  BehaviorTreeLoader();
  BehaviorTreeLoader(const BehaviorTreeLoader&) = delete;
  BehaviorTreeLoader& operator=(const BehaviorTreeLoader&) = delete;
  ~BehaviorTreeLoader();

  /// The callback runs at once if `uid` is empty, if the files of the tree and of all linked ones
  /// are loaded, or if requesting them throws. Otherwise it runs later, between steps, unless the
  /// loader was destroyed.
  void LoadBehavior(std::string_view uid, OnLoaded on_loaded);
  /// Adds the trees of a file. False if it can't be read.
  bool AddFile(Bytes file) { return database_.ApplyPatch(std::move(file)); }

  bool HasPatchedTree(std::string_view uid) const;
  /// Whether a request still waits for its tree.
  bool IsLoading() const { return !requests_.empty(); }

 private:
  enum class Progress { Done, Loading, Failed };
  struct File {
    BehaviorTreeLoader::Progress Progress = Progress::Loading;
    AssetHandle Handle;
  };
  struct BehaviorRequest {
    std::string Uid;
    OnLoaded Callback;
  };

  /// Requests all files that the tree is known to need so far.
  Progress FetchFiles(std::string_view uid);
  Progress FetchFile(std::string_view uid);
  void OnFileLoaded(const std::string& uid, const Ref<EngineObject>& asset);
  /// Empty while the tree's files are loading, null if it can't be loaded. Logs what is thrown, so
  /// that other requests still get their trees.
  std::optional<std::shared_ptr<BehaviorTree>> TryGetTree(std::string_view uid);
  std::shared_ptr<BehaviorTree> GetOrCreateTree(std::string_view uid);

  /// The rows of all files that have been loaded so far.
  ContentDatabase database_;
  TextMap<File> files_;
  TextMap<std::shared_ptr<ReplicaPool<BehaviorTree>>> pools_;
  std::vector<BehaviorRequest> requests_;
};

}  // namespace Vantor
