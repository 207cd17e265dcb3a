/*
 * Turns tree names into ready copies of trees, and fetches the files they need on the way. A
 * request that can't be answered at once waits in `requests_`. Each file that arrives adds its
 * rows to `database_`, which may reveal further links, so all waiting requests are then tried
 * again. A tree is built once, as the model of a pool, and callers get copies from that pool.
 */
#include "ai/behavior_trees/behavior_tree_loader.h"

#include <set>
#include <utility>

#include "ai/behavior_trees/behavior_node_factory.h"
#include "ai/behavior_trees/behavior_sheets.h"
#include "ai/behavior_trees/behavior_tree.h"
#include "assets/content_loading_utils.h"
#include "core/host/service.h"
#include "core/logging/debug.h"

namespace Vantor {

BehaviorTreeLoader::BehaviorTreeLoader() : database_(GetSchemaOf<BehaviorSheetId>()) {}

BehaviorTreeLoader::~BehaviorTreeLoader() = default;

void BehaviorTreeLoader::LoadBehavior(std::string_view uid, OnLoaded on_loaded) {
  if (uid.empty()) {
    Debug::LogWarning("Behavior UID is null or empty. Not loading.");
    on_loaded(nullptr);
  } else if (auto tree = TryGetTree(uid)) {
    // `tree` may hold null, which tells the caller that loading failed. Only an empty optional
    // makes the request wait.
    on_loaded(std::move(*tree));
  } else {
    requests_.push_back({std::string(uid), std::move(on_loaded)});
  }
}

bool BehaviorTreeLoader::HasPatchedTree(std::string_view uid) const {
  return database_.HasUid(BehaviorSheetId::Trees, uid);
}

BehaviorTreeLoader::Progress BehaviorTreeLoader::FetchFiles(std::string_view uid) {
  Progress progress = Progress::Done;
  std::vector<std::string_view> needed = {uid};
  // Keeps trees that link to each other from being walked forever.
  std::set<std::string_view> seen = {uid};
  for (size_t i = 0; i < needed.size(); i++) {
    // The order of the enum lets the worst state win: one failed file outweighs others that are
    // still loading.
    progress = std::max(progress, FetchFile(needed[i]));
    for (const auto link : database_.GetStringArray(needed[i], TreeColumnId::DirectDependencies)) {
      if (seen.insert(link).second) needed.push_back(link);
    }
  }
  return progress;
}

BehaviorTreeLoader::Progress BehaviorTreeLoader::FetchFile(std::string_view uid) {
  if (HasPatchedTree(uid)) return Progress::Done;
  const auto known = files_.find(uid);
  if (known != files_.end()) return known->second.Progress;
  const std::string name(uid);
  AssetHandle handle = Service::GetAssets().Load(
      ContentLoadingUtils::AddBehaviorTreeToManifest(uid),
      [this, name](const Ref<EngineObject>& asset) { OnFileLoaded(name, asset); });
  // Stored after `Load` has returned, so a request that throws leaves no entry and can be made
  // again.
  files_[name] = {Progress::Loading, std::move(handle)};
  return Progress::Loading;
}

void BehaviorTreeLoader::OnFileLoaded(const std::string& uid, const Ref<EngineObject>& asset) {
  const auto text = As<TextAsset>(asset);
  const bool is_read = text && AddFile(text->CopyBytes());
  if (!is_read) Debug::LogErrorFormat("Loading behavior failed {0}", uid);
  // A failed file keeps its entry during the loop below, so the requests that need it get null
  // instead of requesting it again.
  files_[uid] = {is_read ? Progress::Done : Progress::Failed, {}};

  std::vector<std::pair<OnLoaded, std::shared_ptr<BehaviorTree>>> answers;
  for (BehaviorRequest& request : std::exchange(requests_, {})) {
    if (auto tree = TryGetTree(request.Uid)) {
      answers.emplace_back(std::move(request.Callback), std::move(*tree));
    } else {
      requests_.push_back(std::move(request));
    }
  }
  // Lets the next request load the file again.
  if (!is_read) files_.erase(uid);
  // The callbacks run last, since they may request more trees, or end the battle.
  for (auto& answer : answers) {
    Debug::Guard([&] { answer.first(std::move(answer.second)); });
  }
}

std::optional<std::shared_ptr<BehaviorTree>> BehaviorTreeLoader::TryGetTree(std::string_view uid) {
  // Stays `Failed` if `FetchFiles` throws, so the caller gets null and doesn't wait forever.
  Progress progress = Progress::Failed;
  std::shared_ptr<BehaviorTree> tree;
  Debug::Guard([&] {
    progress = pools_.contains(uid) ? Progress::Done : FetchFiles(uid);
    if (progress == Progress::Done) tree = GetOrCreateTree(uid);
  });
  if (progress == Progress::Loading) return {};
  return tree;
}

std::shared_ptr<BehaviorTree> BehaviorTreeLoader::GetOrCreateTree(std::string_view uid) {
  auto found = pools_.find(uid);
  if (found == pools_.end()) {
    std::shared_ptr model = BehaviorNodeFactory::CreateBehaviorTree(uid, database_);
    if (!model) return nullptr;
    found = pools_.emplace(uid, std::make_shared<ReplicaPool<BehaviorTree>>(model)).first;
  }
  const auto& pool = found->second;
  // The deleter holds the pool itself, so a tree can still be returned after the loader is gone.
  return {pool->GetFromPool(), [pool](BehaviorTree* tree) { pool->ReturnToPool(tree); }};
}

}  // namespace Vantor
