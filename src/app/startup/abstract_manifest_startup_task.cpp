#include "app/startup/abstract_manifest_startup_task.h"

#include "core/host/service.h"

namespace Vantor {

void AbstractManifestStartupTask::Load(const ContentLoadingUtils::DataFile& file) {
  ContentLoadingUtils::AddBinaryToManifest(file);
  file_ = Service::GetAssets().Load(file.Name, [this](const Ref<EngineObject>& asset) {
    OnLoaded(TextAsset::CopyBytes(asset));
    is_done_ = true;
    file_ = {};
  });
}

bool AbstractManifestStartupTask::OnProgress(float dt) {
  CreepOn(dt);
  return is_done_;
}

}  // namespace Vantor
