/*
 * Shared loading for tasks that need one data file: it is added to the manifest, loaded, and its
 * bytes are given to the subclass.
 */
#include "app/startup/abstract_manifest_startup_task.h"

#include "app/startup/content_startup_tasks.h"
#include "core/host/service.h"

namespace Vantor {

void AbstractManifestStartupTask::Load(const ContentLoadingUtils::DataFile& file) {
  ContentLoadingUtils::AddBinaryToManifest(file);
  file_ = Service::GetAssets().Load(file.Name, [this](const Ref<EngineObject>& asset) {
    is_done_ = OnLoaded(TextAsset::CopyBytes(asset));
    // After a failure `is_done_` stays false, so later tasks don't go on without the data.
    if (!is_done_) FailOnContent(GetName() + " has no file to read.");
    file_ = {};
  });
}

bool AbstractManifestStartupTask::OnProgress(float dt) {
  CreepOn(dt);
  return is_done_;
}

}  // namespace Vantor
